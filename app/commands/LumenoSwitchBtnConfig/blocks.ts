import { type Field, u16, u8 } from '../../core/frame';
import type { ButtonDeviceTarget } from '../../core/types/vendor';
import { OneCmdMultiDevicesUtil } from '../../mesh/control/OneCmdMultiDevicesUtil';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import {
  type ButtonCommands, everyDevice, oneCommandButton, SYNC_CONTROL, targetArea, type TargetBlock, targetBlocksValue, unitButton, unitsValue,
} from '../../mesh/frames/buttonConfiguration';
import { MeshProfileConst as Profile } from '../../mesh/profile';
import { getSceneDevicesInScene } from './clashingScenes';

/** What panels' buttons and sensors' links are made of. */

export const modeByte = (mode: number): number => (DeviceFunctionTable.IS_SYNC_CONTROL ? mode | SYNC_CONTROL : mode);

/** Leaves out a block without entries. */
const blockOf = (type: number, value: readonly number[]): TargetBlock[] => (value.length ? [{ type, value: [...value] }] : []);

export const groupStates = (states: number[]): TargetBlock[] => blockOf(Profile.CONTROL_MODE_TLV_TYPE_GROUPS_ONOFF_STATUS, states);

/** The recipients of a command: first the units, then the groups. */
export function targetBlocks(targets: readonly ButtonDeviceTarget[], unitOf: (target: ButtonDeviceTarget) => number = wholeUnit): TargetBlock[] {
  const units = targets.filter(target => !target.isGroup).map(target => ({ btAddr: String(target.controlId), unit: unitOf(target) }));
  const groups = targets.filter(target => target.isGroup).map(target => Number(target.controlId));
  return [...blockOf(Profile.CONTROL_MODE_TLV_TYPE_DEVICES, unitsValue.make(units)), ...blockOf(Profile.CONTROL_MODE_TLV_TYPE_GROUPS, groups)];
}

/** The scenes that end when this one is recalled. Devices know no scene above 255. */
export const clashingScenes = (sceneId: number): TargetBlock[] =>
  blockOf(Profile.CONTROL_MODE_TLV_TYPE_SCENES, getSceneDevicesInScene(sceneId).filter(id => id <= 255));

/** A scene goes to every device, with the states that its groups have afterwards. */
export const sceneTargetBlocks = (sceneId: number): TargetBlock[] => [
  ...blockOf(Profile.CONTROL_MODE_TLV_TYPE_DEVICES, everyDevice),
  ...groupStates(OneCmdMultiDevicesUtil.getGroupsByScene(sceneId)),
];

export const nothing: ButtonCommands = { down: [], holdMs: 0, hold: [], flag: 0, up: [] };

/** One command for all targets in the blocks. */
export const oneCommand = (button: number, commands: ButtonCommands, blocks: TargetBlock[]): number[] => oneCommandButton.make({
  button, mode: modeByte(Profile.CONTROL_MODE_TLV_ONE_CMD_MULTI_DEVICES), commands, area: targetArea.make({ blocks }),
});

const CLOSING_PART = Array.from({ length: 17 }, () => 0);

/** One command without targets. */
export const unitCommand = (button: number, commands: ButtonCommands, blocks: TargetBlock[]): number[] => unitButton.make({
  button, mode: modeByte(Profile.CONTROL_MODE_UNIT), address: [...everyDevice], commands, closing: [...CLOSING_PART, ...targetBlocksValue.make(blocks)],
});

// stored commands

/** An operation, then its parameters in the width that the operation has. */
export function command(op: number, ...parameters: [Field<number>, number][]): number[] {
  const out: number[] = [];
  u16.write(out, op);
  for (const [field, value] of parameters) field.write(out, value);
  return out;
}

export const sceneCommand = (op: number, sceneId: number): number[] => command(op, [u8, sceneId]);

export const PRESSED = 0;
export const RELEASED = 1;
export const HELD = 2;

/** Reports to the home gateway what happened to the button. */
export const keyAction = (button: number, action: number): number[] =>
  command(Profile.QX_PROFILE_CORE_OP_GENERIC_KEY_ACTION, [u8, button], [u8, action]);
