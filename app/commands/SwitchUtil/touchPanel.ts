import { Crc32Util } from '../../core/Crc32Util';
import { MORE } from '../../mesh/control/ask';
import { sendSetting } from '../../mesh/control/sendSetting';
import { type ScreenEntry, ScreenRoomFrame } from '../../mesh/frames/screenRoom';
import { deviceListReading, deviceListWriting, type HomeScene, homeTheme, LIST_CHUNK } from '../../mesh/frames/touchPanels';

// the home page

export function setSwitchThemeWithQuvarro(btAddr: string, theme: number, scenes: readonly HomeScene[]): void {
  sendSetting(btAddr, homeTheme.set({ theme, scenes: [...scenes] }));
}

export function getSwitchThemeWithQuvarro(btAddr: string): void {
  sendSetting(btAddr, homeTheme.get());
}

// the list of scenes, devices and rooms

const START = 0;
const CHUNK = 1;

/**
 * `type` 0 announces the list (a `ScreenRoomFrame`), 1 sends the chunk `sequence`, and 2 the checksum, which is also sent
 * for chunks past the end. After the announcement the panel requests the rest: see `ScreenTransfer`.
 */
export function setDevicesListWithScreenQuvarro(btAddr: string, type: number, list: readonly number[], sequence: number): void {
  const from = LIST_CHUNK * sequence;
  if (type === START) {
    sendSetting(btAddr, deviceListWriting.start.make({ length: list.length }));
  } else if (type === CHUNK && from < list.length) {
    sendSetting(btAddr, deviceListWriting.chunk.make({ sequence, bytes: list.slice(from, from + LIST_CHUNK) }));
  } else {
    sendSetting(btAddr, deviceListWriting.end.make({ crc: new Crc32Util().update(list).getValue() }));
  }
}

export function getDevicesListWithScreenQuvarro(btAddr: string): void {
  sendSetting(btAddr, deviceListReading.get());
}

/** Returns a function that collects the replies of one panel, and returns its list once every chunk has arrived. */
export function devicesListReader(): (data: readonly number[]) => ScreenEntry[] | typeof MORE | undefined {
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
    return list.length === length ? ScreenRoomFrame.read(list).entries : MORE;
  };
}
