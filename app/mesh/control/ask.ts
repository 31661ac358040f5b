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

/** Instead of an answer: the device goes on, and its silence counts anew. */
export const MORE = Symbol('more');

type AnswerName = { [Name in keyof BridgeEvents]: BridgeEvents[Name] extends ReplySource ? Name : never }[keyof BridgeEvents];

/**
 * The first answer that `listen` hands on; what is about something else it hands on as undefined. Ends as undefined when
 * nobody answers, and at once when nobody can be asked.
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
 * What this device answers, whatever others say. For values that have a command or an event of their own; `ask` reads a
 * `Setting`.
 */
export const answerOf = <Name extends AnswerName, Answer>(
  btAddr: string, name: Name, say: () => void, read: (reply: BridgeEvents[Name]) => Answer | typeof MORE | undefined, silenceMs?: number,
): Promise<Answer | undefined> =>
  firstAnswer(hear => QxBleApi.on(name, reply => hear(senderAddress(reply) === btAddr ? read(reply) : undefined)), say, silenceMs);

/** The same for what a device answers on a vendor operation. */
export function vendorAnswerOf<Answer>(
  btAddr: string, operation: number, say: () => void, read: (data: number[]) => Answer | typeof MORE | undefined, silenceMs?: number,
): Promise<Answer | undefined> {
  const isAnswer = (opcode: number) => (opcode & 0xffff) === vendorOpcode(operation);
  return answerOf(btAddr, 'onVendorDataReceived', say, ({ opcode, data }) => (isAnswer(opcode) ? read(data) : undefined), silenceMs);
}

/** Sends the frames, and reads this device's answer. */
function exchange<Answer>(btAddr: string, operation: number, frames: number[][], read: (data: number[]) => Answer | undefined): Promise<Answer | undefined> {
  return vendorAnswerOf(btAddr, operation, () => {
    for (const frame of frames) QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, operation, frame);
  }, read);
}

/** What the virtual experience keeps of a device. Settings with one answer lie together. */
const demoKey = (btAddr: string, name: number[] | string) => `${btAddr} ${name}`;

export function keepInDemo(btAddr: string, name: number[] | string, value: object): void {
  const home = openLocalMesh();
  if (!home) return;
  const key = demoKey(btAddr, name);
  home.mesh.settings = { ...home.mesh.settings, [key]: { ...home.mesh.settings?.[key], ...value } };
  home.save();
}

/** The device's present value; undefined when it stays silent. */
export async function ask<Value extends object>(btAddr: string, telling: Telling<Value>): Promise<Value | undefined> {
  if (isDemo()) return { ...telling.unset, ...openLocalMesh()?.mesh.settings?.[demoKey(btAddr, telling.get())] };
  return exchange(btAddr, telling.operation, [telling.get()], data => {
    const answer = telling.read(data);
    // Some devices add bytes to their verdict on an earlier write.
    return answer?.status === ANSWER_VALUE ? answer.value : undefined;
  });
}

/** Whether the device has accepted the value. */
export async function write<Written extends object>(btAddr: string, setting: Setting<object, Written>, value: Written): Promise<boolean> {
  if (isDemo()) {
    keepInDemo(btAddr, setting.get(), value);
    return true;
  }
  const frames = [setting.set(value), ...(setting.isSilent ? [setting.get()] : [])];
  return await exchange(btAddr, setting.operation, frames, data => setting.verdict(data, value)) ?? false;
}

/**
 * For commands of the bridge that a device takes without a word: `say` tells it and asks it back, and `isSo` knows its
 * new state. The virtual experience keeps `value` under `name`, where `keptInDemo` finds it.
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
