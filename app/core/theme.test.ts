import { AppGlobals } from './AppGlobals';
import { DEFAULT_THEME_COLOR } from './AppGlobals/theme';
import { ConfigStore, readJson } from './ConfigStore';
import { storeKeys } from './store.fixture';
import { acceptTheme, openTheme, type ThemeReply } from './theme';

const shown = () => [AppGlobals.IS_LIGHT_TAB_SHOW, AppGlobals.IS_CURTAIN_TAB_SHOW, AppGlobals.IS_SENSOR_TAB_SHOW];

beforeEach(() => {
  ConfigStore.putValue('theme', '0');
  ConfigStore.putValue('themeUid', '0');
  Object.assign(AppGlobals, { THEME_UID: '1', THEME_COLOR: DEFAULT_THEME_COLOR, IS_THEME_IMAGE_LOCAL: true });
});

test('the first start stores the built-in theme, the next ones ask for its current version', () => {
  expect(openTheme()).toBeUndefined();
  expect(readJson('theme')).toEqual({ data: [{ uid: '1', version: 0, colors: DEFAULT_THEME_COLOR, functions: { notSupportS: [] } }] });
  expect(ConfigStore.getValue('themeUid')).toBe('1');
  expect([shown(), AppGlobals.IS_THEME_IMAGE_LOCAL]).toEqual([[true, true, true], true]);
  expect(openTheme()).toMatch(/\/v3\/theme\/1$/);
  expect(AppGlobals.IMAGE_BASE_URI).toMatch(/^file:\/\/\/.*\/1\/$/);
});

const colors = { ...DEFAULT_THEME_COLOR, popupBackground: '#123456' };

test.each<[string, ThemeReply, { used: boolean; tabs: boolean[]; isLocal: boolean }]>([
  ['hides a tab is accepted', { colors, version: 2, functions: { notSupportS: ['curtain'] } }, { used: true, tabs: [true, false, true], isLocal: true }],
  ['has the stored version is accepted, and the downloaded pictures are used', { colors, version: 0 }, { used: true, tabs: [true, true, true], isLocal: false }],
  ['hides nothing is accepted', { colors, version: 2, functions: { notSupportS: null } }, { used: true, tabs: [true, true, true], isLocal: true }],
  ['reports an error is ignored', { colors, version: 0, error: 'no such theme', functions: { notSupportS: ['light'] } }, { used: false, tabs: [true, true, true], isLocal: true }],
  ['lacks the colours is ignored', { version: 0, functions: { notSupportS: ['light'] } }, { used: false, tabs: [true, true, true], isLocal: true }],
])('a theme reply that %s', (_, reply, { used, tabs, isLocal }) => {
  openTheme();
  expect(acceptTheme(reply)).toBe(used);
  expect(AppGlobals.THEME_COLOR.popupBackground).toBe(used ? '#123456' : '#000000');
  expect([shown(), AppGlobals.IS_THEME_IMAGE_LOCAL]).toEqual([tabs, isLocal]);
});

test('default colours replace those that the stored theme lacks, or all if it is another theme', () => {
  storeKeys({ theme: { data: [{ uid: '1', version: 3, colors: { text: { common: '#111111' } } }] }, themeUid: '1' });
  openTheme();
  expect(AppGlobals.THEME_COLOR.text).toEqual({ ...DEFAULT_THEME_COLOR.text, common: '#111111' });
  expect(AppGlobals.THEME_COLOR.airConditioning).toEqual(DEFAULT_THEME_COLOR.airConditioning);

  ConfigStore.putValue('themeUid', '2');
  openTheme();
  expect(AppGlobals.THEME_COLOR).toEqual(DEFAULT_THEME_COLOR);
  acceptTheme({ colors, version: 1 });
  expect(AppGlobals.IS_THEME_IMAGE_LOCAL).toBe(true);
});
