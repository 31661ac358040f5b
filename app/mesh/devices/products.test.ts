import { COMPANY, product, useProducts } from './catalogue.fixture';
import { DeviceFunctionByPidCidUtil as is } from './DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from './panelLayouts';

const SWITCH = 1218;
const SENSOR = 1344;
const LIGHT = 1984;
const CURTAIN = 1860;
const NETWORK = 1280;

/** Names of the tests that are true for the product. */
const holding = (pid: number, names: readonly (keyof typeof is)[]) =>
  names.filter(name => (is[name] as (pid: number, cid: number) => unknown)(pid, COMPANY) === true);

beforeEach(() => useProducts(
  product(1, SWITCH, [2, 11], { switches: 4, panel: { layout: 'left3right3,rgb4' }, timeSet: true, backgroundBrightness: true }),
  product(2, SWITCH, [], { lowPower: true, switches: 6, panel: { layout: 'layout2Switch6' }, convertibleProductIds: [2, 1] }),
  product(3, SWITCH, [2], { convertibleProductIds: [3, 4, 999] }),
  product(4, SENSOR, [2], { convertibleProductIds: [3, 4, 999], lowPower: true }),
  product(5, LIGHT, [2, 3, 4, 14], { convertibleProductIds: [5], maxPower: 40, units: 2, light: { loops: ['RGB', 'ColorTemperature', 'RGBAndColorTemperature'], powers: [{ power: 20, percent: 50 }], layout: 'unitsFuncs=[2,3,4][2,3]' } }),
  product(6, LIGHT, [2, 3, 4], { light: { loops: ['RGB'], colorTemperatureMode: [2700, 6500, 50] } }),
  product(7, CURTAIN, [2, 3], { curtainType: 'openingAndClosingWithAngle' }),
  product(8, NETWORK, [], { gatewayType: 'GWwithWIFIandEthernet' }),
  product(9, NETWORK),
));

test.each([
  [1, ['isSwitchWithLoad', 'isTimeSet', 'isBackgroundBrightness', 'isTimeSetAndBackgroundBrightness', 'isSwitchBgRGB']],
  [2, ['isSwitchNoWithLoad', 'isPower', 'isPowerSwitch', 'isSwitchChangePid', 'isLowPowerButton135']],
  [3, ['isSwitchWithLoad', 'isSwitchSensorChangePid']],
  [4, ['isSensor', 'isSwitchWithLoad', 'isPower', 'isPowerSensor', 'isSwitchSensorChangePid']],
  [7, ['isDreamCurtain']],
  [8, ['isGatewayWithWIFIAndEthernetGateway', 'isHomekitGateway']],
  [9, ['isModule485']],
  [999, []],
])('product %d has the properties that follow from the catalogue', (pid, expected) => {
  expect(holding(pid, [
    'isSensor', 'isHVAC', 'isSwitchWithLoad', 'isSwitchNoWithLoad', 'isPower', 'isPowerSensor', 'isPowerSwitch', 'isLightChangePid', 'isSwitchChangePid',
    'isSwitchSensorChangePid', 'isCurtain1', 'isDreamCurtain', 'isLanGateway', 'isGatewayWithWIFIAndEthernetGateway', 'isHomekitGateway', 'isModule485',
    'isTimeSet', 'isBackgroundBrightness', 'isTimeSetAndBackgroundBrightness', 'isSwitchBgRGB', 'isLowPowerButton135',
  ])).toEqual(expected);
});

test('what a lamp can do follows from its functions and loops', () => {
  const names = ['isLevel', 'isTemp', 'isHsl', 'isRGBW', 'isRGBCW', 'isOnlyCtl', 'isOnlyLevel', 'isRGB', 'isHslCtl', 'isTemK', 'isCurrent'] as const;
  expect(holding(5, names)).toEqual(['isLevel', 'isTemp', 'isHsl', 'isRGBW', 'isRGBCW', 'isHslCtl', 'isCurrent']);
  expect(holding(6, names)).toEqual(['isLevel', 'isTemp', 'isOnlyCtl', 'isRGB', 'isTemK']);
});

test('values come from the catalogue, and an unlisted product has the usual ones', () => {
  const temperatures = (pid: number) => [is.getMinTem, is.getMaxTem, is.getTemStep].map(get => get(pid, COMPANY));
  expect([temperatures(6), temperatures(5), temperatures(999)]).toEqual([[2700, 6500, 50], [0, 100, 1], [0, 100, 1]]);
  expect([5, 6, 999].map(pid => is.getSwitchLoadNum(pid, COMPANY))).toEqual([2, 3, 1]);
  expect([is.getCurrentPercent(5, COMPANY, 20), is.getCurrentPercent(5, COMPANY, 21), is.getCurrentPercent(6, COMPANY, 20)]).toEqual([50, -1, -1]);
  expect([is.getLightLayoutUnit(5, COMPANY), is.getLightLayoutUnit(6, COMPANY)]).toEqual([[[2, 3, 4], [2, 3]], []]);
  expect([1, 6, 999].map(pid => [SwitchLayoutConst.getSwitchLayout(pid, COMPANY), SwitchLayoutConst.getSwitchButtons(pid, COMPANY)]))
    .toEqual([['left3right3', 4], ['', 0], ['', -1]]);
});

test('product ids match the catalogue by 16 bits, but fixed products only in full', () => {
  expect(is.isSensor(0x10004, 0x18003)).toBe(true);
  expect([is.isKorrant(129, COMPANY), is.isKorrant(0x10081, COMPANY)]).toEqual([true, false]);
  expect([is.isTesMireTemp(COMPANY, 81), is.isTesMireTemp(81, COMPANY)]).toEqual([true, false]);
  expect([is.isAirBgLevel(999, 1), is.airBgDuration(999, 1), is.airBgDuration(122, COMPANY)]).toEqual([true, 65535, 60]);
  expect([255, 256, 511, 512].map(pid => is.isKestova(pid, 32781))).toEqual([false, true, true, false]);
});
