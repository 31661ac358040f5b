import { block, bytes, counted, type Field, frame, list, restBytes, u16, u32, u8, type Values } from '../../core/frame';
import { filled } from './fields';
import * as Op from './panelOperations';
import { type Setting, statusSetting } from './setting';

/** What a panel with a screen shows and controls. */

/** Texts next to a panel's buttons. Only panels with this feature answer the request; the content doesn't matter. */
export const screenText = {
  get: (): number[] => [Op.SW_WITH_SCREEN_TXT_GET],
  set: frame([Op.SW_WITH_SCREEN_TXT_SET], { button: u8, format: bytes(3), text: restBytes }),
  answer: frame([Op.SW_WITH_SCREEN_TXT_RET], {}),
};

// the home page of a touch panel

const homeScene = block({ sceneId: u8, icon: u8 });
export type HomeScene = typeof homeScene extends Field<infer Value> ? Value : never;

/** The count may exceed the number of scenes that follow. */
const homeScenes: Field<HomeScene[]> = {
  write: counted(u8, homeScene).write,
  read: input => list(homeScene, input.left ? Math.min(input.byte(), input.left >> 1) : 0).read(input),
};

export const NO_THEME = 255;
const homePage = { theme: u8, scenes: homeScenes };
export type HomePage = Values<typeof homePage>;

/** Maximum number of scenes for a theme. */
export const mostHomeScenes = (theme: number): number => (theme > 1 ? 3 : 5);

const themeSetting = statusSetting([Op.THEME_GET, Op.THEME_SET, Op.THEME_RET], homePage);
const THEME_FRAME = 21;
export const homeTheme: Omit<typeof themeSetting, 'verdict'> & Setting<HomePage> = {
  ...themeSetting,
  /** Panels accept the frame only in full length. */
  set: ({ theme, scenes }) => filled(themeSetting.set({ theme, scenes: scenes.slice(0, mostHomeScenes(theme)) }), THEME_FRAME),
  /** A panel without a theme has no scenes, whatever the frame contains. */
  read(received) {
    const answer = themeSetting.read(received);
    return answer?.value?.theme === NO_THEME ? { ...answer, value: { ...answer.value, scenes: [] } } : answer;
  },
  // Not every panel acknowledges the write, so the reported value counts too.
  isSilent: true,
  verdict(received, written) {
    const now = homeTheme.read(received)?.value;
    if (!now) return themeSetting.verdict(received);
    return String(homeTheme.set(now)) === String(homeTheme.set(written)) || undefined;
  },
};

// the list of scenes, devices and rooms that a touch panel offers, in chunks

export const LIST_CHUNK = 180;

/** The panel requests each chunk, and after the last one the checksum. */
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

// button names, stored as glyphs in the memory of a panel with a screen

const NAMES = 0xf0000;
/** A slot holds the number of characters, then their glyphs. */
export const nameSlot = (button: number): number => NAMES + 0x400 * button;
/** Memory is erased in sectors of four slots. */
export const nameSector = (button: number): number => NAMES + 0x1000 * Math.floor(button / 4);

export const GLYPH = 72;
/** Data of one write: a byte and two glyphs. */
export const NAME_PART = 1 + 2 * GLYPH;

export const panelNames = {
  clear: frame([Op.SW_SET_BTN_NAME_CLEAR], { address: u32 }),
  write: frame([Op.SW_SET_BTN_NAME_WRITE], { address: u32, data: bytes(NAME_PART) }),
  show: (): number[] => [Op.SW_SET_BTN_NAME_FRESH],
};
