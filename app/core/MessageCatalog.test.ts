import { MessageCatalog, type MessageKey } from './MessageCatalog';
import { EnglishMessages } from './messages/en';
import { SimplifiedChineseMessages } from './messages/zhHans';
import { TraditionalChineseMessages } from './messages/zhHant';

const before = MessageCatalog.locale;
afterEach(() => {
  MessageCatalog.locale = before;
});

test.each([
  ['en-US', 'Home'], ['fr-FR', 'Home'], ['zh', 'Home'], ['', 'Home'],
  ['zh-CN', '首页'], ['zh-Hans-US', '首页'], ['zh-Hans-CN', '首页'],
  ['zh-TW', '首頁'], ['zh-HK', '首頁'], ['zh-Hant-US', '首頁'], ['zh-Hant-HK', '首頁'],
])('a phone with the locale "%s" shows "%s"', (locale, text) => {
  MessageCatalog.locale = locale;
  expect(MessageCatalog.t('bottom1')).toBe(text);
});

test('a missing text shows its key', () => {
  expect(MessageCatalog.t('no_such_key' as MessageKey)).toContain('no_such_key');
});

/** Abbreviations, units, channel letters and a language's own name, which read the same in every language. */
const sameInAll = [
  'cct', 'color_coordinates', 'duv', 'english', 'frequency_unit', 'home_kite', 'hsl', 'iracc', 'lan', 'less_than_sign', 'lux',
  'lux_tips1', 'mesh_scan', 'nfc_txt', 'scan', 'wifi', 'ble_485', 'other_platform_modules', 'device_unit_name_txt1',
  'device_unit_name_txt2', 'hard_fault_tips3', 'hard_fault_tips4', 'wiring_mode_tip3', 'wiring_mode_tip4',
  'wiring_mode_tip5', 'wiring_mode_tip6', 'wiring_mode_tip7', 'wiring_mode_tip8', 'wiring_mode_tip9', 'model_pid197',
  'model_pid198', 'model_pid199',
].sort();

test.each([
  ['Simplified', SimplifiedChineseMessages, /[們個這說設關閉開燈請輸網]/],
  ['Traditional', TraditionalChineseMessages, /[们个这说设关闭开灯请输网]/],
])('%s Chinese texts are all translated, and use no characters of the other script', (_name, messages, foreign) => {
  const keys = Object.keys(EnglishMessages) as MessageKey[];
  expect(keys.filter(key => !/\p{Script=Han}/u.test(messages[key])).sort()).toEqual(sameInAll);
  expect(sameInAll.filter(key => messages[key as MessageKey] !== EnglishMessages[key as MessageKey])).toEqual([]);
  expect(keys.filter(key => foreign.test(messages[key]))).toEqual([]);
});
