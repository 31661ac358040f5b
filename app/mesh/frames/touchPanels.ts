import { block, bytes, counted, type Field, frame, list, restBytes, u16, u32, u8, type Values } from '../../core/frame';
import { filled } from './fields';
import * as Op from './panelOperations';
import { type Setting, statusSetting } from './setting';

/** What a panel with a screen shows, and what can be operated from it. */

/** Texts that a panel shows beside its buttons. Only panels that have them answer the question, whatever they say. */
export const screenText = {
  get: (): number[] => [Op.SW_WITH_SCREEN_TXT_GET],
  set: frame([Op.SW_WITH_SCREEN_TXT_SET], { button: u8, format: bytes(3), text: restBytes }),
  answer: frame([Op.SW_WITH_SCREEN_TXT_RET], {}),
};

// the home page of a touch panel

const homeScene = block({ sceneId: u8, icon: u8 });
export type HomeScene = typeof homeScene extends Field<infer Value> ? Value : never;

/** The count may be greater than the scenes that follow. */
const homeScenes: Field<HomeScene[]> = {
  write: counted(u8, homeScene).write,
  read: input => list(homeScene, input.left ? Math.min(input.byte(), input.left >> 1) : 0).read(input),
};

export const NO_THEME = 255;
const homePage = { theme: u8, scenes: homeScenes };
export type HomePage = Values<typeof homePage>;

/** A theme has room for so many scenes. */
export const mostHomeScenes = (theme: number): number => (theme > 1 ? 3 : 5);

const themeSetting = statusSetting([Op.THEME_GET, Op.THEME_SET, Op.THEME_RET], homePage);
const THEME_FRAME = 21;
export const homeTheme: Omit<typeof themeSetting, 'verdict'> & Setting<HomePage> = {
  ...themeSetting,
  /** Panels take the frame only in its full length. */
  set: ({ theme, scenes }) => filled(themeSetting.set({ theme, scenes: scenes.slice(0, mostHomeScenes(theme)) }), THEME_FRAME),
  /** Whatever follows, a panel without a theme has no scenes. */
  read(received) {
    const answer = themeSetting.read(received);
    return answer?.value?.theme === NO_THEME ? { ...answer, value: { ...answer.value, scenes: [] } } : answer;
  },
  // Not every panel says whether it has taken the page: its value tells too.
  isSilent: true,
  verdict(received, written) {
    const now = homeTheme.read(received)?.value;
    if (!now) return themeSetting.verdict(received);
    const kept = written.theme === NO_THEME ? { ...written, scenes: [] } : written;
    return String(homeTheme.set(now)) === String(homeTheme.set(kept)) || undefined;
  },
};

// the list of scenes, devices and rooms that a touch panel offers, in chunks

export const LIST_CHUNK = 180;

/** The panel asks for each chunk, and past the last one for the check sum. */
export const deviceListWriting = {
  start: frame([Op.DEVICES_LIST_SET, 0], { length: u32 }),
  chunk: frame([Op.DEVICES_LIST_SET, 1], { sequence: u16, bytes: restBytes }),
  end: frame([Op.DEVICES_LIST_SET, 2], { crc: u32 }),
  started: frame([Op.DEVICES_LIST_SET_RET, 0], { status: u8 }),
  wanted: frame([Op.DEVICES_LIST_SET_RET, 1], { sequence: u16 }),
  ended: frame([Op.DEVICES_LIST_SET_RET, 2], { status: u8 }),
};

/** The panel sends all chunks of its list at once. */
export const deviceListReading = {
  get: (): number[] => [Op.DEVICES_LIST_GET],
  length: frame([Op.DEVICES_LIST_GET_RET, 0], { length: u32 }),
  chunk: frame([Op.DEVICES_LIST_GET_RET, 1], { sequence: u16, bytes: restBytes }),
};

// button names, as glyphs in the memory of a panel with a screen

const NAMES = 0xf0000;
/** A slot holds the number of characters, then their glyphs. */
export const nameSlot = (button: number): number => NAMES + 0x400 * button;
/** Memory is cleared by four slots. */
export const nameSector = (button: number): number => NAMES + 0x1000 * Math.floor(button / 4);

export const GLYPH = 72;
/** What one frame writes: a byte and two glyphs. */
export const NAME_PART = 1 + 2 * GLYPH;

export const panelNames = {
  clear: frame([Op.SW_SET_BTN_NAME_CLEAR], { address: u32 }),
  write: frame([Op.SW_SET_BTN_NAME_WRITE], { address: u32, data: bytes(NAME_PART) }),
  show: (): number[] => [Op.SW_SET_BTN_NAME_FRESH],
};
