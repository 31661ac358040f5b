import type { AirUnitView } from '../core/types/mesh';
import { type AirItem, airItemTypes, indoorUnitChanged, indoorUnits, readAirStatus, signed } from '../mesh/frames/airPanels';
import { AirUtil, ALL_INDOOR_UNITS, MODE_OFF, panelModes } from './AirUtil';

/** Reads what panels report about their air units, and updates a list of units with it. */

type Climate = Pick<AirUnitView, 'onOff' | 'mode' | 'initMode' | 'windSpeed' | 'isAuto' | 'settingTemperature' | 'environmentTemperature'>;
type IndoorUnit = Climate & { airIndex: number };
interface Known extends Climate {
  id: string | number;
  airType: number;
  airIndex?: number;
}

const { TYPE_AC, TYPE_FH, TYPE_FA } = AirUtil;
const HEATING = 1;
const VENTILATION = 0;
const AUTOMATIC = 0x100;

const shownMode = (value: number): number => panelModes[value & 15] ?? value & 15;

/** Power and mode are reported separately, in any order. */
const running = (onOff: boolean, initMode: number) => ({ onOff, initMode, mode: onOff ? initMode : MODE_OFF });

function taken({ onOff, mode, initMode = mode }: Climate, airType: number, { type, value }: AirItem): Partial<Climate> {
  const isOn = (value & 15) === 1;
  if (type === airItemTypes.TYPE_ENV_TEMP) return { environmentTemperature: Math.trunc(signed(value) / 10) };
  switch (airType) {
    case TYPE_AC:
      if (type === airItemTypes.TYPE_AC_ONOFF) return running((value & 15) !== 0, initMode);
      if (type === airItemTypes.TYPE_AC_MODE) return running(onOff, shownMode(value));
      if (type === airItemTypes.TYPE_AC_SPEED) return { windSpeed: value & 15, isAuto: (value & AUTOMATIC) !== 0 };
      return type === airItemTypes.TYPE_AC_TEMPERATURE ? { settingTemperature: value / 10 } : {};
    case TYPE_FH:
      if (type === airItemTypes.TYPE_FH_ONOFF) return running(isOn, HEATING);
      return type === airItemTypes.TYPE_FH_TEMPERATURE ? { settingTemperature: value / 10 } : {};
    case TYPE_FA:
      if (type === airItemTypes.TYPE_FA_ONOFF) return running(isOn, VENTILATION);
      return type === airItemTypes.TYPE_FA_SPEED ? { windSpeed: value } : {};
    default: return {};
  }
}

/** Updates a unit with the items that its panel reports. Those of the panel's other air types are ignored. */
export const afterItems = <Unit extends Climate & { airType: number }>(unit: Unit, items: readonly AirItem[]): Unit =>
  items.reduce((now, item) => ({ ...now, ...taken(now, unit.airType, item) }), unit);

const climateOf = ({ onOff, mode, initMode, windSpeed, settingTemperature, environmentTemperature }: Climate): Climate =>
  ({ onOff, mode, initMode, windSpeed, settingTemperature, environmentTemperature });

/** Reads a gateway's report about its indoor units. */
export const readIndoorUnits = (data: readonly number[]): IndoorUnit[] =>
  (indoorUnits.read(data)?.units ?? []).map(({ index, onOff, mode, windSpeed, settingTemperature, environmentTemperature }) => ({
    airIndex: index, ...running((onOff & 15) === 1, shownMode(mode)), windSpeed: windSpeed & 15,
    settingTemperature: settingTemperature / 10, environmentTemperature: signed(environmentTemperature) / 10,
  }));

/**
 * Updates a list with a gateway's report about its indoor units: they become visible, and `add` creates those that the list lacks.
 * The unit that stands for all gets the state of the last one that is on.
 */
export function afterIndoorUnits<Unit extends Known>(units: readonly Unit[], btAddr: string, data: readonly number[], add: (reported: IndoorUnit) => Unit): Unit[] {
  const reported = readIndoorUnits(data);
  const lastOn = reported.findLast(({ onOff }) => onOff);
  const isOwn = ({ id, airIndex }: Known, index: number) => id === btAddr && airIndex === index;
  const known = units.map(unit => {
    const told = isOwn(unit, ALL_INDOOR_UNITS) ? lastOn && climateOf(lastOn) : reported.find(({ airIndex }) => isOwn(unit, airIndex));
    return told ? { ...unit, ...told, visible: true } : unit;
  });
  return [...known, ...reported.filter(({ airIndex }) => !units.some(unit => isOwn(unit, airIndex))).map(add)];
}

/** Updates a list after one indoor unit has changed. The unit that stands for all copies it, and all share one room temperature. */
export function afterIndoorChange<Unit extends Known>(units: readonly Unit[], btAddr: string, data: readonly number[]): Unit[] {
  const items = indoorUnitChanged.read(data)?.items ?? [];
  const index = items.find(({ type }) => type === airItemTypes.TYPE_INDEX)?.value;
  const unit = units.find(({ id, airIndex }) => id === btAddr && airIndex === index);
  if (!unit) return [...units];
  const changed = afterItems(unit, items);
  const ofAll = items.filter(({ type }) => type === airItemTypes.TYPE_ENV_TEMP);
  return units.map(other => {
    if (other === unit) return changed;
    if (other.id !== btAddr) return other;
    return other.airIndex === ALL_INDOOR_UNITS ? { ...other, ...climateOf(changed) } : afterItems(other, ofAll);
  });
}

/** Updates a unit with its panel's reply; undefined if that is about others. The unit that stands for all copies any indoor unit. */
export function unitAfterReply<Unit extends Climate & { airType: number; airIndex: number }>(unit: Unit, data: readonly number[]): Unit | undefined {
  const isOwn = (index: number | undefined) => unit.airIndex === ALL_INDOOR_UNITS || index === unit.airIndex;
  const status = readAirStatus(data);
  if (status) return afterItems(unit, status);
  const items = indoorUnitChanged.read(data)?.items;
  if (items) return isOwn(items.find(({ type }) => type === airItemTypes.TYPE_INDEX)?.value) ? afterItems(unit, items) : undefined;
  const listed = readIndoorUnits(data).find(({ airIndex }) => isOwn(airIndex));
  return listed && { ...unit, ...listed };
}
