import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import type { ReplySource } from '../../core/types/vendor';
import { openLocalMesh } from '../demo/localMesh';
import { vendorOpcode } from '../frames/operations';
import { ANSWER_VALUE, type Setting, type Telling } from '../frames/setting';
import { isSent, QxBleApi } from '../QxBleApi';
import type { BridgeEvents } from '../QxBleApi/types';
import { controlAddress } from './addressing';
import { senderAddress } from './sender';

const SILENCE_MS = 5000;

/** Passed instead of an answer when more will follow: restarts the timeout. */
export const MORE = Symbol('more');

type AnswerName = { [Name in keyof BridgeEvents]: BridgeEvents[Name] extends ReplySource ? Name : never }[keyof BridgeEvents];

/**
 * Resolves with the first answer that `listen` passes on; undefined means an unrelated message. Resolves with undefined
 * on timeout, and at once if nothing could be sent.
 */
export function firstAnswer<Answer>(
  listen: (hear: (answer: Answer | typeof MORE | undefined) => void) => () => void, say: () => void, silenceMs = SILENCE_MS,
): Promise<Answer | undefined> {
  return new Promise(resolve => {
    const end = (answer?: Answer) => {
      clearTimeout(timer);
      stop();
      resolve(answer);
    };
    let timer = setTimeout(end, silenceMs);
    const stop = listen(answer => {
      if (answer === MORE) {
        clearTimeout(timer);
        timer = setTimeout(end, silenceMs);
      } else if (answer !== undefined) {
        end(answer);
      }
    });
    if (!isSent(say)) end();
  });
}

/**
 * Waits for an answer from this device only. For values with a command or event of their own; `ask` reads a
 * `Setting`.
 */
export const answerOf = <Name extends AnswerName, Answer>(
  btAddr: string, name: Name, say: () => void, read: (reply: BridgeEvents[Name]) => Answer | typeof MORE | undefined, silenceMs?: number,
): Promise<Answer | undefined> =>
  firstAnswer(hear => QxBleApi.on(name, reply => hear(senderAddress(reply) === btAddr ? read(reply) : undefined)), say, silenceMs);

/** Like `answerOf`, for the answer to a vendor operation. */
export function vendorAnswerOf<Answer>(
  btAddr: string, operation: number, say: () => void, read: (data: number[]) => Answer | typeof MORE | undefined, silenceMs?: number,
): Promise<Answer | undefined> {
  const isAnswer = (opcode: number) => (opcode & 0xffff) === vendorOpcode(operation);
  return answerOf(btAddr, 'onVendorDataReceived', say, ({ opcode, data }) => (isAnswer(opcode) ? read(data) : undefined), silenceMs);
}

/** Sends the frames and waits for this device's answer. */
function exchange<Answer>(btAddr: string, operation: number, frames: number[][], read: (data: number[]) => Answer | undefined): Promise<Answer | undefined> {
  return vendorAnswerOf(btAddr, operation, () => {
    for (const frame of frames) QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, operation, frame);
  }, read);
}

/** Storage key for a device's settings in the virtual experience. Settings that share one answer share one entry. */
const demoKey = (btAddr: string, name: number[] | string) => `${btAddr} ${name}`;

export function keepInDemo(btAddr: string, name: number[] | string, value: object): void {
  const home = openLocalMesh();
  if (!home) return;
  const key = demoKey(btAddr, name);
  home.mesh.settings = { ...home.mesh.settings, [key]: { ...home.mesh.settings?.[key], ...value } };
  home.save();
}

/** Reads the device's current value; undefined if it doesn't answer. */
export async function ask<Value extends object>(btAddr: string, telling: Telling<Value>): Promise<Value | undefined> {
  if (isDemo()) return { ...telling.unset, ...openLocalMesh()?.mesh.settings?.[demoKey(btAddr, telling.get())] };
  return exchange(btAddr, telling.operation, [telling.get()], data => {
    const answer = telling.read(data);
    // The result of an earlier write is no value, even if the device appends bytes to it.
    return answer?.status === ANSWER_VALUE ? answer.value : undefined;
  });
}

/** Writes the value; true if the device accepted it. */
export async function write<Written extends object>(btAddr: string, setting: Setting<object, Written>, value: Written): Promise<boolean> {
  if (isDemo()) {
    keepInDemo(btAddr, setting.get(), value);
    return true;
  }
  const frames = [setting.set(value), ...(setting.isSilent ? [setting.get()] : [])];
  return await exchange(btAddr, setting.operation, frames, data => setting.verdict(data, value)) ?? false;
}

/**
 * For bridge commands that devices don't acknowledge: `say` sends the command and reads the state back, and `isSo` checks
 * it. The virtual experience stores `value` under `name`, for `keptInDemo`.
 */
export async function confirm<Name extends AnswerName>(
  btAddr: string, event: Name, say: () => void, isSo: (reply: BridgeEvents[Name]) => boolean, name: string, value: object,
): Promise<boolean> {
  if (!isDemo()) return await answerOf(btAddr, event, say, reply => isSo(reply) || undefined) === true;
  keepInDemo(btAddr, name, value);
  return true;
}

export const keptInDemo = <Value extends object>(btAddr: string, name: string): Value | undefined =>
  (isDemo() ? openLocalMesh()?.mesh.settings?.[demoKey(btAddr, name)] as Value | undefined : undefined);
