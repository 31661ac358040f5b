import { block, bytes, counted, type Field, frame, FrameReader, i32, list, restBytes, u8, u16, type Values } from '../../core/frame';
import type { ButtonDeviceTarget } from '../../core/types/vendor';
import { MeshProfileConst as Profile } from '../profile';
import { btAddress, unitBit } from './fields';
import { RHYTHM_DEMONSTRATION } from './lightModes';
import { MUSIC_PLAY_STATUS_SET } from './musicOperations';

/**
 * What a button of a panel does when pressed, held and released, in the panel's storage format.
 * Links between a sensor and its targets use the same format.
 */

/** Bit of the mode byte: the targets switch in sync. */
export const SYNC_CONTROL = 0x80;

/** Address and unit mask that stand for every device. */
export const everyDevice: readonly number[] = Array.from({ length: 8 }, () => 255);

/** Sent after the configuration of a button. */
export const closingFrame = (): number[] => [255, 0];

/** A stored mesh command: its length, then always 14 bytes. */
const command: Field<number[]> = {
  write(out, value) {
    out.push(value.length);
    bytes(14).write(out, value);
  },
  read(input) {
    const length = input.byte();
    if (length > 14) input.isCut = true;
    return bytes(14).read(input).slice(0, length);
  },
};

const buttonCommands = { down: command, holdMs: u16, hold: command, flag: u8, up: command };
export type ButtonCommands = Values<typeof buttonCommands>;

/** Targets, with or without commands of their own; `type` defines the format of `value`. */
export interface TargetBlock {
  type: number;
  value: number[];
}

/** Devices may pad the end with zeros, or with a few bytes that are too short for a block. */
const targetBlocks = (shortest: number): Field<TargetBlock[]> => ({
  write(out, blocks) {
    for (const { type, value } of blocks) out.push(value.length + 1, type, ...value);
  },
  read(input) {
    const blocks: TargetBlock[] = [];
    while (!input.isCut && input.left >= shortest) {
      const length = input.byte();
      if (length) blocks.push({ type: input.byte(), value: bytes(length - 1).read(input) });
    }
    return blocks;
  },
});

/** The shortest block holds one group or scene. */
const plainBlocks = targetBlocks(3);

/** Blocks, preceded by their total number of bytes. */
const sizedBlocks: Field<TargetBlock[]> = {
  write(out, blocks) {
    const area: number[] = [];
    plainBlocks.write(area, blocks);
    counted(u8, u8).write(out, area);
  },
  read(input) {
    const area = new FrameReader(counted(u8, u8).read(input));
    const blocks = plainBlocks.read(area);
    if (area.isCut) input.isCut = true;
    return blocks;
  },
};

const head = { button: u8, mode: u8 };

/** One command for all targets, which follow in a `targetArea`. */
export const oneCommandButton = frame([], { ...head, commands: block(buttonCommands), area: restBytes });
export const targetArea = frame([], { blocks: sizedBlocks });
/** A separate command for each target. */
export const customButton = frame([], { ...head, targets: targetBlocks(4) });
/** One command for every device, closed by 17 zeros; further blocks may follow. */
export const unitButton = frame([], { ...head, address: counted(u8, u8), commands: block(buttonCommands), closing: restBytes });

/** True for scenes and key actions, which have no targets of their own. */
export function isForEveryDevice(configuration: readonly number[]): boolean {
  const named = unitButton.read(configuration)?.address;
  const firstBlock = oneCommandButton.read(configuration)?.area.slice(3, 11);
  return [named, firstBlock].some(address => String(address) === String(everyDevice));
}

// values of the target blocks

const blockValue = <Value>(field: Field<Value>) => {
  const whole = frame([], { field });
  return {
    make: (value: Value): number[] => whole.make({ field: value } as Parameters<typeof whole.make>[0]),
    read: (value: readonly number[]): Value | undefined => whole.read(value)?.field as Value | undefined,
  };
};

const unitEntry = { btAddr: btAddress, unit: unitBit };
const meshCommand = { op: u16, para1: u16, para2: u16, para3: u16 };

export const targetBlocksValue = blockValue(plainBlocks);
export const unitsValue = blockValue(list(block(unitEntry)));
export const unitAndCommandValue = blockValue(block({ ...unitEntry, ...meshCommand }));
export const groupAndCommandValue = blockValue(block({ groupId: u8, ...meshCommand }));
export const sceneStepValue = blockValue(block({ groupId: u8, op: u16, sceneId: u8, unused: bytes(4), delayTenths: u16 }));

type NamedTarget = Pick<ButtonDeviceTarget, 'controlId' | 'index' | 'isGroup'>;

/** The units and groups that share one command. */
export function namedTargets(blocks: TargetBlock[]): NamedTarget[] {
  return blocks.flatMap(({ type, value }): NamedTarget[] => {
    if (type === Profile.CONTROL_MODE_TLV_TYPE_DEVICES) {
      return (unitsValue.read(value) ?? []).map(({ btAddr, unit }) => ({ controlId: btAddr, index: unit, isGroup: false }));
    }
    if (type === Profile.CONTROL_MODE_TLV_TYPE_GROUPS) return value.map(controlId => ({ controlId, index: 0, isGroup: true }));
    return [];
  });
}

// meaning of the stored commands

const sceneOps: number[] = [
  Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_UNACK,
  Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_AUTO_UNACK,
  Profile.QX_PROFILE_CORE_OP_SCENE_TOGGLE_AUTO_UNACK,
];
export const isSceneOp = (op: number): boolean => sceneOps.includes(op);

const byteParaOps: number[] = [
  Profile.QX_PROFILE_CORE_OP_ONOFF_SET_ACKALL,
  Profile.QX_PROFILE_CORE_OP_ONOFF_SET_WITH_AUTO_UNACK,
  Profile.QX_PROFILE_CORE_OP_ONOFF_SET_WITH_AUTO_ACKALL,
];

/** The music controller chooses the track. */
const NO_TRACK = -1;
const loopOps: Record<number, number> = {
  1: Profile.QX_PROFILE_CORE_OP_LOOP_ON,
  2: Profile.QX_PROFILE_CORE_OP_LOOP_TOGGLE,
};

const number = (field: Field<number>, from: number[], offset: number): number => field.read(new FrameReader(from.slice(offset)));

/** The operation on release and its parameter. Loops, light modes and music are mapped to on, off or toggle. */
function releaseMeaning(up: number[]): Pick<ButtonMeaning, 'upOp' | 'funcPara' | 'track'> {
  const op = number(u16, up, 0);
  const [, , first = 0, second = 0, third = 0] = up;
  if (!up.length) return { upOp: 0 };
  if (isSceneOp(op)) return { upOp: op, funcPara: number(u16, up, 2) };
  if (byteParaOps.includes(op)) return { upOp: op, funcPara: first };
  if (op === Profile.QX_PROFILE_CORE_OP_LIGHT_MODE) {
    if (second === RHYTHM_DEMONSTRATION) return { upOp: op, funcPara: 3 };
    return { upOp: loopOps[first] ?? op, funcPara: second };
  }
  if (op === Profile.QX_PROFILE_CORE_OP_VENDOR_LUMENO) {
    if (first === Profile.QX_PROFILE_CORE_OP_LOOP) return { upOp: loopOps[second] ?? op, funcPara: third };
    if (first === MUSIC_PLAY_STATUS_SET) {
      const toggle = Profile.QX_PROFILE_CORE_OP_ONOFF_TOGGLE_WITH_AUTO_ACKALL;
      const track = up.length > 4 ? third : NO_TRACK;
      return { upOp: second === 2 ? toggle : Profile.QX_PROFILE_CORE_OP_ONOFF_SET_ACKALL, funcPara: second, track };
    }
    return { upOp: op };
  }
  return { upOp: op, funcPara: number(i32, up, 2) };
}

interface ButtonMeaning {
  downOp: number;
  holdOp: number;
  upOp: number;
  /** Missing if no command has a parameter. */
  funcPara?: number;
  /** Only for music controllers. */
  track?: number;
}

/** Decodes what a button does when pressed, held and released. */
export function btnConfigControlDataDecode({ down, hold, up }: Pick<ButtonCommands, 'down' | 'hold' | 'up'>): ButtonMeaning {
  const downOp = down.length ? number(u16, down, 0) : 0;
  const holdOp = hold.length ? number(u16, hold, 0) : 0;
  const heldScene = isSceneOp(holdOp) ? { funcPara: number(u16, hold, 2) } : {};
  const meaning = { downOp, holdOp, ...heldScene, ...releaseMeaning(up) };
  return downOp === Profile.QX_PROFILE_CORE_OP_GENERIC_KEY_ACTION ? { ...meaning, funcPara: 0 } : meaning;
}
