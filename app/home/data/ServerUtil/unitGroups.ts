import { DeviceUnitService } from '../../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { events, type CloudChange } from '../../../core/events';
import { readHome, unitKey, writeHome, type HomeDocuments } from '../../../core/homeDocuments';
import { sharedInHome } from '../../../core/sharedInHome';
import type { CloudReply, DeviceUnit, DeviceUnitGroup } from '../../../core/types/cloud';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { loadHome } from '../loadHome';

type UnitList = HomeDocuments['homeDeviceUnit'];

/** The groups of each unit, each once, in the order of the links. */
function groupsByUnit(links: DeviceUnitGroup[]): Map<string, number[]> {
  const groups = new Map<string, Set<number>>();
  for (const link of links) {
    const own = groups.get(unitKey(link)) ?? new Set();
    groups.set(unitKey(link), own.add(parseInt(String(link.groupId), 10)));
  }
  return new Map([...groups].map(([key, ids]) => [key, [...ids]]));
}

/**
 * While the links cannot be read, each unit keeps the groups that it had. One that the cache does
 * not have yet is left out: nobody knows its groups, and empty ones would be written back.
 */
function withKnownGroups(deviceUnits: DeviceUnit[]): DeviceUnit[] | undefined {
  const cached = readHome('homeDeviceUnitGroups');
  const known = new Map(cached?.deviceUnits.map(unit => [unitKey(unit), unit.group]));
  return cached && deviceUnits.filter(unit => known.get(unitKey(unit))).map(unit => ({ ...unit, group: known.get(unitKey(unit)) }));
}

const groupIds = () => new Set(readHome('homeGroup')?.groups.map(({ groupId }) => Number(groupId)));

const askLinks = () => DeviceUnitService.getDeviceUnitGroupList({ homeUid: AppGlobals.UUID });

/**
 * Adds the groups to a list of units, caches it and tells the screens. Undefined unless the links were read. `asked`: a request that
 * was sent before.
 */
export async function getHomeDeviceUnitGroups(payload: CloudChange, document: UnitList, asked?: ReturnType<typeof askLinks>): Promise<UnitList | undefined> {
  const homeUid = AppGlobals.UUID;
  const before = groupIds();
  const reply = await (asked ?? askLinks());
  if (AppGlobals.UUID !== homeUid) return undefined;
  const now = groupIds();
  // The response may still contain groups that were deleted since the request.
  const links = reply.error ? undefined : reply.deviceUnitGroups?.filter(({ groupId }) => now.has(Number(groupId)) || !before.has(Number(groupId)));
  const groups = links && groupsByUnit(links);
  // Units that the user has renamed or moved since the request are newer in the cache. Only moved ones have groups there.
  const units = (readHome('homeDeviceUnit') ?? document).deviceUnits;
  const deviceUnits = groups
    ? units.map(unit => ({ ...unit, group: unit.group ?? groups.get(unitKey(unit)) ?? [] }))
    : withKnownGroups(units);
  if (!deviceUnits) return undefined;
  const joined = { ...document, deviceUnits };
  writeHome('homeDeviceUnitGroups', joined);
  events.emit('home_device_unit_group', payload);
  return groups && joined;
}

export async function loadHomeUnits(payload: CloudChange = { action: 'update' }): Promise<void> {
  // On the first visit, the phone knows no groups that the user could change before the units arrive.
  const early = readHome('homeGroup') ? undefined : askLinks();
  const units = await loadHome('homeDeviceUnit');
  // If the groups have arrived first, the user may have moved a lamp since the request.
  const joined = units && (await getHomeDeviceUnitGroups(payload, units, readHome('homeGroup') ? undefined : early));
  if (joined) void moveOldSwitches(joined, 0);
}

/** See `loadMissing`. */
export const loadMissingUnits = sharedInHome(() => loadHomeUnits());

const SWITCH_UNIT = 4;
const SENSOR_UNIT = 2;

/** True if the unit holds the switch, but belongs to the sensor. */
export const carriesOldSwitch = ({ unit, appearanceType, pid, cid }: DeviceUnit): boolean =>
  unit === SENSOR_UNIT && appearanceType === AppGlobals.SWITCH_TYPE && DeviceFunctionByPidCidUtil.isSwitchSensorChangePid(pid, cid);

/** The switch goes to its new unit before its old one becomes the sensor, so that no refusal loses it. */
const moveSwitch = ({ bdAddr, name, attr, sort, group = [] }: DeviceUnit): (() => Promise<CloudReply>)[] => [
  () => DeviceUtil.updateDevice(bdAddr, { units: 4 }),
  () => DeviceUnitService.updateDeviceUnit(bdAddr, SWITCH_UNIT, { appearanceType: AppGlobals.SWITCH_TYPE, name, attr, sort, visible: true }),
  () => DeviceUnitService.updateDeviceUnitGroups(bdAddr, SWITCH_UNIT, group),
  () => DeviceUnitService.updateDeviceUnit(bdAddr, SENSOR_UNIT, { appearanceType: AppGlobals.SENSOR_TYPE }),
  () => DeviceUnitService.updateDeviceUnitGroups(bdAddr, SENSOR_UNIT, group),
];

let isMigrating = false;

/**
 * Older records of convertible switch sensors hold the switch where the sensor belongs. A unit that
 * the server refuses to move is tried again after the next load.
 */
export async function moveOldSwitches(document: UnitList, start: number): Promise<void> {
  if (isMigrating) return;
  isMigrating = true;
  const homeUid = AppGlobals.UUID;
  try {
    for (const unit of document.deviceUnits.slice(start).filter(carriesOldSwitch)) {
      for (const request of moveSwitch(unit)) {
        if (AppGlobals.UUID !== homeUid) return;
        if ((await request()).error) break;
      }
    }
  } finally {
    isMigrating = false;
  }
}
