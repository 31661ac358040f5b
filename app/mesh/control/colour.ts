import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { BleUtil } from '../BleUtil';
import type { Gesture } from '../BleUtil/gestures';
import { atLevel } from '../devices/unitStates';
import { QxBleApi } from '../QxBleApi';
import { areGiven } from './addressing';
import { controlGroup, controlUnit, type ControlRules, lightLevel } from './gesture';

/** Colour temperature and HSL colour of one unit or of one group. */

/**
 * Rooms get only the colour temperature, so that each lamp keeps its own level; groups that the
 * user made get the level too.
 */
function setGroupTemperature(id: number, percent: number, temperature: number, deltaUv: number, transition: number, ack: number): void {
  const { DELAY, GROUP_START_ID } = AppGlobals;
  if (id < GROUP_START_ID) QxBleApi.ctlTemperatureSetGroup(id, temperature, transition, DELAY, ack);
  else QxBleApi.ctlSetGroup(id, lightLevel(percent), temperature, deltaUv, transition, DELAY, ack);
}

/** `temperature` is a percentage of the lamp's range. */
export function temperature(btAddr: string, index: number, level: number, temperature: number, type: Gesture): void {
  log('MeshUtiltemperature:', btAddr, index, level, temperature, type);
  if (!areGiven(index, level, temperature, type)) return;
  const raw = Math.trunc(BleUtil.percent2Level(temperature));
  controlUnit(btAddr, index, type, { ...atLevel(level), temperature: raw }, {}, (address, { ack, transition }) => {
    QxBleApi.ctlSet(address, index, lightLevel(level), raw, AppGlobals.DELTA_UV, transition, AppGlobals.DELAY, ack);
  });
}

export function temperatureGroup(groupId: number | string, level: number, temperature: number, type: Gesture): void {
  log('MeshUtiltemperatureGroup:', groupId, level, temperature, type);
  if (!areGiven(groupId, level, temperature, type)) return;
  const raw = Math.trunc(BleUtil.percent2Level(temperature));
  controlGroup(groupId, type, { ...atLevel(level), temperature: raw }, {}, (id, { ack, transition }) => {
    setGroupTemperature(id, level, raw, AppGlobals.DELTA_UV, transition, ack);
  });
}

// Partner lamps get every slider step, without a transition.

const pellardRules: ControlRules = { sendsEveryStep: true, isPublished: true };
const korrantRules: ControlRules = { sendsEveryStep: true, isPublished: true, demoFollows: true };

/** Pellard lamps take the temperature in quarter kelvins above 1000 K, and small colour offsets doubled. */
const pellardTemperature = (kelvin: number) => (kelvin - 1000) << 2;
const pellardDeltaUv = (deltaUv: number) => Math.trunc(deltaUv < 201 ? 2 * deltaUv : deltaUv);

export function temperaturePellard(btAddr: string, index: number, level: number, kelvin: number, deltaUv: number, type: Gesture): void {
  log('MeshUtiltemperaturePellard:', btAddr, index, level, kelvin, deltaUv, type);
  if (!areGiven(index, level, kelvin, type)) return;
  const raw = pellardTemperature(kelvin);
  controlUnit(btAddr, index, type, { ...atLevel(level), temperature: raw, deltaUv: 2 * deltaUv }, pellardRules, (address, { ack }) => {
    const { TRANSITION_TIME, DELAY } = AppGlobals;
    QxBleApi.ctlSet(address, index, lightLevel(level), raw, pellardDeltaUv(deltaUv), TRANSITION_TIME, DELAY, ack);
  });
}

export function temperatureGroupPellard(groupId: number | string, level: number, kelvin: number, deltaUv: number, type: Gesture): void {
  log('MeshUtiltemperatureGroupPellard:', groupId, level, kelvin, deltaUv, type);
  if (!areGiven(groupId, level, kelvin, type)) return;
  const raw = pellardTemperature(kelvin);
  controlGroup(groupId, type, { ...atLevel(level), temperature: raw, deltaUv: 2 * deltaUv }, pellardRules, (id, { ack }) => {
    setGroupTemperature(id, level, raw, pellardDeltaUv(deltaUv), AppGlobals.TRANSITION_TIME, ack);
  });
}

/** `temperature` and `deltaUv` are in the lamp's own units. */
export function temperatureKorrant(btAddr: string, index: number, level: number, temperature: number, deltaUv: number, type: Gesture): void {
  log('MeshUtiltemperatureKorrant:', btAddr, index, level, temperature, deltaUv, type);
  if (!areGiven(index, level, temperature, type)) return;
  controlUnit(btAddr, index, type, { ...atLevel(level), temperature, deltaUv }, korrantRules, (address, { ack }) => {
    const { TRANSITION_TIME, DELAY } = AppGlobals;
    QxBleApi.ctlSet(address, index, lightLevel(level), Math.trunc(temperature), Math.trunc(deltaUv), TRANSITION_TIME, DELAY, ack);
  });
}

export function temperatureGroupKorrant(groupId: number | string, level: number, temperature: number, deltaUv: number, type: Gesture): void {
  log('MeshUtiltemperatureGroupKorrant:', groupId, level, temperature, deltaUv, type);
  if (!areGiven(groupId, level, temperature, type)) return;
  controlGroup(groupId, type, { ...atLevel(level), temperature, deltaUv }, korrantRules, (id, { ack }) => {
    setGroupTemperature(id, level, Math.trunc(temperature), Math.trunc(deltaUv), AppGlobals.TRANSITION_TIME, ack);
  });
}

// HSL: hue and saturation are mesh values; a saturation of -1 means full.

/** State for the demo home. */
const atColour = (percent: number, hue: number, saturation: number) => ({ ...atLevel(percent), hue: hue & 0xffff, saturation: saturation & 0xffff });

function sendHsl(btAddr: string, index: number, percent: number, raw: number, hue: number, saturation: number, type: Gesture, rules: ControlRules): void {
  if (!areGiven(index)) return;
  controlUnit(btAddr, index, type, atColour(percent, hue, saturation), rules, (address, { ack }) => {
    QxBleApi.hslSet(address, index, raw, Math.trunc(hue), Math.trunc(saturation), ack);
  });
}

function sendHslGroup(groupId: number | string, percent: number, raw: number, hue: number, saturation: number, type: Gesture, rules: ControlRules): void {
  if (!areGiven(groupId, raw)) return;
  controlGroup(groupId, type, atColour(percent, hue, saturation), rules, (id, { ack }) => {
    QxBleApi.hslSetGroup(id, raw, Math.trunc(hue), saturation, ack);
  });
}

export function hSL(btAddr: string, index: number, level: number, hue: number, saturation: number, type: Gesture): void {
  log('MeshUtilhSL:', btAddr, index, level, hue, saturation, type);
  sendHsl(btAddr, index, level, lightLevel(level), hue, saturation, type, {});
}

export function hSLGroup(groupId: number | string, level: number, hue: number, saturation: number, type: Gesture): void {
  log('MeshUtilhSLGroup:', groupId, level, hue, saturation, type);
  sendHslGroup(groupId, level, lightLevel(level), hue, saturation, type, {});
}

/** `level` is a mesh level, as the colour wheel provides it. */
export function hSLByPellard(btAddr: string, index: number, level: number, hue: number, saturation: number, type: Gesture): void {
  log('MeshUtilhSLByPellard:', btAddr, index, level, hue, saturation, type);
  sendHsl(btAddr, index, BleUtil.qxLevel2Percent(level), level, hue, saturation, type, { sendsEveryStep: true });
}

export function hSLGroupByPellard(groupId: number | string, level: number, hue: number, saturation: number, type: Gesture): void {
  log('MeshUtilhSLGroupByPellard:', groupId, level, hue, saturation, type);
  sendHslGroup(groupId, BleUtil.qxLevel2Percent(level), level, hue, saturation, type, { sendsEveryStep: true });
}
