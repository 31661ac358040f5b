import { Crc32Util } from '../../core/Crc32Util';
import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { VendorReply } from '../../core/types/vendor';
import { controlAddress } from '../../mesh/control/addressing';
import { senderAddress } from '../../mesh/control/sender';
import { sendSetting } from '../../mesh/control/sendSetting';
import { type ScreenEntry, ScreenRoomFrame } from '../../mesh/frames/screenRoom';
import { deviceListReading, deviceListWriting, type HomeScene, homeTheme, LIST_CHUNK } from '../../mesh/frames/touchPanels';

const send = (btAddr: string, frame: number[]) => sendSetting(controlAddress(btAddr), frame);

// the home page

export function setSwitchThemeWithQuvarro(btAddr: string, theme: number, scenes: readonly HomeScene[]): void {
  send(btAddr, homeTheme.set({ theme, scenes: [...scenes] }));
}

export function getSwitchThemeWithQuvarro(btAddr: string): void {
  send(btAddr, homeTheme.get());
}

// the list of scenes, devices and rooms

const START = 0;
const CHUNK = 1;

const SILENCE_MS = 10_000;

/** What this phone is writing, until the panel has its list or falls silent. Panels' requests reach every phone of the home. */
let writing: { btAddr: string; list: readonly number[]; silence: ReturnType<typeof setTimeout> } | undefined;

function endWriting(told?: string): void {
  clearTimeout(writing?.silence);
  writing = undefined;
  if (told) toastShort(told);
}

function awaitPanel(btAddr: string, list: readonly number[]): void {
  endWriting();
  writing = { btAddr, list, silence: setTimeout(() => endWriting(MessageCatalog.t('toast29')), SILENCE_MS) };
}

/**
 * Type 0 announces the list (a `ScreenRoomFrame`), type 1 sends the chunk of this number, type 2 the
 * check sum, which also stands in for chunks past the end. After the announcement the panel asks for
 * the rest: see `answerDevicesListWithScreenQuvarro`.
 */
export function setDevicesListWithScreenQuvarro(btAddr: string, type: number, list: readonly number[], sequence: number): void {
  const from = LIST_CHUNK * sequence;
  if (type === START) {
    awaitPanel(btAddr, [...list]);
    send(btAddr, deviceListWriting.start.make({ length: list.length }));
  } else if (type === CHUNK && from < list.length) {
    send(btAddr, deviceListWriting.chunk.make({ sequence, bytes: list.slice(from, from + LIST_CHUNK) }));
  } else {
    send(btAddr, deviceListWriting.end.make({ crc: new Crc32Util().update(list).getValue() }));
  }
}

/** Gives a panel what it asks for next, and tells the person how the writing ended. Other replies pass by. */
export function answerDevicesListWithScreenQuvarro(reply: VendorReply): void {
  if (!writing || senderAddress(reply) !== writing.btAddr) return;
  const { btAddr, list } = writing;
  const started = deviceListWriting.started.read(reply.data);
  const wanted = started?.status === 0 ? { sequence: 0 } : deviceListWriting.wanted.read(reply.data);
  if (wanted) {
    awaitPanel(btAddr, list);
    return setDevicesListWithScreenQuvarro(btAddr, CHUNK, list, wanted.sequence);
  }
  const ended = started ?? deviceListWriting.ended.read(reply.data);
  if (ended) endWriting(ended.status === 0 ? MessageCatalog.t('toast28') : MessageCatalog.t('switch_button_setting_error2') + ended.status);
}

export function getDevicesListWithScreenQuvarro(btAddr: string): void {
  send(btAddr, deviceListReading.get());
}

/** Takes the replies of one panel and answers its list once every chunk has come. */
export function devicesListReader(): (data: readonly number[]) => ScreenEntry[] | undefined {
  let length: number | undefined;
  let chunks: number[][] = [];
  return data => {
    const announced = deviceListReading.length.read(data);
    const chunk = deviceListReading.chunk.read(data);
    if (announced) {
      length = announced.length;
      chunks = [];
    } else if (chunk) {
      chunks[chunk.sequence] = chunk.bytes;
    } else {
      return undefined;
    }
    const list = chunks.flat();
    return list.length === length ? ScreenRoomFrame.read(list)?.entries : undefined;
  };
}
