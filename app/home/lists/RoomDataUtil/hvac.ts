import type { DeviceUnitUpdateReqImpl } from '../../../cloud/operations';
import { DeviceUnitService } from '../../../cloud/services/DeviceUnitService';
import { AirUtil, ALL_INDOOR_UNITS } from '../../../commands/AirUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { isAddingAll, sameMeshCheck } from '../../../core/conditions';
import { events } from '../../../core/events';
import type { DeviceUnit } from '../../../core/types/cloud';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { hasLanBroker } from '../../../mesh/transport/transport';
import { updateDeviceName } from '../../configuration/configurationDevices';
import { addDeviceGroups } from '../../configuration/configurationGroups';
import { SaveLocalUtil } from '../../data/SaveLocalUtil';
import { loadHomeUnits } from '../../data/ServerUtil/unitGroups';

/** Sort position after everything that the user has put in order. */
const LAST = Number.MAX_SAFE_INTEGER;

/** How many units an air gateway can have behind it. */
const GATEWAY_UNITS = 64;

type HvacUnit = Pick<DeviceUnit, 'bdAddr' | 'unit' | 'name' | 'visible' | 'pid' | 'cid'>;

const create = ({ bdAddr, unit, name, visible }: HvacUnit) =>
  DeviceUnitService.createDeviceUnit(bdAddr, { unit, name, visible, sort: LAST, appearanceType: AppGlobals.AIR_HVAC_TYPE });

/** Creates a unit's record, or changes it if the server already has it. False if the server doesn't answer. */
async function register(record: HvacUnit, changes: DeviceUnitUpdateReqImpl, isSameMesh: () => boolean): Promise<boolean> {
  const created = await create(record);
  if (!created.error) return true;
  if (isSameMesh()) void DeviceUnitService.updateDeviceUnit(record.bdAddr, record.unit, changes);
  return !created.failure;
}

function saveRecord(record: HvacUnit): void {
  const saved = { ...record, attr: {}, sort: LAST, appearanceType: AppGlobals.AIR_HVAC_TYPE };
  SaveLocalUtil.saveDevice(record.bdAddr, record.unit, saved as DeviceUnit);
}

async function saveGroups(address: string, unit: number, groups: number[], isSameMesh: () => boolean): Promise<void> {
  const reply = await DeviceUnitService.updateDeviceUnitGroups(address, unit, groups);
  if (!reply.error && isSameMesh()) SaveLocalUtil.saveDeviceGroups(address, unit, groups);
}

/** Registers a climate panel, or an air gateway with every unit that may be connected to it. False if the server doesn't answer. */
export async function addAirHvac(address: string, name: string, groupIds: number[], pid: number, cid: number): Promise<boolean> {
  const isSameMesh = sameMeshCheck();
  const groups = [...new Set([...groupIds, AppGlobals.CURTAIN_GROUP_NUM])];
  updateDeviceName(address, name);
  addDeviceGroups(address, 0, groups);

  const isGateway = DeviceFunctionByPidCidUtil.isAirIracc(pid, cid);
  const unitRecord = (unit: number, visible: boolean): HvacUnit => ({ bdAddr: address, unit, name, visible, pid, cid });
  const main = unitRecord(isGateway ? ALL_INDOOR_UNITS : 0, isGateway);
  // Not stored on the phone either, so that the next list of the mesh's devices starts this again.
  if (!(await register(main, { visible: main.visible }, isSameMesh)) || !isSameMesh()) return false;
  saveRecord(main);
  // More devices of a batch may follow, which can only be added over the phone's own Bluetooth link.
  if (hasLanBroker() && !isAddingAll()) RemoteUtil.setDataTransmitByBLE(false);

  if (isGateway) {
    const indoor = Array.from({ length: GATEWAY_UNITS }, async (_, unit) => {
      await create(unitRecord(unit, true));
      if (isSameMesh()) await DeviceUnitService.updateDeviceUnitGroups(address, unit, groups);
    });
    // The server doesn't notify this phone of its own changes.
    void Promise.all(indoor).then(() => (isSameMesh() ? loadHomeUnits() : undefined));
    await saveGroups(address, ALL_INDOOR_UNITS, groups, isSameMesh);
    return true;
  }
  // Floor heating and fresh air stay hidden until the panel reports them.
  for (const hidden of [unitRecord(1, false), unitRecord(2, false)]) {
    await register(hidden, { name, visible: false }, isSameMesh);
    if (!isSameMesh()) return false;
    saveRecord(hidden);
  }
  await Promise.all([0, 1, 2].map(unit => saveGroups(address, unit, groups, isSameMesh)));
  return true;
}

const panelAt = (address: string) => AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === address);

/** Shows or hides a unit. If the server has no record of it, creates one. */
async function setVisible({ controlId: bdAddr, name, pid, cid, group }: DeviceUnitRecord, unit: number, visible: boolean, isSameMesh: () => boolean): Promise<void> {
  const changed = await DeviceUnitService.updateDeviceUnit(bdAddr, unit, { visible });
  if (!isSameMesh()) return;
  if (!changed.error) {
    SaveLocalUtil.setDeviceUnitVisible(bdAddr, unit, visible);
  } else {
    const record = { bdAddr, unit, name, visible, pid, cid };
    const created = await create(record);
    if (created.error || !isSameMesh()) return;
    saveRecord(record);
    await saveGroups(bdAddr, unit, group, isSameMesh);
  }
  if (isSameMesh()) events.emit('home_device_unit_group', { action: 'update' });
}

/** Shows a unit that its panel has reported. */
export async function addAirHvacUnit(address: string, unit: number): Promise<void> {
  const panel = panelAt(address);
  if (panel && !SaveLocalUtil.getDeviceUnitVisible(address, unit)) await setVisible(panel, unit, true, sameMeshCheck());
}

/** A panel has a unit for each air type, and those that it does not drive are hidden. */
export async function showAirTypes(address: string, airTypes: readonly number[]): Promise<void> {
  const panel = panelAt(address);
  const isSameMesh = sameMeshCheck();
  for (const airType of [AirUtil.TYPE_AC, AirUtil.TYPE_FH, AirUtil.TYPE_FA]) {
    if (panel && isSameMesh()) await setVisible(panel, airType - 1, airTypes.includes(airType), isSameMesh);
  }
}
