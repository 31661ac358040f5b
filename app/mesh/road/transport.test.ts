import { AppGlobals } from '../../core/AppGlobals';
import { StorageUtil } from '../control/storedNames';
import { RecordingBridge } from '../QxBleApi/recording';
import { GatewayAppProtocol } from './GatewayAppProtocol';
import { PingUtil } from './PingUtil';
import { RemoteUtil } from './RemoteUtil';
import { ScanUtil } from './ScanUtil';

const bridge = RecordingBridge.install();
const everyone = [-1, -1, -1, -1];

beforeEach(() => {
  Object.assign(RemoteUtil, { IS_CONNECT_BY_BLE: true, SET_DATA_TRANSMIT_BY_BLE: true, MQTT_SET_DATA_TRANSMIT_BY_BLE: true });
  Object.assign(PingUtil, { IS_FIRST_JOIN_MESH: false, IS_OTAING: false });
  GatewayAppProtocol.REPING_MESH = [];
  AppGlobals.AUTHORITY = 'owner';
  bridge.sent();
});

const flags = () => [RemoteUtil.IS_CONNECT_BY_BLE, RemoteUtil.SET_DATA_TRANSMIT_BY_BLE, RemoteUtil.MQTT_SET_DATA_TRANSMIT_BY_BLE];

test('the cloud road keeps the phone in the mesh, and the way back opens it again', () => {
  RemoteUtil.setDataTransmitByBLE(false);
  expect(flags()).toEqual([true, false, true]);
  expect(bridge.sent()).toEqual([['setPhoneVAddr', [0, 0, 0, 0]], ['setDataTransmitByBLE', false]]);
  RemoteUtil.setDataTransmitByBLE(true);
  expect(flags()).toEqual([true, true, true]);
  expect(bridge.sent()).toEqual([['setDataTransmitByBLE', true]]);
});

test('the LAN road leaves the mesh and pings the meshes that wait for it', () => {
  RemoteUtil.IS_CONNECT_BY_BLE = false;
  AppGlobals.ALL_DEVICES_NUM = 51;
  GatewayAppProtocol.REPING_MESH = ['1002', '1003'];
  RemoteUtil.setDataTransmitByBLE(false);
  expect(flags()).toEqual([false, true, false]);
  const ping = (meshId: string) => [['setDataTransmitMeshID', meshId], ['pingDelay', everyone, 0, 4000], ['apiGetFingerPrint'], ['setDataTransmitMeshID', '']];
  expect(bridge.sent()).toEqual([
    ['exitNet'], ['setPhoneVAddr', [0, 0, 0, 0]], ['setDataTransmitByBLE', false], ...ping('1002'), ...ping('1003'),
  ]);
  expect(GatewayAppProtocol.REPING_MESH).toEqual([]);
  RemoteUtil.setDataTransmitByBLE(true);
  expect(flags()).toEqual([false, true, true]);
});

test.each([[50, 0, 0], [51, 2000, 4000], [101, 3000, 6000], [151, 5000, 10000], [200, 5000, 10000], [201, 6000, 12000]])(
  '%i devices are pinged after %i ms on the first join and %i ms later',
  (count, first, later) => {
    PingUtil.IS_FIRST_JOIN_MESH = true;
    PingUtil.pingDataDelay(count);
    PingUtil.pingDataDelay(count);
    const pings = bridge.sent().filter(([name]) => name === 'pingDelay');
    expect(pings).toEqual([['pingDelay', everyone, 0, first], ['pingDelay', everyone, 0, later]]);
  },
);

test('a visitor pings the normal way, and nobody pings during an upgrade', () => {
  AppGlobals.AUTHORITY = AppGlobals.VISITER;
  PingUtil.pingDataDelay(1);
  expect(bridge.sent()).toEqual([['API_clear_list'], ['pingDelay', everyone, 1, 0], ['apiGetFingerPrint']]);
  Object.assign(PingUtil, { IS_OTAING: true, IS_FIRST_JOIN_MESH: true });
  PingUtil.pingDataDelay(1);
  expect(bridge.sent()).toEqual([]);
  expect(PingUtil.IS_FIRST_JOIN_MESH).toBe(true);
});

test('the scan ends on the road that it runs on', () => {
  ScanUtil.stopScan();
  RemoteUtil.IS_CONNECT_BY_BLE = false;
  ScanUtil.stopScan();
  expect(bridge.sent()).toEqual([['scanStopDevice'], ['API_scan_discoverable_dev', false]]);
});

test('names on devices need an address, and numbers travel whole', () => {
  StorageUtil.updateDeviceName('AA:BB:CC:DD:EE:FF', 'Hall');
  StorageUtil.updateDeviceName('virtual', 'Hall');
  StorageUtil.updateGroupName('12', 'Attic');
  StorageUtil.updateGroupName(undefined, 'Attic');
  StorageUtil.deleteLowPowerDevice('AA:BB:CC:DD:EE:FF');
  expect(bridge.sent()).toEqual([
    ['storeDeviceName', [0xff, 0xee, 0xdd, 0xcc, 0xbb, 0xaa], 'AA:BB:CC:DD:EE:FF', 'Hall'],
    ['setGroupName', -128, 12, 'Attic'],
    ['setLowpowerDevice', -127, 'AA:BB:CC:DD:EE:FF', 0, 0, 0, 0, 0, 0, 'AA:BB:CC:DD:EE:FF'],
  ]);
});
