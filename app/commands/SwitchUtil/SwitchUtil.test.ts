import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { bridge, joinMesh, LAMP as PANEL, LAMP_BYTES as ADDRESS, LAMP_VIRTUAL, unit } from '../../mesh/control/fakeMesh';
import { homeTheme } from '../../mesh/frames/touchPanels';
import { files } from '../../platform/files';
import { PanelFontUtil } from '../PanelFontUtil';
import { SwitchUtil } from './index';

jest.mock('../../core/feedback', () => ({ toastShort: jest.fn() }));

const zeros = (count: number) => new Array<number>(count).fill(0);
const upTo = (count: number) => Array.from({ length: count }, (_, i) => i & 0xff);
const letters = (text: string) => [...text].map(letter => letter.charCodeAt(0));
const checked = letters('123456789');
const CHECK_SUM = [0x26, 0x39, 0xf4, 0xcb];
const homeScenes = [1, 2, 3, 4, 5, 6].map(sceneId => ({ sceneId, icon: sceneId + 10 }));

beforeEach(() => joinMesh([unit({})]));

describe('each function sends its frame to unit 0 with operation 5', () => {
  test.each<[string, () => void, number[]]>([
    ['setLock', () => SwitchUtil.setLock(PANEL, 255), [72, 255]],
    ['getLock', () => SwitchUtil.getLock(PANEL), [71]],
    ['setLockTime', () => SwitchUtil.setLockTime(PANEL, 22, 30, 24, 0), [69, 22, 30, 24, 0]],
    ['getLockTime', () => SwitchUtil.getLockTime(PANEL), [68]],
    ['setSwitchColor', () => SwitchUtil.setSwitchColor(PANEL, [0, 1]), [33, 0, 1]],
    ['getSwitchColor', () => SwitchUtil.getSwitchColor(PANEL), [32]],
    ['setSwitchVibrate', () => SwitchUtil.setSwitchVibrate(PANEL, true), [8, 1, 0]],
    ['setSwitchMotion', () => SwitchUtil.setSwitchMotion(PANEL, true), [9, 1, 0]],
    ['getSwitchVibrateMotion', () => SwitchUtil.getSwitchVibrateMotion(PANEL), [10]],
    ['setSwitchBgRGB', () => SwitchUtil.setSwitchBgRGB(PANEL, upTo(24)), [90, 0, ...upTo(24)]],
    ['setSwitchBgRGB of one colour', () => SwitchUtil.setSwitchBgRGB(PANEL, [9, 8, 7]), [90, 0, 9, 8, 7, ...zeros(21)]],
    ['setSwitchBgRGB of too many colours', () => SwitchUtil.setSwitchBgRGB(PANEL, upTo(25)), [90, ...zeros(25)]],
    ['getSwitchBgRGB', () => SwitchUtil.getSwitchBgRGB(PANEL), [89]],
    ['setVQSwitchRGB', () => SwitchUtil.setVQSwitchRGB(PANEL, [1, 2, 3, 4, 5, 6]), [126, 1, 2, 3, 4, 5, 6]],
    ['getVQSwitchBgRGB', () => SwitchUtil.getVQSwitchBgRGB(PANEL), [125]],
    ['getSwitchScreenTxt', () => SwitchUtil.getSwitchScreenTxt(PANEL), [148]],
    ['setSwitchScreenTxt', () => SwitchUtil.setSwitchScreenTxt(PANEL, 3, 'Sofa'), [149, 3, 1, 1, 0, 83, 111, 102, 97]],
    [
      'setSwitchScreenTxt of 25 letters', () => SwitchUtil.setSwitchScreenTxt(PANEL, 0, 'abcdefghijklmnopqrstuvwxy'),
      [149, 0, 1, 1, 0, ...letters('abcdefghijklmnopqrst')],
    ],
    [
      'setSwitchScreenTxt without half a character', () => SwitchUtil.setSwitchScreenTxt(PANEL, 0, `${'a'.repeat(18)}灯`),
      [149, 0, 1, 1, 0, ...letters('a'.repeat(18))],
    ],
    ['getMCUVersion', () => SwitchUtil.getMCUVersion(PANEL), [171]],
    ['getSwitchThemeWithQuvarro', () => SwitchUtil.getSwitchThemeWithQuvarro(PANEL), [173]],
    [
      'setSwitchThemeWithQuvarro with five scenes', () => SwitchUtil.setSwitchThemeWithQuvarro(PANEL, 1, homeScenes),
      [174, 1, 5, 1, 11, 2, 12, 3, 13, 4, 14, 5, 15, ...zeros(8)],
    ],
    ['setSwitchThemeWithQuvarro with three scenes', () => SwitchUtil.setSwitchThemeWithQuvarro(PANEL, 3, homeScenes), [174, 3, 3, 1, 11, 2, 12, 3, 13, ...zeros(12)]],
    ['setSwitchThemeWithQuvarro without scenes', () => SwitchUtil.setSwitchThemeWithQuvarro(PANEL, 0, []), [174, ...zeros(20)]],
    ['getDevicesListWithScreenQuvarro', () => SwitchUtil.getDevicesListWithScreenQuvarro(PANEL), [117]],
    ['setDevicesListWithScreenQuvarro, announcing the list', () => SwitchUtil.setDevicesListWithScreenQuvarro(PANEL, 0, zeros(360), 0), [119, 0, 104, 1, 0, 0]],
    ['setDevicesListWithScreenQuvarro, first chunk', () => SwitchUtil.setDevicesListWithScreenQuvarro(PANEL, 1, upTo(181), 0), [119, 1, 0, 0, ...upTo(180)]],
    ['setDevicesListWithScreenQuvarro, last chunk', () => SwitchUtil.setDevicesListWithScreenQuvarro(PANEL, 1, upTo(181), 1), [119, 1, 1, 0, 180]],
    ['setDevicesListWithScreenQuvarro, checksum after the last chunk', () => SwitchUtil.setDevicesListWithScreenQuvarro(PANEL, 1, checked, 1), [119, 2, ...CHECK_SUM]],
    ['setDevicesListWithScreenQuvarro, checksum', () => SwitchUtil.setDevicesListWithScreenQuvarro(PANEL, 2, checked, 0), [119, 2, ...CHECK_SUM]],
    ['setDevicesListWithScreenQuvarro, checksum of an empty list', () => SwitchUtil.setDevicesListWithScreenQuvarro(PANEL, 1, [], 0), [119, 2, 0, 0, 0, 0]],
  ])('%s', (_, operation, frame) => {
    operation();
    expect(bridge.sent()).toEqual([['vendorSend', ADDRESS, 0, 5, frame]]);
  });
});

test('key types go to the unit that is named, and the battery has a call of its own', () => {
  SwitchUtil.setSwitchBtnFunc(PANEL, 2, [{ key: 1 }, { key: 0 }, { key: 1 }]);
  SwitchUtil.getSwitchBtnFunc(PANEL, 2);
  SwitchUtil.getBattery(PANEL);
  expect(bridge.sent()).toEqual([['vendorSend', ADDRESS, 2, 5, [169, 1, 0, 1]], ['vendorSend', ADDRESS, 2, 5, [168]], ['getBattery', ADDRESS]]);
});

test('a panel is addressed virtually while scenes are being stored, and nothing is sent without an address', () => {
  AppGlobals.IS_CONTROL_BTADDR = false;
  SwitchUtil.getLock(PANEL);
  expect(bridge.sent()).toEqual([['vendorSend', LAMP_VIRTUAL, 0, 5, [71]]]);
  for (const address of ['', 'AABBCC', '00:00:00:00:00:01']) SwitchUtil.getLock(address);
  expect(bridge.sent()).toEqual([]);
});

describe('button names', () => {
  const frames = () => bridge.sent().map(([, address, unitIndex, operation, frame]) => {
    expect([address, unitIndex, operation]).toEqual([ADDRESS, 0, 24]);
    return frame as number[];
  });
  const glyphs = (text: string) => PanelFontUtil.resolveString(text);

  test.each([
    ['AB', 1, [[1, 0, 4, 0x0f, 0, 2, ...glyphs('AB')]]],
    ['ABC', 0, [[1, 0, 0, 0x0f, 0, 3, ...glyphs('AB')], [1, 0x91, 0, 0x0f, 0, ...glyphs('C'), ...zeros(73)]]],
    ['Light', 11, [[1, 0, 0x2c, 0x0f, 0, 4, ...glyphs('Li')], [1, 0x91, 0x2c, 0x0f, 0, ...glyphs('gh'), 0]]],
  ])('"%s" lies in the slot of button %i', (name, button, expected) => {
    SwitchUtil.setSwBtnName(PANEL, button, name);
    const sent = frames();
    expect(sent).toEqual(expected);
    for (const frame of sent) expect(frame).toHaveLength(150);
  });

  test.each([[0, 0], [3, 0], [5, 0x10], [11, 0x20]])('clearing the name of button %i clears its sector', (button, sector) => {
    SwitchUtil.clearSwBtnName(PANEL, button);
    SwitchUtil.refreshSwBtnName(PANEL);
    expect(frames()).toEqual([[0, 0, sector, 0x0f, 0], [3]]);
  });

  test('more than two glyphs do not fit into one frame', () => {
    expect(SwitchUtil.getBtnNameData(0, 0, 3, 'ABC')).toEqual([1, 0, 0, 0x0f, 0, 3, ...zeros(144)]);
  });

  test('a changed name is sent with its neighbours, but only if the font for all of them is available', async () => {
    const names = ['Hall', 'Sofa', undefined, '书', 'Desk', 'Bed'];
    expect(await SwitchUtil.changeSwBtnName(PANEL, 5, names)).toBe(true);
    expect(frames().map(([kind, ...address]) => [kind, address[0], address[1]])).toEqual([
      [0, 0, 0x10], [1, 0, 0x14], [1, 0x91, 0x14], [1, 0, 0x10], [1, 0x91, 0x10], [3, undefined, undefined],
    ]);

    jest.spyOn(files, 'exists').mockResolvedValue(false);
    jest.spyOn(files, 'download').mockRejectedValue(new Error('offline'));
    expect(await SwitchUtil.changeSwBtnName(PANEL, 0, names)).toBe(false);
    expect([frames(), jest.mocked(toastShort).mock.lastCall]).toEqual([[], ['Please check the network!']]);
  });
});

test.each([
  [[175, 254, 3, 2, 7, 70, 200, 80], { theme: 3, scenes: [{ sceneId: 7, icon: 70 }, { sceneId: 200, icon: 80 }] }],
  [[175, 254, 255], { theme: 255, scenes: [] }],
  [[175, 254, 255, 3, 0, 0, 0, 0, 0, 0], { theme: 255, scenes: [] }],
])('a touch panel reports its home page: %j', (data, page) => expect(homeTheme.read(data)?.value).toMatchObject(page));
