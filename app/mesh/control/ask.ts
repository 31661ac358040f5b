import { isDemo } from '../../core/conditions';
import type { ReplySource } from '../../core/types/vendor';
import { openLocalMesh } from '../demo/localMesh';
import { ANSWER_ACCEPTED, ANSWER_VALUE } from '../frames/fields';
import { VENDOR_OP_LUMENO, vendorOpcode } from '../frames/operations';
import { QxBleApi } from '../QxBleApi';
import type { BridgeEvents } from '../QxBleApi/types';
import { controlAddress } from './addressing';
import { senderAddress } from './sender';
import { sendSetting } from './vendorChannel';

/** What a device keeps for itself and tells on operation 5, as `statusSetting` declares it. */
export interface Setting<Value, Written = Value> {
  get(): number[];
  set(value: Written): number[];
  read(data: readonly number[]): { status: number; value?: Value } | undefined;
  unset: Value;
}

const SILENCE_MS = 5000;

type AnswerName = { [Name in keyof BridgeEvents]: BridgeEvents[Name] extends ReplySource ? Name : never }[keyof BridgeEvents];

/**
 * Waits for what this device answers, whatever others say. Undefined when it stays silent.
 * For values that have a command or an event of their own; `ask` reads a `Setting`.
 */
export function answerOf<Name extends AnswerName, Answer>(
  btAddr: string, name: Name, say: () => void, read: (reply: BridgeEvents[Name]) => Answer | undefined,
): Promise<Answer | undefined> {
  return new Promise(resolve => {
    const end = (answer?: Answer) => {
      clearTimeout(timer);
      stop();
      resolve(answer);
    };
    const timer = setTimeout(end, SILENCE_MS);
    const stop = QxBleApi.on(name, reply => {
      const answer = senderAddress(reply) === btAddr ? read(reply) : undefined;
      if (answer !== undefined) end(answer);
    });
    say();
  });
}

function exchange<Answer>(btAddr: string, frame: number[], read: (data: number[]) => Answer | undefined): Promise<Answer | undefined> {
  const say = () => sendSetting(controlAddress(btAddr), frame);
  const isSetting = (opcode: number) => (opcode & 0xffff) === vendorOpcode(VENDOR_OP_LUMENO);
  return answerOf(btAddr, 'onVendorDataReceived', say, ({ opcode, data }) => (isSetting(opcode) ? read(data) : undefined));
}

/** The device's present value; undefined when it stays silent. */
export async function ask<Value extends object>(btAddr: string, setting: Setting<Value, never>): Promise<Value | undefined> {
  if (isDemo()) return { ...setting.unset, ...openLocalMesh()?.mesh.settings?.[`${btAddr} ${setting.get()}`] };
  return exchange(btAddr, setting.get(), data => {
    const answer = setting.read(data);
    // Some devices add bytes to their verdict on an earlier write.
    return answer?.status === ANSWER_VALUE ? answer.value : undefined;
  });
}

/** Whether the device has accepted the value. */
export async function write<Written extends object>(btAddr: string, setting: Setting<object, Written>, value: Written): Promise<boolean> {
  if (isDemo()) {
    const home = openLocalMesh();
    if (home) home.mesh.settings = { ...home.mesh.settings, [`${btAddr} ${setting.get()}`]: value };
    home?.save();
    return true;
  }
  const status = await exchange(btAddr, setting.set(value), data => {
    const answer = setting.read(data);
    // An earlier question may be answered only now.
    return answer?.status === ANSWER_VALUE ? undefined : answer?.status;
  });
  return status === ANSWER_ACCEPTED;
}

/** For what a device takes without a word: `say` tells it and asks it back, and `isSo` knows its new state. */
export async function confirm<Name extends AnswerName>(
  btAddr: string, name: Name, say: () => void, isSo: (reply: BridgeEvents[Name]) => boolean,
): Promise<boolean> {
  return isDemo() || await answerOf(btAddr, name, say, reply => isSo(reply) || undefined) === true;
}
