import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll } from '../../core/conditions';
import { editHome } from '../../core/homeDocuments';
import type { DeviceButtonRecord, DeviceUnit } from '../../core/types/cloud';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { getHomeKitKey } from '../../mesh/control/gateways';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';
import { unitsNow } from '../../mesh/devices/units';
import { buttonNames } from '../adding/buttonNames';
import { loadHome } from '../data/loadHome';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { getDeviceMeshUid } from '../data/ServerUtil/meshes';
import { FennickSwitchUtil } from '../gateway/FennickSwitchUtil';
import { bindGateWay } from '../gateway/gatewayBinding';
import { setGatewayConfig } from '../gateway/gatewayConfiguration';
import { addAirHvac } from '../lists/RoomDataUtil/hvac';
import { createButtons, createUnit, LAST_PLACE, newUnit } from './newUnits';

const { isBridge, isBridgeWithWIFIAndEthernetGateway } = DeviceFunctionByPidCidUtil;

/** `silent`: a request got no answer, and the unit is to be tried again. `refused`: the server does not want it, or has it already. */
export type Registered = 'done' | 'refused' | 'silent';

export const ofReply = ({ error, failure }: { error?: string | null; failure?: string }): Registered => {
  if (!error) return 'done';
  return failure ? 'silent' : 'refused';
};

/** Creates the records of a panel's keys, with these names, if the server lacks any. False if the server doesn't answer. */
export async function addMissingButtons(btAddr: string, names: readonly string[], known: readonly Pick<DeviceButtonRecord, 'index'>[]): Promise<boolean> {
  if (names.every((_, key) => known.some(({ index }) => Number(index) === key))) return true;
  // The server refuses those that it has.
  return (await createButtons(btAddr, names)).every(reply => ofReply(reply) !== 'silent');
}

/** Creates the record of a device. False if the server doesn't answer; an existing record is as good as a new one. */
export async function registerDevice({ controlId, name, appId, pid, cid, unitCount, version, meshId, apperanceType }: DeviceUnitRecord): Promise<boolean> {
  const isGateway = apperanceType === AppGlobals.GATE_WAY;
  const isOfThisMesh = !meshId || isGateway || isAddingAll();
  const ownMesh = isOfThisMesh ? String(AppGlobals.MESH_ID) : meshId;
  const [home, homeMeshUid] = [AppGlobals.UUID, getDeviceMeshUid(ownMesh)];
  const reply = await DeviceUtil.createDevice(controlId, name, appId, pid, cid, unitCount, version, ownMesh);
  // The server reports the new device to other phones only. The list may still contain an earlier record of it.
  if (!reply.error) editHome('homeDevice', document => {
    const created = { bdAddr: controlId, name, appId, pid, cid, units: unitCount, version, meshId: ownMesh, homeMeshUid };
    document.devices = [...document.devices.filter(({ bdAddr }) => bdAddr !== controlId), created];
  }, home);
  // The gateway needs the uid of its mesh, which the server adds to this list.
  if (isGateway) await loadHome('homeDevice');
  return ofReply(reply) !== 'silent';
}

export async function saveGroups({ controlId, index }: DeviceUnitRecord, group: number[], isSameMesh: () => boolean): Promise<Registered> {
  const saved = ofReply(await DeviceUnitService.updateDeviceUnitGroups(controlId, index, group));
  if (saved === 'done' && isSameMesh()) SaveLocalUtil.saveGroupsOfUnits([{ bdAddr: controlId, unit: index, group }]);
  return saved;
}

/** Changes the unit's existing record to the values of the new device. */
async function renew(record: DeviceUnit): Promise<Registered> {
  const { bdAddr, unit, appearanceType, sort, visible, quick, attr, name } = record;
  return ofReply(await DeviceUnitService.updateDeviceUnit(bdAddr, unit, { appearanceType, sort, visible, quick, attr, name }));
}

interface FirstValues {
  sort: number;
  /** The user has just chosen name and room, which override those on the server. */
  isNew?: boolean;
}

/**
 * Creates the records of a unit whose device the cloud has. The unit's own record comes after its buttons: once it
 * is there nobody looks for them again.
 */
export async function registerUnit(
  unit: DeviceUnitRecord, { sort, isNew = false }: FirstValues, isSameMesh: () => boolean,
): Promise<Registered> {
  const { controlId, index, name, apperanceType, pid, cid, appId } = unit;
  const isSwitch = apperanceType === AppGlobals.SWITCH_TYPE;
  if (apperanceType === AppGlobals.AIR_HVAC_TYPE) {
    return index !== 0 || (await addAirHvac(controlId, name, unit.group, pid, cid)) ? 'done' : 'silent';
  }
  const buttons = buttonNames(pid, cid);
  if (!buttons.length && SwitchLayoutConst.getSwitchLayout(pid, cid) === SwitchLayoutConst.SWITCH_LAYOUT_FNPK) FennickSwitchUtil.setFennickSwitch(controlId);
  if (isSwitch || apperanceType === AppGlobals.MODULE485) {
    const replies = await createButtons(controlId, buttons);
    if (!isSameMesh() || replies.some(reply => ofReply(reply) === 'silent')) return 'silent';
  }

  const record = newUnit({ bdAddr: controlId, unit: index, name, appearanceType: apperanceType, sort: isSwitch ? LAST_PLACE : sort, pid, cid, appId });
  let created = ofReply(await createUnit(record));
  if (created === 'refused' && isNew && isSameMesh()) created = await renew(record);
  if (created !== 'done' || !isSameMesh()) return created;
  SaveLocalUtil.saveDevice(controlId, index, record);
  if (apperanceType === AppGlobals.GATE_WAY) {
    AppGlobals.IS_ADD_SINGLE_DEVICE = false;
    if (AppGlobals.GATE_WAY_DOMIRA_PID.includes(pid)) getHomeKitKey(controlId);
    setGatewayConfig(controlId);
    // A gateway that the user has just added is bound by the code that adds it. Bridges serve no home.
    if (!isNew && !isBridge(pid, cid) && !isBridgeWithWIFIAndEthernetGateway(pid, cid)) void bindGateWay(controlId);
  }
  // The unit may have got its room meanwhile, unless the user has chosen one.
  const known = isNew ? undefined : unitsNow().unit(controlId, index)?.group;
  const group = known?.length ? known : unit.group;
  return group.length ? saveGroups(unit, [...group], isSameMesh) : 'done';
}

/** For a switch that is a sensor now, or the other way round. All other values stay. */
export async function changeKind({ controlId, index, apperanceType: appearanceType }: DeviceUnitRecord): Promise<Registered> {
  return ofReply(await DeviceUnitService.updateDeviceUnit(controlId, index, { appearanceType }));
}
