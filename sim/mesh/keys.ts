import { block, frame, list, u16 } from '../../app/core/frame';
import {
  customButton, groupAndCommandValue, namedTargets, oneCommandButton, sceneStepValue, SYNC_CONTROL, targetArea, type TargetBlock, unitAndCommandValue, unitButton, unitsValue,
} from '../../app/mesh/frames/buttonConfiguration';
import { btAddress } from '../../app/mesh/frames/fields';
import { MeshProfileConst as Profile } from '../../app/mesh/profile';
import type { Hours } from '../Clock';
import type { Device } from './Device';
import { chosenUnits, unitsOfMask } from './Mesh';
import { type Addressees, carryOut } from './storedCommands';

/** Events of a key. A short press takes effect on release. */
export type KeyMoment = 'press' | 'hold' | 'release';

const parts = { press: 'down', hold: 'hold', release: 'up' } as const;
const SCENE_STEP_BYTES = 10;
/** An address and its units. */
export const ADDRESS_BYTES = 8;
const nobody: Addressees = { units: [], groups: [] };

type Named = ReturnType<typeof namedTargets>;

const maskedUnits = frame([], { units: list(block({ btAddr: btAddress, mask: u16 })) });

/** The app only reads the first unit of a mask, but a command is for all of them. */
const unitsIn = (value: readonly number[]): Named =>
  (maskedUnits.read(value)?.units ?? []).map(({ btAddr: controlId, mask }) => ({ controlId, index: unitsOfMask(mask), isGroup: false }));

export const targetsIn = (blocks: readonly TargetBlock[]): Named =>
  blocks.flatMap(block => (block.type === Profile.CONTROL_MODE_TLV_TYPE_DEVICES ? unitsIn(block.value) : namedTargets([block])));

/** Only lamps and motors: panels and sensors in the same room have nothing to switch. */
export function addressees({ mesh }: Device, targets: Named): Addressees {
  const units = targets.flatMap(({ controlId, index, isGroup }) => {
    if (isGroup) return mesh?.unitsIn(Number(controlId)) ?? [];
    const named = mesh?.devices.get(String(controlId));
    return named ? chosenUnits(named, index) : [];
  });
  return {
    units: [...new Set(units)].filter(({ device }) => device.behaviour.units?.onoffSet),
    groups: targets.filter(({ isGroup }) => isGroup).map(({ controlId }) => Number(controlId)),
  };
}

const bytesOf = (...words: number[]): number[] => words.flatMap(word => [word & 255, word >> 8]);

/** Runs the command that one target has for itself. */
function carryOutBlock(device: Device, { type, value }: TargetBlock): void {
  if (type === Profile.CONTROL_MODE_TLV_TYPE_DEVICE_AND_DATA) {
    const reported = unitAndCommandValue.read(value);
    if (!reported) return;
    const to = addressees(device, unitsIn(value.slice(0, ADDRESS_BYTES)));
    carryOut(device, bytesOf(reported.op, reported.para1, reported.para2, reported.para3), to);
  } else if (type === Profile.CONTROL_MODE_TLV_TYPE_GROUP_AND_DATA && value.length === SCENE_STEP_BYTES) {
    const scene = sceneStepValue.read(value);
    if (scene) device.mesh?.clock.after(scene.delayTenths / 10, () => carryOut(device, [...bytesOf(scene.op), scene.sceneId], nobody));
  } else if (type === Profile.CONTROL_MODE_TLV_TYPE_GROUP_AND_DATA) {
    const reported = groupAndCommandValue.read(value);
    if (reported) carryOut(device, bytesOf(reported.op, reported.para1, reported.para2, reported.para3), addressees(device, [{ controlId: reported.groupId, index: 0, isGroup: true }]));
  }
}

const NOTHING = { down: [], holdMs: 0, hold: [], flag: 0, up: [] };

/** A tenth of the brightness, as a 32-bit number. */
const DIMMING_STEP = [6550, 0];

/** Configuration of a key that toggles one lamp, and dims it while held. */
export const toggleKey = (button: number, { btAddr, unit }: { btAddr: string; unit: number }): number[] => oneCommandButton.make({
  button,
  mode: Profile.CONTROL_MODE_TLV_ONE_CMD_MULTI_DEVICES | SYNC_CONTROL,
  commands: {
    ...NOTHING,
    hold: bytesOf(Profile.QX_PROFILE_CORE_OP_LEVEL_TOGGLE_ACKALL, ...DIMMING_STEP),
    up: bytesOf(Profile.QX_PROFILE_CORE_OP_ONOFF_TOGGLE_WITH_AUTO_ACKALL),
  },
  area: targetArea.make({ blocks: [{ type: Profile.CONTROL_MODE_TLV_TYPE_DEVICES, value: unitsValue.make([{ btAddr, unit }]) }] }),
});

export const sceneKey = (button: number, sceneId: number): number[] => oneCommandButton.make({
  button,
  mode: Profile.CONTROL_MODE_TLV_ONE_CMD_MULTI_DEVICES | SYNC_CONTROL,
  commands: { ...NOTHING, up: [...bytesOf(Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_AUTO_UNACK), sceneId] },
  area: targetArea.make({ blocks: [] }),
});

/** True in the hours of the child lock. */
function isLocked({ state: { settings }, mesh }: Device): boolean {
  const hours = settings.lockHours as Hours | undefined;
  return !!hours && !!mesh?.clock.isWithin(hours);
}

/** Runs what the device has stored for this event of the key. Returns whether there was anything to do. */
export function playKey(device: Device, key: number, moment: KeyMoment): boolean {
  const stored = device.state.buttons[key];
  if (!stored || isLocked(device)) return false;
  const isInStep = (stored[1] & SYNC_CONTROL) > 0;
  switch (stored[1] & ~SYNC_CONTROL) {
    case Profile.CONTROL_MODE_TLV_MULTI_CMDS_MULTI_DEVICES: {
      const blocks = moment === 'release' ? customButton.read(stored)?.targets ?? [] : [];
      for (const block of blocks) carryOutBlock(device, block);
      return blocks.length > 0;
    }
    case Profile.CONTROL_MODE_TLV_ONE_CMD_MULTI_DEVICES: {
      const read = oneCommandButton.read(stored);
      const command = read?.commands[parts[moment]] ?? [];
      const blocks = read && targetArea.read(read.area)?.blocks;
      carryOut(device, command, addressees(device, targetsIn(blocks ?? [])), isInStep, moment === 'hold');
      return command.length > 0;
    }
    case Profile.CONTROL_MODE_UNIT: {
      const command = unitButton.read(stored)?.commands[parts[moment]] ?? [];
      carryOut(device, command, nobody);
      return command.length > 0;
    }
    default: return false;
  }
}
