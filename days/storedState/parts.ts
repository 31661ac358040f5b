import type { SceneItem } from '../../app/core/types/cloud';
import { airItemTypes, IS_ON, KEEPS_TEMPERATURE } from '../../app/mesh/frames/airPanels';
import { sceneState } from '../../app/mesh/frames/sceneState';
import { storedScene } from '../../sim/mesh/abilities/scenes';
import { gatewayScene, panelScene } from '../../sim/mesh/kinds/airPanel';
import type { StoredScene } from '../../sim/mesh/state';
import { CTL, HSL, LEVEL, type Unit } from '../../sim/mesh/Unit';

/** Describes what a device does in a scene, both as stored by the device and as stored by the server. */

const NOTHING = 'nothing';
const FULL = 65535;
const percent = (value: number) => Math.round((100 * value) / FULL);

/** `hasColour` is false for a group, which has one light for all its members, whatever each of them can show. */
function light({ device, state: { ability } }: Unit, { functionId, parameter }: StoredScene, hasColour: boolean): string {
  const { first, second } = sceneState.read(parameter)!;
  if (!first) return 'off';
  if (functionId < LEVEL || ability < LEVEL || device.state.kind === 'sensor') return 'on';
  const level = `${percent(first)} %`;
  if (!hasColour || functionId < CTL || ability < functionId) return level;
  return `${level} ${functionId === HSL ? 'hue' : 'white'} ${percent(second)}`;
}

const { TYPE_AC_ONOFF, TYPE_AC_TEMPERATURE, TYPE_FH_ONOFF, TYPE_FH_TEMPERATURE, TYPE_FA_ONOFF } = airItemTypes;
const airTypes = [
  { airType: 'airConditioner', power: TYPE_AC_ONOFF, degrees: TYPE_AC_TEMPERATURE },
  { airType: 'floorHeating', power: TYPE_FH_ONOFF, degrees: TYPE_FH_TEMPERATURE },
  { airType: 'ventilationSystem', power: TYPE_FA_ONOFF, degrees: undefined },
];
const OFF = 8;

const climate = (units: readonly { name: string | number; tenths?: number }[]) =>
  units.map(({ name, tenths }) => `${name} ${tenths === undefined ? 'off' : `${Math.trunc(tenths / 10)}°`}`).sort().join(', ') || NOTHING;

function keptClimate({ device }: Unit, parameter: readonly number[]): string {
  if (device.state.special === 'indoorUnits') {
    const { settings } = gatewayScene.read(parameter)!;
    return climate(settings.map(({ airIndex, temperature }) => ({ name: airIndex, tenths: temperature & IS_ON ? 10 * (temperature & KEEPS_TEMPERATURE) : undefined })));
  }
  const { items } = panelScene.read(parameter)!;
  const valueOf = (wanted?: number) => items.find(({ type }) => type === wanted)?.value;
  const named = airTypes.filter(({ power }) => valueOf(power) !== undefined);
  return climate(named.map(({ airType, power, degrees }) => ({ name: airType, tenths: valueOf(power) ? valueOf(degrees) ?? 0 : undefined })));
}

const recordedClimate = ({ device }: Unit, items: readonly SceneItem[]) => climate(items.map(({ unit, airType = '', level, temperature }) => ({
  name: device.state.special === 'indoorUnits' ? unit! : airType,
  tenths: level === OFF ? undefined : airType === 'ventilationSystem' ? 0 : temperature,
})));

/** `found` is what the server has for a lamp, a curtain or a sensor. */
export function partsIn(unit: Unit, sceneId: number, items: readonly SceneItem[], found?: SceneItem): { kept: string; recorded: string } {
  const stored = unit.state.scenes[sceneId] as StoredScene | undefined;
  if (unit.device.state.kind === 'HVAC') {
    const own = items.filter(({ bdAddr }) => bdAddr === unit.device.btAddr);
    return { kept: stored ? keptClimate(unit, stored.parameter) : NOTHING, recorded: recordedClimate(unit, own) };
  }
  const hasColour = found?.destType === 'unit';
  return { kept: stored ? light(unit, stored, hasColour) : NOTHING, recorded: found ? light(unit, storedScene(found), hasColour) : NOTHING };
}
