import { Crc32Util } from '../../../app/core/Crc32Util';
import { VENDOR_OP_LUMENO, vendorOpcode } from '../../../app/mesh/frames/operations';
import { SW_SET_BTN_NAME_OP_CODE } from '../../../app/mesh/frames/panelOperations';
import { ANSWER_ACCEPTED } from '../../../app/mesh/frames/setting';
import {
  deviceListReading, deviceListWriting, GLYPH, homeTheme, LIST_CHUNK, NAME_PART, nameSlot, NO_THEME, panelNames, screenText,
} from '../../../app/mesh/frames/touchPanels';
import type { Behaviour, VendorCommand } from '../commands';
import type { Device } from '../Device';
import { keeps } from './settings';

const NOT_ALL_ARRIVED = 3;
const SECTOR = 0x1000;

const kept = <Value>({ state }: Device, name: string, initial: Value): Value => (state.settings[name] ??= initial) as Value;

// the list of scenes, devices and rooms

/** The content of the list, as a `ScreenRoomFrame`. */
export const offeredList = (device: Device): number[] => kept(device, 'offered', [] as number[]);

/** The panel requests one chunk after the other, until it gets the checksum instead. */
const takeList: VendorCommand = (device, data) => {
  const { settings } = device.state;
  const started = deviceListWriting.start.read(data);
  const chunk = deviceListWriting.chunk.read(data);
  const ended = deviceListWriting.end.read(data);
  if (started) {
    settings.announced = started.length;
    settings.arriving = [];
    return deviceListWriting.started.make({ status: ANSWER_ACCEPTED });
  }
  const arriving = kept(device, 'arriving', [] as number[]);
  if (chunk) {
    arriving.splice(LIST_CHUNK * chunk.sequence, LIST_CHUNK, ...chunk.bytes);
    return deviceListWriting.wanted.make({ sequence: chunk.sequence + 1 });
  }
  if (!ended) return undefined;
  const isWhole = arriving.length === settings.announced && new Crc32Util().update(arriving).getValue() >>> 0 === ended.crc;
  if (isWhole) settings.offered = arriving;
  return deviceListWriting.ended.make({ status: isWhole ? ANSWER_ACCEPTED : NOT_ALL_ARRIVED });
};

const tellList: VendorCommand = (device, data) => {
  if (data[0] !== deviceListReading.get()[0]) return undefined;
  const list = offeredList(device);
  device.answerVendor(vendorOpcode(VENDOR_OP_LUMENO), deviceListReading.length.make({ length: list.length }));
  for (let sequence = 0; sequence * LIST_CHUNK < list.length; sequence++) {
    const bytes = list.slice(sequence * LIST_CHUNK, (sequence + 1) * LIST_CHUNK);
    device.answerVendor(vendorOpcode(VENDOR_OP_LUMENO), deviceListReading.chunk.make({ sequence, bytes }));
  }
  return [];
};

// names

/** Written data by address. Memory must be erased before it can be written again. */
const memory = (device: Device) => kept(device, 'nameMemory', {} as Record<number, number[]>);

const writeName: VendorCommand = (device, data) => {
  const cleared = panelNames.clear.read(data);
  const written = panelNames.write.read(data);
  const held = memory(device);
  if (cleared) {
    const isCleared = (address: number) => address >= cleared.address && address < cleared.address + SECTOR;
    for (const address of Object.keys(held).map(Number).filter(isCleared)) delete held[address];
  }
  if (written) held[written.address] ??= written.data;
  if (data[0] === panelNames.show()[0]) {
    device.state.settings.shownNames = Array.from({ length: device.state.buttonCount }, (_, button) => storedName(device, button));
  }
  return [];
};

function storedName(device: Device, button: number): number[][] {
  const held = memory(device);
  const [count = 0, ...glyphs] = [...(held[nameSlot(button)] ?? []), ...(held[nameSlot(button) + NAME_PART] ?? [])];
  return Array.from({ length: count }, (_, i) => glyphs.slice(i * GLYPH, (i + 1) * GLYPH));
}

/** The glyphs shown next to a button. */
export const shownName = (device: Device, button: number): number[][] => kept(device, 'shownNames', [] as number[][][])[button] ?? [];

/** Texts in UTF-8, by button. */
const shownTexts = (device: Device): Record<number, number[]> => kept(device, 'texts', {} as Record<number, number[]>);

/** Names and texts next to the buttons, the home page, and what can be controlled from it. */
export const panelScreen: Behaviour = {
  vendor: {
    [VENDOR_OP_LUMENO]: [
      takeList,
      tellList,
      keeps('homeTheme', homeTheme, { theme: NO_THEME, scenes: [] }),
      (device, data) => {
        const written = screenText.set.read(data);
        if (written) shownTexts(device)[written.button] = written.text;
        else if (data[0] !== screenText.get()[0]) return undefined;
        return screenText.answer.make({});
      },
    ],
    [SW_SET_BTN_NAME_OP_CODE]: [writeName],
  },
};
