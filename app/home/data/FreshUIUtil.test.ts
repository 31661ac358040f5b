import { AppGlobals } from '../../core/AppGlobals';
import { readHome } from '../../core/homeDocuments';
import type { DeviceUnit, ProductInfo, RhythmPoint } from '../../core/types/cloud';
import type { DeviceUnitRecord, UnitReport } from '../../core/types/mesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { type CloudHomeFixture, hear, openCloudHome, settled, store } from '../cloudHome.fixture';
import { AutoUtil } from './AutoUtil';
import { FreshUIUtil } from './FreshUIUtil';

const LAMP = 'AA:01';
const COMPANY = 32771;
const SLAT_CURTAIN = 70;
const SWITCH_SENSOR = 71;
const BATTERY_SENSOR = 73;
const REMOTE = 74;
const AIR_GATEWAY = 211;

let at: CloudHomeFixture;
let bridge: RecordingBridge;

const unit = (controlId: string, fields: Partial<DeviceUnitRecord> = {}) => ({
  controlId, index: 0, apperanceType: 'light', isLevel: true, level: 1, bright: 1, angle: 5, onOff: false, group: [0], pid: 1, cid: COMPANY, ...fields,
}) as DeviceUnitRecord;
const report = (index: number, fields: Partial<UnitReport> = {}): UnitReport => ({
  unit: index, onoff: 1, level: 32750, temperature: 3, hue: 4, saturation: 5, functionId: 6, deltaUv: 7, ...fields,
});

beforeEach(async () => {
  at = await openCloudHome();
  bridge = RecordingBridge.install();
  store('homeGroup', { groups: [] });
  store('homeDeviceUnitGroups', { deviceUnits: [] });
  const product = (productId: number, deviceType: string, attributes: ProductInfo['attributes']) => ({ productId, companyId: COMPANY, deviceType, functions: [], attributes });
  loadProducts([
    product(SLAT_CURTAIN, '1860', { curtainType: 'openingAndClosingWithAngle' }),
    product(SWITCH_SENSOR, '1344', { convertibleProductIds: [72] }), product(72, '1218', {}), product(BATTERY_SENSOR, '1344', { lowPower: true }), product(REMOTE, '1218', { lowPower: true }),
  ]);
});
afterEach(() => at.close());

describe('a status report', () => {
  const shown = (record: DeviceUnitRecord, ...reports: UnitReport[]) => {
    AppGlobals.ALL_DEVICES_UNITS = [record];
    FreshUIUtil.freshUIByDevicesStatus({ [record.controlId]: reports, 'AA:99': [report(0)] });
    return AppGlobals.ALL_DEVICES_UNITS[0];
  };

  test('updates its unit and notifies listeners once', () => {
    const heard = hear('devices_change');
    expect(shown(unit(LAMP), report(0))).toMatchObject({ onOff: true, bright: 32750, level: 50, temperature: 3, hue: 4, saturation: 5, functionId: 6, deltaUv: 7 });
    expect(heard.length).toBe(1);
  });

  test.each<[string, DeviceUnitRecord, UnitReport[], Partial<DeviceUnitRecord>]>([
    ['a relay keeps its level', unit(LAMP, { isLevel: false }), [report(0)], { onOff: true, level: 1, bright: 1 }],
    ['any other state than 1 is off', unit(LAMP, { onOff: true }), [report(0, { onoff: 2 })], { onOff: false }],
    ['a wall switch is only shown by its loads', unit(LAMP, { apperanceType: 'switch' }), [report(0)], { onOff: false }],
    ['a unit that the report lacks stays unchanged', unit(LAMP, { index: 3 }), [report(0)], { onOff: false }],
    ['the slats of a curtain are its second unit', unit(LAMP, { pid: SLAT_CURTAIN }), [report(0), report(1, { level: 65535 })], { level: 50, angle: 100 }],
    ['a curtain with three units has no slats', unit(LAMP, { pid: SLAT_CURTAIN }), [report(0), report(1), report(2)], { angle: 5 }],
    ['the load of a sensor is its second unit', unit(LAMP, { pid: 6 }), [report(0, { onoff: 0 }), report(1)], { onOff: false, motionOnOff: true }],
  ])('%s', (_, record, reports, expected) => {
    expect(shown(record, ...reports)).toMatchObject(expected);
  });
});

test('groups that changed on the mesh go to the cache and the cloud, but not those that only the cloud knows', async () => {
  AppGlobals.ALL_DEVICES_UNITS = [unit(LAMP, { group: [0, 1] }), unit('AA:02', { group: [0, 1] }), unit('AA:03', { apperanceType: 'sensor', pid: SWITCH_SENSOR }), unit('AA:04'),
    unit('AA:05', { apperanceType: 'sensor', pid: BATTERY_SENSOR, group: [64, 67] }), unit('AA:06', { apperanceType: 'HVAC', pid: AIR_GATEWAY, group: [64, 66] }),
    unit('AA:07', { apperanceType: 'switch', pid: REMOTE, group: [0, 3] })];
  store('homeDeviceUnitGroups', { deviceUnits: [{ bdAddr: LAMP, unit: 0, group: [0, 1] }, { bdAddr: 'AA:02', unit: 0, group: [9] }] as DeviceUnit[] });
  const groups = (list: number[]) => [{ unit: 0, groups: list }];
  FreshUIUtil.freshUIByGroupChange({
    [LAMP]: groups([1, 0]), 'AA:02': groups([0, 1]), 'AA:03': groups([64]), 'AA:04': [{ unit: 0 } as never], 'AA:05': groups([]), 'AA:06': groups([64, 65]),
    'AA:07': groups([]),
  });
  expect(AppGlobals.ALL_DEVICES_UNITS.map(({ group }) => group)).toEqual([[1, 0], [0, 1], [0], [0], [64, 67], [64, 66], [0, 3]]);
  expect(readHome('homeDeviceUnitGroups')?.deviceUnits.map(({ group }) => group)).toEqual([[1, 0], [9]]);
  await settled();
  expect(at.written()).toEqual([`PUT /api-home/v5/homes/lakeside/meshs/devices/bdAddr/${LAMP}/units/unit/0/groups`]);
});

test('a lamp switched on by a sensor follows its rhythm, and others are just shown as on', () => {
  const rhythmic = { light: { rhythmEffective: true } };
  store('homeDeviceUnit', { deviceUnits: [{ bdAddr: LAMP, unit: 0, attr: rhythmic }, { bdAddr: 'AA:02', unit: 0, attr: rhythmic }, { bdAddr: 'AA:03', unit: 0, attr: {} }] as DeviceUnit[] });
  const points = [0, 1, 2, 3, 4, 5].map(key => ({ bdAddr: LAMP, unit: 0, destType: 'unit', key, level: 50, temp: 50, time: `${4 * key}:00`, flag: false }) as RhythmPoint);
  store('homeRhythm', { rhythms: points });
  AppGlobals.ALL_DEVICES = [LAMP, 'AA:02', 'AA:03'].map(btAddrStr => ({ btAddrStr, vAddr: [1, 2, 3, 4] }) as never);
  const reached = (address: string) => {
    FreshUIUtil.syncRhythm(address, 0, 4, 40);
    return bridge.sent().map(([name]) => name).filter(name => name !== 'getVirtualAddr');
  };
  const withRhythm = reached(LAMP);
  expect(withRhythm.length).toBeGreaterThan(0);
  expect(reached('AA:02')).toEqual([]);
  expect(reached('AA:03')).toEqual(['setDeviceOnOff']);
  expect(reached('AA:04')).toEqual([]);
});

test('a unit or a group counts as on if the mesh reports so', () => {
  AppGlobals.ALL_DEVICES_UNITS = [unit(LAMP, { onOff: true, group: [5] }), unit('AA:02', { group: [6] })];
  const { isOnWithAuto } = AutoUtil;
  expect([isOnWithAuto(true, 5, 0), isOnWithAuto(true, '5', 0), isOnWithAuto(true, 6, 0), isOnWithAuto(false, LAMP, 0), isOnWithAuto(false, LAMP, 1)]).toEqual([true, false, false, true, false]);
});
