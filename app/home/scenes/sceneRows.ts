import { AIR_TYPE_SERVER, type AirSetting } from '../../commands/airScene';
import { MODE_OFF } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { choiceKindOf } from '../../core/deviceKinds';
import type { SceneItem } from '../../core/types/cloud';
import type { AirUnitView, UnitState } from '../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';

/** Converts the items of a scene, as the server stores them, to the rows in which the user edits them, and back. */

export interface SceneTiming {
  /** In milliseconds; 0 is the device's default, 1 an explicit zero. The same applies to `delayTime`. */
  transitionTime?: number;
  delayTime?: number;
  /** Empty for a fixed state. */
  rhythmType?: string;
}

type Shown = Pick<UnitState, 'onOff' | 'level' | 'temperature' | 'hue' | 'saturation' | 'deltaUv' | 'angle'>;
type Described = Pick<UnitState, 'name' | 'apperanceType' | 'group' | 'pid' | 'cid' | 'isHsl' | 'isCtl' | 'isLevel'>;

export type SceneUnitRow = { isGroup: false; controlId: string; index: number } & Described & Shown & SceneTiming;
export type SceneGroupRow = { isGroup: true; controlId: number; index: 0 } & Described & Shown & SceneTiming;
/** An air unit behind a panel. */
export type SceneAirRow = Pick<AirUnitView, 'controlId' | 'index' | 'name' | 'apperanceType' | 'airType' | 'mode' | 'settingTemperature' | 'windSpeed'>;
export type SceneRow = SceneUnitRow | SceneGroupRow | SceneAirRow;

export const isAirRow = (row: { apperanceType: string }): row is SceneAirRow => row.apperanceType === AppGlobals.AIR_HVAC_TYPE;

/** The slats are the device's second unit and have an item of their own in the scene. */
export const SLATS = 1;
export const hasSlats = ({ isGroup, pid, cid }: Pick<SceneUnitRow | SceneGroupRow, 'isGroup' | 'pid' | 'cid'>): boolean =>
  !isGroup && (DeviceFunctionByPidCidUtil.isDreamCurtain(pid, cid) || DeviceFunctionByPidCidUtil.isRollerShutterWithAngleCurtain(pid, cid));

/** The load of a sensor that has one: its second unit, which appears in no list. This is what a scene switches. */
export const LOAD = 1;
export const hasLoad = ({ apperanceType, pid, cid }: { apperanceType: string; pid: number; cid: number }): boolean =>
  apperanceType === AppGlobals.SENSOR_TYPE && DeviceFunctionByPidCidUtil.isMultipleLoadsSensor(pid, cid);

/** Values that a unit has reported last. `functionId` tells whether it shows colour or white. */
export type Reported = Shown & Pick<UnitState, 'isLevel'> & { functionId?: number };

/** A lamp that never had a colour reports saturation 0. In a scene, 0 means that the saturation is unknown, and such a lamp would turn red. */
export const reportedSaturation = (saturation: number): number => saturation || 1;

/** -1 marks whichever of colour and white the unit doesn't show. */
export const reportedValues = (isHsl: boolean, { onOff, isLevel, level, temperature, hue, saturation, deltaUv = 0, functionId }: Reported): Shown => ({
  onOff, level: onOff && isLevel ? level : 0, deltaUv,
  ...(isHsl && functionId !== AppGlobals.QX_PROFILE_FUNCTION_ID_CTL
    ? { temperature: -1, hue, saturation: reportedSaturation(saturation) } : { temperature, hue: -1, saturation }),
});

type Member = Reported & Partial<Pick<UnitState, 'isHsl' | 'isCtl'>>;

/** Of equally bright members the last one counts. */
const brightest = ({ isHsl }: SceneGroupRow, members: readonly Reported[]): Shown | undefined => members
  .map(member => reportedValues(isHsl, member))
  .reduce<Shown | undefined>((found, member) => (found && found.level > member.level ? found : member), undefined);

/** A group has the values of its brightest member. Its colour only comes from members with colour or adjustable white. */
export function groupValues(row: SceneGroupRow, members: readonly Member[]): Shown {
  const shown = brightest(row, members) ?? row;
  const coloured = brightest(row, members.filter(({ isHsl, isCtl }) => isHsl || isCtl)) ?? shown;
  return { ...coloured, onOff: shown.onOff, level: shown.level };
}

/** The item of a lamp, a curtain or a group with these values. */
export function itemOf(row: SceneUnitRow | SceneGroupRow, { onOff, level, temperature, hue, saturation, deltaUv = 0 }: Shown = row, unit = row.index): SceneItem {
  const { name, apperanceType, isHsl, isCtl, isLevel, transitionTime = 0, delayTime = 0, rhythmType = '' } = row;
  return {
    ...(row.isGroup ? { destType: 'group', groupId: row.controlId } : { destType: 'unit', bdAddr: row.controlId, unit }),
    name, appearanceType: apperanceType, isHsl, isCtl, isLevel, onOff, level, temperature, hue, saturation,
    transitionTime, delayTime, deltaUV: deltaUv, rhythmType, airType: '',
  };
}

/** Mode, temperature and wind speed are stored in the fields for a lamp's light. */
export const airItemOf = ({ controlId, index, name, apperanceType, airType, mode, settingTemperature, windSpeed }: SceneAirRow): SceneItem => ({
  destType: 'unit', bdAddr: controlId, unit: index, name, appearanceType: apperanceType, isHsl: false, isCtl: false, isLevel: false, onOff: false,
  level: mode, temperature: Math.round(10 * settingTemperature), hue: windSpeed, saturation: -1,
  transitionTime: 0, delayTime: 0, deltaUV: 0, rhythmType: '', airType: AIR_TYPE_SERVER[airType],
});

/** 0 for an item without a type of air unit. */
const airTypeOf = ({ airType }: SceneItem): number => Math.max(0, AIR_TYPE_SERVER.indexOf(airType ?? ''));

const COLDEST = 16;

export function airValuesOf(item: SceneItem): Pick<AirUnitView, 'airType' | 'mode' | 'onOff' | 'settingTemperature' | 'windSpeed'> {
  const { level: mode, temperature, hue } = item;
  return {
    airType: airTypeOf(item), mode, onOff: mode !== MODE_OFF,
    settingTemperature: temperature > 0 ? Math.round(temperature) / 10 : COLDEST, windSpeed: Math.max(0, hue),
  };
}

/** Whether the item belongs to this row. The item of the slats belongs to their curtain's row. */
export function isItemOf(row: SceneRow, item: SceneItem): boolean {
  const isAir = item.appearanceType === AppGlobals.AIR_HVAC_TYPE;
  if (isAirRow(row)) return isAir && item.bdAddr === row.controlId && Number(item.unit) === row.index && airTypeOf(item) === row.airType;
  if (row.isGroup) return item.destType === 'group' && Number(item.groupId) === row.controlId;
  const isUnit = Number(item.unit) === row.index || (Number(item.unit) === SLATS && hasSlats(row));
  return !isAir && item.destType === 'unit' && item.bdAddr === row.controlId && isUnit;
}

/** Splits an item for all lamps or all curtains of the home into one for each of them. */
export const spreadItem = (item: SceneItem, rows: readonly (SceneUnitRow | SceneGroupRow)[]): SceneItem[] => {
  const members = item.destType === 'group' && membersOfAll(Number(item.groupId), rows);
  if (!members) return [item];
  const { transitionTime, delayTime, rhythmType } = item;
  return members.map(row => itemOf({ ...row, transitionTime, delayTime, rhythmType }, item));
};

/** User groups, and the units that are in none of them. Undefined for a group that doesn't stand for all units of a kind. */
export function membersOfAll<Row extends SceneUnitRow | SceneGroupRow>(groupId: number, rows: readonly Row[]): Row[] | undefined {
  const kind = groupId === 0 ? AppGlobals.LIGHT_TYPE : groupId === AppGlobals.LIGHT_GROUP_NUM ? AppGlobals.CURTAIN_TYPE : undefined;
  if (!kind) return undefined;
  const groups = rows.filter(({ isGroup, controlId }) => isGroup && Number(controlId) >= AppGlobals.GROUP_START_ID);
  const ids = new Set(groups.map(({ controlId }) => Number(controlId)));
  const lone = rows.filter(({ isGroup, group }) => !isGroup && !group.some(id => ids.has(id)));
  return [...groups, ...lone].filter(({ apperanceType }) => choiceKindOf(apperanceType) === kind);
}

/** Settings by panel: each panel must get those of all its units at once. */
export function airSettings(rows: readonly SceneRow[]): Map<string, AirSetting[]> {
  const panels = new Map<string, AirSetting[]>();
  for (const row of rows.filter(isAirRow)) {
    const { controlId, index, airType, mode, settingTemperature, windSpeed } = row;
    panels.set(controlId, [...(panels.get(controlId) ?? []), { airType, mode, settingTemperature, windSpeed, airIndex: index }]);
  }
  return panels;
}
