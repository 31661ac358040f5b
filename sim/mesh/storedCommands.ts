import { VENDOR_CURTAIN_STOP, vendorOpcode, vendorOperation } from '../../app/mesh/frames/operations';
import { MeshProfileConst as Profile } from '../../app/mesh/profile';
import type { CallName } from '../../app/mesh/QxBleApi/types';
import { remember } from './abilities/history';
import type { Device } from './Device';
import { LEVEL, type Unit } from './Unit';

/** Commands that one device of the mesh sends to others. */

const CONTROLS_UNIT = 1;
const CONTROLS_GROUPS = 2;
const FULL = 65535;
const EVERYONE = [255, 255, 255, 255];
const ALL_UNITS = -1;

export interface Addressees {
  units: Unit[];
  /** The groups by which some of the units were addressed. */
  groups: number[];
}

interface Order extends Addressees {
  from: Device;
  /** Parameters after the operation. */
  bytes: number[];
  /** The same parameters as 16-bit words. */
  words: number[];
  /** Toggled lamps all end up in the same state. */
  isInStep: boolean;
}

export const tellUnit = ({ device, index }: Unit, name: CallName, ...values: unknown[]): void =>
  device.mesh?.perform([name, device.addressBytes, index, ...values]);

/** Lamps that follow the daylight choose their own light, so the app is told which ones were switched on. */
export function announceOn(event: 'onAutoOn' | 'onAutoOnCheckDynamic', from: Device, { units, groups }: Addressees): void {
  if (groups.length) from.report(event, { countrolType: CONTROLS_GROUPS, target: groups });
  for (const { device, index, state } of units) {
    if (!state.groups.some(id => groups.includes(id))) from.report(event, { countrolType: CONTROLS_UNIT, target: [...device.addressBytes, index] });
  }
}

function turn(order: Order, isOn: boolean, isAuto: boolean): void {
  if (isOn && isAuto) announceOn('onAutoOn', order.from, order);
  for (const unit of order.units) tellUnit(unit, 'onoffSet', isOn);
}

function toggle(order: Order, isAuto: boolean): void {
  const lit = order.units.filter(({ isOn }) => isOn);
  if (order.isInStep || !lit.length) return turn(order, !lit.length, isAuto);
  turn({ ...order, units: order.units.filter(({ isOn }) => !isOn) }, true, isAuto);
  turn({ ...order, units: lit }, false, isAuto);
}

const within = (level: number): number => Math.max(0, Math.min(FULL, level));
const signed = ([low = 0, high = 0]: number[]): number => low | (high << 16);

/** While a key is held, dims step by step and reverses at either end. */
function dim(unit: Unit, step: number): void {
  const { level } = unit.state;
  const goesDown = level === FULL || (level > step && unit.kept('goesDown', false));
  unit.keep('goesDown', goesDown);
  tellUnit(unit, 'levelSet', within(level + (goesDown ? -step : step)));
}

const eachUnit = (step: (unit: Unit, words: number[]) => void) => ({ units, words }: Order): void => units.forEach(unit => step(unit, words));

/** If the value is already shown, switches to its opposite. */
const other = (now: number, wanted: number): number => (now === wanted ? FULL - wanted : wanted);

const stepLevel = eachUnit((unit, words) => tellUnit(unit, 'levelSet', within(unit.state.level + signed(words))));
const recall = ({ from, bytes }: Order): void => from.mesh?.perform(['sceneRecall', EVERYONE, ALL_UNITS, bytes[0]]);

/** Each operation also has a form without an acknowledgement and one that all acknowledge; here they do the same. */
const variants = (operation: number): number[] => [operation, operation + 1, operation + 2];

const operations = new Map<number, (order: Order) => void>();
const when = (ops: number[], carryOut: (order: Order) => void): void => ops.forEach(op => operations.set(op, carryOut));

when(variants(Profile.QX_PROFILE_CORE_OP_ONOFF_SET), order => turn(order, order.bytes[0] === 1, false));
when(variants(Profile.QX_PROFILE_CORE_OP_ONOFF_SET_WITH_AUTO), order => turn(order, order.bytes[0] === 1, true));
when(variants(Profile.QX_PROFILE_CORE_OP_ONOFF_TOGGLE), order => toggle(order, false));
when(variants(Profile.QX_PROFILE_CORE_OP_ONOFF_TOGGLE_WITH_AUTO), order => toggle(order, true));
when(variants(Profile.QX_PROFILE_CORE_OP_LEVEL_SET), eachUnit((unit, [level]) => tellUnit(unit, 'levelSet', level)));
when(variants(Profile.QX_PROFILE_CORE_OP_LEVEL_DELTA_SET), stepLevel);
when([Profile.QX_PROFILE_CORE_OP_LEVEL_DELTA_SET_UNACK1, Profile.QX_PROFILE_CORE_OP_LEVEL_DELTA_SET_ACKALL1], stepLevel);
when(variants(Profile.QX_PROFILE_CORE_OP_LEVEL_TOGGLE), ({ units, words: [level], isInStep }) => {
  const isLit = units.some(({ isOn }) => isOn);
  for (const unit of units) tellUnit(unit, 'levelSet', (isInStep ? isLit : unit.isOn) ? 0 : level);
});
when(variants(Profile.QX_PROFILE_CORE_OP_CTL_SET), eachUnit((unit, words) => tellUnit(unit, 'ctlSet', ...words)));
when(variants(Profile.QX_PROFILE_CORE_OP_CTL_TEMPERATURE_DELTA_SET), eachUnit((unit, words) =>
  tellUnit(unit, 'ctlTemperatureSetGroup', within(unit.state.temperature + signed(words)))));
when(variants(Profile.QX_PROFILE_CORE_OP_CTL_TEMPERATURE_TOGGLE_SET), eachUnit((unit, [wanted]) =>
  tellUnit(unit, 'ctlTemperatureSetGroup', other(unit.state.temperature, wanted))));
when(variants(Profile.QX_PROFILE_CORE_OP_HSL_SET), eachUnit((unit, words) => tellUnit(unit, 'hslSet', ...words)));
when(variants(Profile.QX_PROFILE_CORE_OP_HSL_HUE_TOGGLE_SET), eachUnit((unit, [wanted]) =>
  tellUnit(unit, 'hslSet', unit.state.level || FULL, other(unit.state.hue, wanted), unit.state.saturation || FULL)));
when(variants(Profile.QX_PROFILE_CORE_OP_DYNAMIC_SET), ({ units, bytes }) => units.forEach(unit => tellUnit(unit, 'dynamicSet', !bytes[0], bytes[0])));
when([Profile.QX_PROFILE_CORE_OP_LIGHT_MODE], ({ units, bytes: [type, modeId] }) => {
  for (const { device } of units) device.mesh?.perform(['lightModeControl', device.addressBytes, type, modeId]);
});
when([Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_UNACK, Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_AUTO_UNACK], recall);
when([Profile.QX_PROFILE_CORE_OP_SCENE_TOGGLE_AUTO_UNACK], ({ from, bytes }) => from.mesh?.perform(['sceneToggle', EVERYONE, ALL_UNITS, bytes[0]]));
when([Profile.QX_PROFILE_CORE_OP_GENERIC_KEY_ACTION], ({ from, bytes: [key, action] }) => from.mesh?.keyActed(from, key, action));
/** With a step as its parameter, moves the curtain by that much instead. */
when([Profile.VENDOR_CURTAIN_STOP], order => {
  if (order.words.length) stepLevel(order);
  else for (const unit of order.units) tellUnit(unit, 'vendorSend', VENDOR_CURTAIN_STOP, []);
});
/** Constant light: the lamps add what the daylight lacks. */
when([Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_STATUS], ({ from, units }) => {
  const { targetLux = 0 } = (from.state.settings.constantIllumination ?? {}) as { targetLux?: number };
  const lux = from.mesh?.clock.lux ?? 0;
  if (targetLux) for (const unit of units) tellUnit(unit, 'levelSet', Math.round((Math.max(0, targetLux - lux) / targetLux) * FULL));
});

/** Runs a stored mesh command: its operation, then its parameters. */
export function carryOut(from: Device, command: readonly number[], to: Addressees, isInStep = false, isHeld = false): void {
  if (command.length < 2) return;
  const operation = command[0] | (command[1] << 8);
  const bytes = command.slice(2);
  const words = Array.from({ length: bytes.length >> 1 }, (_, i) => bytes[2 * i] | (bytes[2 * i + 1] << 8));
  const isToggle = variants(Profile.QX_PROFILE_CORE_OP_LEVEL_TOGGLE).includes(operation);
  // While a key is held, the short form of the toggle is a dimming step.
  if (isToggle && isHeld && words.length === 2) return to.units.filter(({ state }) => state.ability >= LEVEL).forEach(unit => dim(unit, words[0]));
  const known = operations.get(operation);
  if (known) {
    known({ from, ...to, bytes, words, isInStep });
    for (const unit of to.units) if (!unit.device.isOffline) remember(unit, from);
  } else if (operation >= vendorOpcode(0)) for (const unit of to.units) tellUnit(unit, 'vendorSend', vendorOperation((operation << 16) >> 16), bytes);
}
