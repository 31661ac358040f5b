import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { BleUtil } from './index';

jest.mock('../../core/feedback', () => ({ toastShort: jest.fn() }));

afterEach(() => jest.useRealTimers());

test.each([
  // reported level, shown percent
  [0, 0], [1, 1], [654, 1], [982, 1], [983, 2], [65172, 99], [65173, 100], [65534, 100], [65535, 100], [-1, 100], [-2, 1],
])('a reported level of %d shows as %d percent', (level, percent) => {
  expect(BleUtil.qxLevel2Percent(level)).toBe(percent);
});

test('relative levels keep their sign, and less than one percent becomes 0', () => {
  expect([654, -654, 655, -655, 65534, -65534, 65535, -65535, -32768].map(BleUtil.qxLevelPercent))
    .toEqual([0, 0, 1, -1, 100, -100, 100, -100, -50]);
});

test('100 percent is sent to the mesh with all bits set', () => {
  expect([0, 99, 100, 101].map(BleUtil.percent2Level)).toEqual([0, 64845, -1, -1]);
  expect([0, 99, 100].map(BleUtil.qxPercent2Level)).toEqual([0, 64845, 65535]);
});

test.each([
  [0, 2700], [1, 2800], [32768, 4600], [65534, 6500], [65535, 6500],
])('level %d is %d K on a lamp from 2700 to 6500 K in steps of 100', (level, kelvin) => {
  expect(BleUtil.tem2K(level, 2700, 6500, 100)).toBe(kelvin);
});

test('every colour step of a partner lamp converts to a mesh value and back', () => {
  const colours = Array.from({ length: 61 }, (_, i) => i + 1);
  const duv = [1, 2, 3, 4, 5];
  expect(colours.map(BleUtil.lumenoRuveriz191Txt2Tem).map(BleUtil.lumenoRuveriz191Tem2Txt)).toEqual(colours);
  expect(colours.map(BleUtil.korrantTxt2Tem).map(BleUtil.korrantTem2Txt)).toEqual(colours);
  expect(duv.map(BleUtil.lumenoRuveriz191Txt2DeltaUv).map(BleUtil.lumenoRuveriz191DeltaUv2Txt)).toEqual(duv);
  expect(duv.map(BleUtil.korrantTxt2DeltaUv).map(BleUtil.korrantDeltaUv2Txt)).toEqual(duv);
});

test('numbers are packed low byte first, and never past the end of a frame', () => {
  const frame = [0, 0, 0];
  BleUtil.short2byte(0x1234, frame, 2);
  BleUtil.int2byte(-1, frame, 0);
  expect(frame).toEqual([0, 0, 0]);
  BleUtil.short2byte(0x1234, frame, 1);
  expect(frame).toEqual([0, 0x34, 0x12]);
  expect(BleUtil.byte2short([-1, -1], 0)).toBe(65535);
  expect(BleUtil.byte2int([-1, 255, 255, 255], 0)).toBe(-1);
  expect(BleUtil.byte2float(BleUtil.float2IntArray(116.3912, -39.9).slice(4))).toBe('-39.90');

  BleUtil.arrayCopy([1, 2, 3], 0, frame, 1, 3);
  BleUtil.arrayCopy([1, 2], 0, frame, 0, 2);
  expect(frame).toEqual([1, 2, 0x12]);
  expect(BleUtil.checkSum([0xfe, 0x55, 0x03, 0x01])).toBe(0x57);
});

test('a Bluetooth address is written with the bytes of the frame in reverse order', () => {
  const bytes = [10, 11, 12, 13, 14, -1];
  const text = 'FF:0E:0D:0C:0B:0A';
  expect(BleUtil.byte2HexStrInv([...bytes, 9], 0, 6)).toBe(text);
  expect(BleUtil.byte2BtAddr(bytes)).toBe(text);
  expect(BleUtil.hexStringToBytesInv(text)).toEqual([10, 11, 12, 13, 14, 255]);
  expect(BleUtil.strInsert('ff0e-0D0C0B0A', 2, ':')).toBe('ff:0e:0D:0C:0B:0A');
  expect(BleUtil.reverseStr2BtAddr('0a0b0c0d0eff')).toBe(text);
  expect([undefined, '', 'FF0E'].map(BleUtil.hexStringToBytesInv)).toEqual([null, null, null]);
  expect([BleUtil.str2Bytes('abc'), BleUtil.str2Bytes('ab01'), BleUtil.byte2HexStr([])]).toEqual([null, [171, 1], null]);
});

test('texts are encoded and decoded in UTF-8, CESU-8 and base64', () => {
  expect(BleUtil.stringToByte('aé€')).toEqual([97, 0xc3, 0xa9, 0xe2, 0x82, 0xac]);
  expect(BleUtil.stringToByte('😀')).toHaveLength(6);
  expect(BleUtil.strToUtf8Bytes('é')).toEqual([-61, -87]);
  expect(BleUtil.strToUTF8('a é')).toEqual([97, 32, 0xc3, 0xa9]);
  expect(BleUtil.strToHexCharCode([97, 0xc3, 0xa9])).toBe('aé');
  expect(BleUtil.strToHexCharCode([97, 0xc3])).toBe('a%C3');
  expect([BleUtil.fromBase64('QUJD'), BleUtil.fromBase64('QQ=='), BleUtil.fromBase64('QQ')]).toEqual(['ABC', 'A', 'A\0']);
});

test.each([
  ['', 'Please enter a name'],
  ['a#b', 'Cannot contain special characters'],
  ['《a》', 'Cannot contain special characters'],
  ['☀', 'Cannot contain expressions'],
  ['😀 lamp', 'Cannot contain expressions'],
  ['灯灯灯灯灯灯灯灯灯灯', 'The name is too long, please re-enter'],
  ['a-b:c=d\\ e', undefined],
  ['a☀', undefined],
])('validating the name "%s" shows the message: %s', (name, reason) => {
  jest.mocked(toastShort).mockClear();
  expect(BleUtil.isName(name, 29)).toBe(!reason);
  expect(jest.mocked(toastShort).mock.calls).toEqual(reason ? [[reason]] : []);
});

test('the name of a panel button may hold "#" and is counted in characters', () => {
  expect(BleUtil.isSwBtnName('灯#灯', 3)).toBe(true);
  expect(BleUtil.isSwBtnName('灯#灯灯', 3)).toBe(false);
});

test('mesh colours turn into screen colours and back', () => {
  expect([0, 21845, 43690].map(hue => BleUtil.hslToRgb(hue, -1, 0.5))).toEqual(['#FF0000', '#00FF00', '#0000FF']);
  expect(BleUtil.hslToRgbValue(0, 65535, 32767.5)).toEqual({ r: 255, g: 0, b: 0 });
  expect([BleUtil.rgbToHsl(0, 0, 255), BleUtil.rgbToHsl(128, 128, 128), BleUtil.rgbToHsl(255, 0, 10)]).toEqual([240, 0, 357]);
});

test('a rhythm type converts between text, function number and label', () => {
  expect(['ctl', 'korrantScene4', 'other'].map(BleUtil.rhythmStringToValue)).toEqual([19, 4, 0]);
  expect([BleUtil.rhythmValueToString('17'), BleUtil.rhythmValueToString(0)]).toEqual(['level', '']);
  expect([BleUtil.rhythmValueToTxt(18), BleUtil.rhythmValueToTxt(0)]).toEqual(['Color temp rhythm', 'Default']);
});

test('durations are formatted, and a time of day converts to its next timestamp', () => {
  expect([0, 1000, 60_000, 3_723_004, -5].map(ms => BleUtil.time2Txt(ms))).toEqual(['0ms', '1s', '1minutes', '1Hour2minutes3s4ms', '']);
  jest.useFakeTimers({ now: new Date(2026, 0, 31, 8, 30, 20) });
  expect(BleUtil.timestamp2Time(BleUtil.getTimeStamp(8, 30))).toBe('2026-02-01   08:30:00');
  expect(BleUtil.timestamp2Time(BleUtil.getTimeStamp(8, 31))).toBe('2026-01-31   08:31:00');
  // In time zones with half hours, the result is rounded down to the whole hour.
  expect(BleUtil.convertUTCHourToLocalTime(BleUtil.getUTCFromLocalTime(7))).toBe(new Date().getTimezoneOffset() % 60 ? 6 : 7);
});

test('a moving slider first arms the throttle and then sends at most every 200 ms', () => {
  jest.useFakeTimers({ now: 1_000_000 });
  AppGlobals.LAST_TOUCH_TIME = 0;
  const sendsAfter = (ms: number) => {
    jest.advanceTimersByTime(ms);
    return BleUtil.isSend();
  };
  expect([0, 200, 1, 200, 1].map(sendsAfter)).toEqual([false, false, true, false, true]);
});

test('random passwords, ids and addresses have the expected format', () => {
  expect(BleUtil.randPwd()).toMatch(/^\d{4}$/);
  expect(BleUtil.randomString(8)).toMatch(/^\w{8}$/);
  expect(BleUtil.randomString()).toHaveLength(32);
  expect(BleUtil.randomMac()).toMatch(/^11:22:33(:[0-9A-F]{2}){3}$/);
});
