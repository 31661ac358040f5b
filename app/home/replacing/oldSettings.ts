import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { GroupService } from '../../cloud/services/GroupService';
import { RhythmService } from '../../cloud/services/RhythmService';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceSensor, DeviceUnit, GroupRecord, RhythmPoint, SceneRecord } from '../../core/types/cloud';
import type { BridgeDevice } from '../../core/types/mesh';
import { lightnessRangeSet, lightnessTimeSet, setCurrent, setPwm5Pid } from '../../mesh/control/lamps';
import { sensorMotionActiveLimitTime } from '../../mesh/control/sensors';
import { setRhythm } from '../../mesh/day/rhythm';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { productAbilities } from '../../mesh/devices/unitRules';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import { updateDeviceName } from '../configuration/configurationDevices';
import { addDeviceGroups } from '../configuration/configurationGroups';
import { loadHomeUnits } from '../data/ServerUtil/unitGroups';
import { Steps } from '../data/Steps';
import { isLoad } from '../panels/panelParts';
import { hasSlats, SLATS } from '../scenes/sceneRows';
import { itemFor, storeItem } from '../scenes/sceneStoring';
import { sendRecordedSettings } from '../sensors/sensorSettings';
import { firstActions, onlyTriggersLamps, sendRecordedTrigger } from '../sensors/triggers';

/** Converts what the home knows about a broken device to frames for the device that takes over its address. */

type Write = () => void;

export interface KnownSettings {
  error?: undefined;
  writes: Write[];
  /** Whether the device reports all its rooms and groups, as the cloud will take over what it reports. */
  isPlaced(device: BridgeDevice): boolean;
  /** Updates the home's records for the new device, once it has replaced the old one. Resolves with false if that fails. */
  settle?(): Promise<boolean>;
}

/** `error`: the server's message, or empty. If the settings can't be loaded, nothing is written. */
export type OldSettings = KnownSettings | { error: string };

interface Product {
  pid: number;
  cid: number;
}

interface OldUnit extends Product {
  btAddr: string;
  unit: number;
  record: DeviceUnit;
  groups: number[];
}

/** The home's records that may concern the unit. If the server refuses a list, its settings are left out. */
interface Records {
  groups: readonly GroupRecord[];
  rhythms: readonly RhythmPoint[];
  scenes: readonly SceneRecord[];
  actions: readonly DeviceSensor[];
}

export type Setting = (unit: OldUnit, records: Records) => Write[];

const levels: Setting = ({ btAddr, unit, record, pid, cid }) => {
  const light = record.attr?.light;
  if (!light) return [];
  const { minBrightness = 0, maxBrightness = 100, current = 0, maxPower = 0, transitionTime } = light;
  return [
    () => lightnessRangeSet(btAddr, unit, minBrightness, maxBrightness, pid, current, maxPower, cid),
    ...(current && DeviceFunctionByPidCidUtil.isCurrent(pid, cid) ? [() => setCurrent(btAddr, current)] : []),
    ...(transitionTime === undefined ? [] : [() => lightnessTimeSet(btAddr, unit, transitionTime)]),
  ];
};

/** The unit's own rhythm, then those of its groups. */
const rhythms: Setting = ({ btAddr, unit, record, groups }, home) => {
  const own = record.attr?.light?.rhythmEffective
    ? [home.rhythms.filter(point => point.destType === 'unit' && point.bdAddr === btAddr && Number(point.unit) === unit)] : [];
  const shared = home.groups
    .filter(({ groupId, rhythmEffective }) => rhythmEffective && groups.includes(Number(groupId)))
    .map(({ groupId }) => home.rhythms.filter(point => point.destType === 'group' && Number(point.groupId) === Number(groupId)));
  return [...own, ...shared].filter(points => points.length).map(points => () => setRhythm(points, btAddr, unit, 1));
};

export const membership: Setting = ({ btAddr, unit, groups, pid, cid }) => [() => addDeviceGroups(btAddr, wholeUnit({ controlId: btAddr, index: unit, pid, cid }), groups)];

const scenesOfUnit: Setting = ({ btAddr, unit, groups, pid, cid }, home) => home.scenes.flatMap(({ sceneId, items = [] }) => {
  const item = itemFor(items, btAddr, unit, groups);
  return item ? [() => storeItem({ controlId: btAddr, index: unit, pid, cid, ...productAbilities(pid, cid) }, sceneId, item)] : [];
});

/** Slats have no record of their own, and are in no group. */
export const scenes: Setting = (unit, home) => [
  ...scenesOfUnit(unit, home), ...(hasSlats({ ...unit, isGroup: false }) ? scenesOfUnit({ ...unit, unit: SLATS, groups: [] }, home) : []),
];

/** What each sensor does with the unit, directly, through a group or through a scene. */
export const sensorLinks: Setting = ({ btAddr, unit, groups, pid, cid }, { actions, scenes: all }) => {
  const itemsOf = (id?: number) => all.find(({ sceneId }) => Number(sceneId) === Number(id))?.items ?? [];
  const isDriving = ({ destType, destGroup, destScene, destBdAddr, destUnit }: DeviceSensor) => {
    if (destType === 'scene') return !!itemFor(itemsOf(destScene), btAddr, unit, groups);
    return destType === 'group' ? groups.includes(Number(destGroup)) : destBdAddr === btAddr && Number(destUnit) === unit;
  };
  return firstActions(actions.filter(isDriving)).flatMap(action => {
    if (onlyTriggersLamps(action)) return [() => sendRecordedTrigger({ ...action, destType: 'unit', destBdAddr: btAddr, destUnit: unit })];
    return [
      () => sendRecordedSettings(action, { controlId: btAddr, index: unit, isGroup: false }),
      () => sensorMotionActiveLimitTime(btAddr, wholeUnit({ controlId: btAddr, index: unit, pid, cid }), ...sunTimesOfYear()),
    ];
  });
};

export const lightSettings: readonly Setting[] = [levels, rhythms, membership, scenes, sensorLinks];
export const curtainSettings: readonly Setting[] = [membership, scenes];

interface OldDevice {
  error?: undefined;
  units: readonly Omit<OldUnit, 'pid' | 'cid'>[];
  records: Records;
  /** The server's error message if it refuses the actions of the home's sensors. */
  actionsRefused?: string | null;
}

/** Loads all the home's records of the device. */
export async function readOldDevice(btAddr: string): Promise<OldDevice | { error: string }> {
  const homeUid = AppGlobals.UUID;
  const [units, links, ...others] = await Promise.all([
    DeviceUnitService.getDeviceUnitList({ homeUid }),
    DeviceUnitService.getDeviceUnitGroupList({ homeUid, bdAddr: btAddr }),
    GroupService.getGroupList({ homeUid }),
    RhythmService.getRhythmList({ homeUid }),
    SceneService.getSceneList(),
    DeviceSensorService.getSensorList(),
  ]);
  const own = units.deviceUnits?.filter(({ bdAddr }) => bdAddr === btAddr) ?? [];
  if (units.error || links.error || !own.length) return { error: units.error || links.error || '' };
  // Nothing has been changed yet, so the user can try again when the cloud answers.
  const unanswered = others.find(reply => reply.error && reply.failure);
  if (unanswered) return { error: String(unanswered.error) };
  const [{ groups = [] }, { rhythms: points = [] }, { scenes: homeScenes = [] }, { sensors: actions = [], error: actionsRefused }] = others;
  const groupsOf = (unit: number) => links.deviceUnitGroups?.filter(link => Number(link.unit) === unit).map(({ groupId }) => Number(groupId)) ?? [];
  return {
    units: own.map(record => ({ btAddr, unit: Number(record.unit), record, groups: groupsOf(Number(record.unit)) })),
    records: { groups, rhythms: points, scenes: homeScenes, actions },
    actionsRefused,
  };
}

/** Whether each of these is in all its rooms and groups. */
export const arePlaced = (units: OldDevice['units'], { unitInfoList }: BridgeDevice): boolean =>
  units.every(({ unit, groups }) => groups.every(id => unitInfoList[unit]?.groupList.includes(id) ?? true));

/** The product that the new device will run as, and the command for it. */
export function productOf({ pid, cid }: Product, old: DeviceUnit): { product: Product; convert: Write[] } {
  if (!DeviceFunctionByPidCidUtil.canBecome({ pid, cid }, old)) return { product: { pid, cid }, convert: [] };
  return { product: { pid: old.pid, cid }, convert: [() => setPwm5Pid(old.bdAddr, old.pid)] };
}

/** Deletes channels that the new device lacks. They would stay offline, and deleting one of them later would delete the device. */
async function removeSurplus(btAddr: string, surplus: readonly number[]): Promise<boolean> {
  if (!surplus.length) return true;
  const steps = new Steps();
  return steps.attempt(async () => {
    await steps.needed(DeviceUnitService.deleteDeviceUnits({ deviceUnits: surplus.map(unit => ({ bdAddr: btAddr, unit })) }));
    await loadHomeUnits();
  });
}

/** `found`: the new device's product, whose abilities the values are adapted to. Its units are only known in the mesh. */
export async function readOldSettings(btAddr: string, found: Product & { units?: number }, settings: readonly Setting[]): Promise<OldSettings> {
  const old = await readOldDevice(btAddr);
  if (old.error !== undefined) return old;
  const { units, records } = old;
  const { product, convert } = productOf(found, units[0].record);
  const name = units.find(({ unit }) => unit === 0)?.record.name;
  // The same product has the same number of channels, whatever the mesh has reported so far.
  const isSurplus = ({ unit, record }: (typeof units)[number]) => record.pid !== product.pid && isLoad(record) && unit >= (found.units || Infinity);
  return {
    writes: [
      ...convert,
      ...(name ? [() => updateDeviceName(btAddr, name)] : []),
      ...units.flatMap(unit => settings.flatMap(setting => setting({ ...unit, ...product }, records))),
    ],
    isPlaced: device => arePlaced(units, device),
    settle: () => removeSurplus(btAddr, units.filter(isSurplus).map(({ unit }) => unit)),
  };
}
