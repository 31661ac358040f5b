import { AirSystemConsts } from '../../cloud/AirSystemConsts';
import { AirSystemService } from '../../cloud/services/AirSystemService';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AirUtil } from '../../commands/AirUtil';
import { climateGateway } from '../../commands/climateGateway';
import { AppGlobals } from '../../core/AppGlobals';
import { hasGateway } from '../../core/conditions';
import { events } from '../../core/events';
import type { AirUnit } from '../../core/types/air';
import type { AirUnitName } from '../../core/types/gateway';
import { withTimeout } from '../../core/withTimeout';
import { write } from '../../mesh/control/ask';
import { backlightHours } from '../../mesh/frames/panels';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { saveUnitGroups } from '../configuration/saveUnitGroups';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { Steps } from '../data/Steps';
import type { BacklightHours } from '../panels/panelParts';
import { keepNamed, recordedRoom } from './gatewayUnits';

/** The user's changes to an air unit. Missing fields stay unchanged. */
interface Changes {
  name?: string;
  /** 0 for none. */
  roomId?: number;
  /** Backlight hours of the unit's panel. */
  hours?: BacklightHours;
}

/** Timeout for the server while the gateway answers on the LAN. */
const SERVER_MS = 3000;

/** A unit behind an air gateway as the server has it now. */
export async function recordedAirUnit(unit: AirUnit): Promise<AirUnit> {
  const { id: index, systemType, versionType, airSystemName: name } = unit;
  const homeUid = AppGlobals.UUID;
  const record = versionType === AirSystemConsts.IRACC_SYSTEM2
    ? await HomeApiV5Table.airSystem2DeviceGetByParam({ homeUid, name, index })
    : await HomeApiV5Table.airSystemGetByParam({ homeUid, index, systemType });
  return record.error ? unit : { ...unit, name: record.name || unit.name, roomId: recordedRoom(record.groupId, unit) };
}

/** Continues after the page has closed. Resolves with false after an error, which the user is shown. */
export function saveAirUnit(unit: AirUnit, changes: Changes): Promise<boolean> {
  const steps = new Steps();
  return steps.attempt(() => (unit.type === 'HVAC' ? savePanelUnit(unit, changes, steps) : saveGatewayUnit(unit, changes, steps)));
}

async function savePanelUnit({ id, airIndex, airType }: AirUnit, { name, roomId, hours }: Changes, steps: Steps): Promise<void> {
  const btAddr = String(id);
  if (hours) await steps.accepted(write(btAddr, backlightHours, hours));
  if (name !== undefined) {
    await steps.needed(DeviceUnitService.updateDeviceUnit(btAddr, airIndex, { name }));
    SaveLocalUtil.saveDeviceName(btAddr, airIndex, name);
    events.emit('home_device_unit_group', { action: 'update' });
  }
  if (roomId === undefined) return;
  // On the mesh a panel is one unit, which is in the room of its air conditioner.
  const isOnMesh = airType === AirUtil.TYPE_AC && !AirUtil.isAirIraccGateway(btAddr);
  await saveUnitGroups({ btAddr, unit: airIndex, meshUnit: isOnMesh ? 0 : undefined }, [AppGlobals.CURTAIN_GROUP_NUM, ...(roomId ? [roomId] : [])], steps);
}

async function saveGatewayUnit(unit: AirUnit, changes: Changes, steps: Steps): Promise<void> {
  const isOnLan = hasGateway() && RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY;
  // Name and room are saved together, and another user may have changed the other one.
  const { name, roomId } = { ...(isOnLan ? unit : await recordedAirUnit(unit)), ...changes };
  if (!steps.isSameMesh()) return;
  const { id, systemType, versionType, airSystemName } = unit;
  const named = { id: Number(id), name, roomId };
  // All phones show the server's name. Without internet the server may not answer; then the gateway's confirmation is enough.
  const recorded = AirSystemService.updateDeviceNameById(named.id, systemType, name, roomId, versionType, airSystemName);
  const isSilent = isOnLan && !(await withTimeout(SERVER_MS, recorded));
  if (isSilent) {
    await steps.accepted(nameAtGateway(unit, named));
  } else {
    await steps.needed(recorded);
    if (hasGateway()) void nameAtGateway(unit, named);
  }
  keepNamed(unit, named);
  AirUtil.changeSceneRoom();
}

const put = (names: readonly AirUnitName[], named: AirUnitName): AirUnitName[] =>
  (names.some(({ id }) => id === named.id) ? names.map(known => (known.id === named.id ? named : known)) : [...names, named]);

async function nameAtGateway({ type, versionType, airSystemName }: AirUnit, named: AirUnitName): Promise<boolean> {
  if (versionType !== AirSystemConsts.IRACC_SYSTEM2) {
    return !!await climateGateway[type === 'iracc' ? 'names' : 'panels'].change(names => put(names, named));
  }
  return !!await climateGateway.names2.change(systems => {
    const isOwn = ({ name }: { name: string }) => name === airSystemName;
    const own = systems.find(isOwn) ?? { name: airSystemName, subDevices: [] };
    return [...systems.filter(system => !isOwn(system)), { ...own, subDevices: put(own.subDevices, named) }];
  });
}
