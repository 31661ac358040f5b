import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, writeJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import type { ProductInfo } from '../../core/types/cloud';
import { completeCatalogue } from '../../home/data/catalogue';
import { MeshUtil } from '../../home/MeshUtil';
import { COMPANY, product } from './catalogue.fixture';
import { findProduct } from './PidCidCache';

events.on('catalogue_wanted', () => void completeCatalogue());

const panel = { timeSet: true, backgroundBrightness: true, switches: 4 };
const loops = ['RGB', 'ColorTemperature', 'RGBAndColorTemperature'];

/** An entry as an older catalogue service returned it. */
const incomplete = { ...product(30, 1984), attributes: {} } as ProductInfo;

const listsOf = (pid: number): string[] =>
  Object.entries(AppGlobals).flatMap(([name, ids]) => (name.endsWith('_PID') && Array.isArray(ids) && (ids as unknown[]).includes(pid) ? [name.slice(0, -4)] : []));

const asked = jest.fn();

beforeEach(() => {
  asked.mockClear();
  globalThis.fetch = jest.fn(async (address: string) => {
    asked(address);
    return { status: 200, text: async () => JSON.stringify({ productInfoS: [incomplete, product(4000, 1344)] }), headers: { get: () => null } };
  }) as never;
});

test.each<[string, ProductInfo, string[]]>([
  ['a panel with a clock and a backlight', product(2000, 1218, [], panel), ['BUTTON_SETTING', 'BUTTON4_SETTING', 'BUTTON_SETTING_D8', 'BUTTON_SETTING_BACKGROUND_BRIGHTNESS', 'BUTTON_SETTING_TIME']],
  ['a battery panel', product(2001, 1218, [2], { lowPower: true }), ['BUTTON_SETTING_LOAD', 'POWER_SWITCH']],
  ['a sensor that drives a load and can be a switch', product(2002, 1344, [2], { convertibleProductIds: [2002] }), ['BUTTON_SETTING_LOAD', 'SENSOR_SWITCH', 'SENSOR']],
  ['a lamp with every loop', product(2003, 1984, [], { light: { loops } }), ['LOOP_HSL_CTL']],
  ['a lamp with the second colour loop', product(2004, 1984, [], { light: { loops: ['RGB2', 'RGB'] } }), ['LOOP_RGB2']],
  ['a driver', product(2005, 1984, [], { convertibleProductIds: [2005], maxPower: 9 }), ['PWM5', 'CURRENT_SWITCH']],
  ['a blind', product(2006, 1860, [], { curtainType: 'rollerShutter' }), ['CURTAIN2']],
  ['a gateway', product(2007, 1280, [], { gatewayType: 'lan' }), ['GATE_WAY_LAN']],
])('%s is in the product lists of its settings', (_, row, lists) => {
  writeJson('apperance', [product(1, 1984), row]);
  MeshUtil.getPid();
  MeshUtil.getPid();
  expect(listsOf(row.productId).sort()).toEqual([...lists].sort());
  expect(AppGlobals.BUTTON_SETTING_PID.filter(id => id === row.productId).length).toBeLessThan(2);
});

test('incomplete products are skipped, and the catalogue is fetched again only once', async () => {
  writeJson('apperance', [product(3000, 1344), incomplete, product(3001, 1344)]);
  MeshUtil.getPid();
  expect(AppGlobals.SENSOR_PID).toEqual([3000, 3001]);
  await new Promise(resolve => setTimeout(resolve, 20));
  MeshUtil.getPid();
  expect([AppGlobals.SENSOR_PID, asked.mock.calls.length]).toEqual([[4000], 1]);
  expect(findProduct(4000, COMPANY)).toBeDefined();
});

test('without a stored catalogue the lists are empty', () => {
  ConfigStore.putValue('apperance', '0');
  MeshUtil.getPid();
  expect([AppGlobals.SENSOR_PID, AppGlobals.CURTAIN1_PID, AppGlobals.GATE_WAY_LAN_PID]).toEqual([[], [], []]);
});
