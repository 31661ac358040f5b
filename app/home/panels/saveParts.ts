import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceUnit, DeviceUnitAttrImpl } from '../../core/types/cloud';
import { StorageUtil } from '../../mesh/control/storedNames';
import { tellMembership } from '../../mesh/control/tellMembership';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { addDeviceGroups } from '../configuration/configurationGroups';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import type { Steps } from '../data/Steps';
import { createUnit, newUnit, SENSOR_PLACE } from '../sync/newUnits';
import { ofReply } from '../sync/registerUnit';
import { isHiddenBy, isLoad, isPanelItself, lightRoomOf, type PanelChanges, roomGroups, SENSOR_UNITS } from './panelParts';

const { isPowerSwitch, isSwitchNoWithLoad, isSwitchSensorChangePid } = DeviceFunctionByPidCidUtil;

/** A part of the panel as it shall be. */
interface WantedPart {
  record: DeviceUnit;
  /** The server does not have it yet. */
  isNew: boolean;
  isHidden: boolean;
  groups: number[];
}

/** The page's name only counts if the user has changed it, as the page may have opened before an earlier name was saved. */
const nameOf = ({ name, isRenamed }: PanelChanges, record?: DeviceUnit): string => (isRenamed ? name : record?.name ?? name);

/** Based on the server's present data, which may be newer than what the user has seen. */
export async function wantedParts(changes: PanelChanges, steps: Steps): Promise<{ parts: WantedPart[]; roomId: number }> {
  const { btAddr: bdAddr, pid, cid } = changes;
  const query = { homeUid: AppGlobals.UUID, bdAddr };
  const { deviceUnits } = await steps.needed(DeviceUnitService.getDeviceUnitList(query));
  const { deviceUnitGroups } = await steps.needed(DeviceUnitService.getDeviceUnitGroupList(query));
  const groupsOf = (record?: DeviceUnit) => deviceUnitGroups.filter(({ unit }) => Number(unit) === Number(record?.unit)).map(({ groupId }) => Number(groupId));
  const itself = deviceUnits.find(isPanelItself);
  const roomId = changes.roomId ?? lightRoomOf(groupsOf(itself));
  const name = nameOf(changes, itself);

  const isConvertible = isSwitchSensorChangePid(pid, cid);
  const known = deviceUnits.filter(record => isLoad(record) || isPanelItself(record) || (isConvertible && record.appearanceType === AppGlobals.SENSOR_TYPE));
  const missing = isConvertible ? SENSOR_UNITS.filter(index => !deviceUnits.some(({ unit }) => Number(unit) === index)) : [];
  const sensors = missing.map(unit => newUnit({ bdAddr, unit, name, appearanceType: AppGlobals.SENSOR_TYPE, sort: SENSOR_PLACE, pid, cid, appId: 0 }));
  const parts = [...known, ...sensors].map((record): WantedPart => {
    const isNew = sensors.includes(record);
    const own = groupsOf(record);
    const orOwn = (groups: number[]) => (own.length ? own : groups);
    if (isPanelItself(record)) return { record, isNew, isHidden: !record.visible, groups: changes.roomId === undefined ? orOwn([0]) : roomGroups(roomId) };
    const isHidden = isHiddenBy(changes, Number(record.unit), isNew ? undefined : record);
    if (!isLoad(record)) return { record, isNew, isHidden, groups: orOwn([AppGlobals.CURTAIN_GROUP_NUM]) };
    return { record, isNew, isHidden, groups: isHidden ? [] : orOwn(roomGroups(roomId)) };
  });
  return { roomId, parts };
}

const hasSame = (one: readonly number[], other: readonly number[]): boolean => one.length === other.length && one.every(id => other.includes(id));

/** Resolves with the parts that have not confirmed their groups. */
async function regroup(btAddr: string, parts: readonly WantedPart[], steps: Steps): Promise<WantedPart[]> {
  const silent = await tellMembership(parts.map(part => ({ controlId: btAddr, index: Number(part.record.unit), part })), {
    send: ({ index, part }) => addDeviceGroups(btAddr, index, part.groups),
    isTaken: (groups, { part }) => hasSame(groups, part.groups),
    goesOn: steps.isSameMesh,
  });
  return silent.map(({ part }) => part);
}

/** Saves the parts. If a part doesn't confirm its groups, its records stay unchanged. */
export async function saveParts(changes: PanelChanges, roomId: number, parts: readonly WantedPart[], steps: Steps): Promise<void> {
  const { btAddr, pid, cid } = changes;
  const silent = await regroup(btAddr, parts.filter(({ record }) => isLoad(record) || (isPanelItself(record) && isSwitchNoWithLoad(pid, cid))), steps);
  for (const part of parts) {
    await steps.attempt(async () => {
      await steps.accepted(!silent.includes(part));
      if (isPanelItself(part.record)) await saveItself(changes, roomId, part, steps);
      else await saveLoad(btAddr, part, steps);
    });
  }
}

/** Shows and hides outputs of a driver, each of which is a light in its room. Resolves with those that were saved. */
export async function saveOutputs(btAddr: string, roomId: number, wanted: readonly Pick<WantedPart, 'record' | 'isHidden'>[], steps: Steps): Promise<DeviceUnit[]> {
  const parts = wanted.map((part): WantedPart => ({ ...part, isNew: false, groups: part.isHidden ? [] : roomGroups(roomId) }));
  const silent = await regroup(btAddr, parts, steps);
  const saved: DeviceUnit[] = [];
  for (const part of parts) {
    const isSaved = await steps.attempt(async () => {
      await steps.accepted(!silent.includes(part));
      await saveLoad(btAddr, part, steps);
    });
    if (isSaved) saved.push(part.record);
  }
  return saved;
}

/** A load, or a sensor. */
async function saveLoad(btAddr: string, { record, isNew, isHidden, groups }: WantedPart, steps: Steps): Promise<void> {
  const changed = { ...record, visible: !isHidden };
  const made = isNew && ofReply(await createUnit(changed));
  await steps.accepted(made !== 'silent');
  // After a lost response, the repeated request is refused, as the record exists.
  if (made !== 'done') await steps.needed(DeviceUnitService.updateDeviceUnit(btAddr, record.unit, { visible: changed.visible }));
  if (isNew) SaveLocalUtil.saveDevice(btAddr, record.unit, changed);
  await saveGroups(changed, groups, steps);
}

async function saveItself(changes: PanelChanges, roomId: number, { record, groups }: WantedPart, steps: Steps): Promise<void> {
  const { btAddr, pid, cid, isRenamed, firmware } = changes;
  const { unit } = record;
  const name = nameOf(changes, record);
  // The keys of a panel with loads are no unit of the mesh.
  if (!isSwitchNoWithLoad(pid, cid)) StorageUtil.updateSwitchGroups(btAddr, unit, groups);
  if (isPowerSwitch(pid, cid) && (isRenamed || changes.roomId !== undefined)) {
    const { appId = 0, versionMajor = 0, versionMinor = 0 } = firmware ?? {};
    StorageUtil.updateLowGroupName(btAddr, appId, versionMajor, versionMinor, cid, pid, roomId, name);
  }
  await steps.needed(DeviceUnitService.updateDeviceUnit(btAddr, unit, { name, attr: attributes(record.attr, changes) }));
  SaveLocalUtil.saveDeviceName(btAddr, unit, name);
  await saveGroups(record, groups, steps);
}

async function saveGroups({ bdAddr, unit, visible }: DeviceUnit, groups: number[], steps: Steps): Promise<void> {
  await steps.needed(DeviceUnitService.updateDeviceUnitGroups(bdAddr, unit, groups));
  SaveLocalUtil.saveSwitchLoad(bdAddr, unit, visible, groups);
}

/** The server replaces all attributes at once. */
function attributes(attr: DeviceUnitAttrImpl, { level, hours }: PanelChanges): DeviceUnitAttrImpl {
  const chosen = {
    ...(level !== undefined && { bgLevel: level }),
    ...(hours && { bgStartHour: hours.startHour, bgStartMinute: hours.startMinute, bgEndHour: hours.endHour, bgEndMinute: hours.endMinute }),
  };
  return { ...attr, panel: { ...attr?.panel, ...chosen } };
}
