import { AppGlobals } from '../../core/AppGlobals';
import { StorageUtil } from '../control/storedNames';
import { RecordingBridge } from '../QxBleApi/recording';
import { GatewayAppProtocol } from './GatewayAppProtocol';
import { PingUtil } from './PingUtil';
import { RemoteUtil } from './RemoteUtil';
import { ScanUtil } from './ScanUtil';
import { hasLanBroker, isOnBluetooth, isOnCloud, isOnLan, isOwnLink, setTransport, type Transport } from './transport';

const bridge = RecordingBridge.install();
const everyone = [-1, -1, -1, -1];

beforeEach(() => {
  setTransport('bluetooth');
  Object.assign(PingUtil, { IS_FIRST_JOIN_MESH: false, IS_OTAING: false });
  GatewayAppProtocol.REPING_MESH = [];
  AppGlobals.AUTHORITY = 'owner';
  bridge.sent();
});

const names = () => bridge.sent().map(([name]) => name);

const TOLD = 'setDataTransmitByBLE';

test.each<[Transport, boolean, ...flags: boolean[]]>([
  ['bluetooth', true, true, true, true],
  ['cloud', false, true, false, true],
  ['lan', false, false, true, false],
  ['bluetoothBesideLan', true, false, true, true],
])('with the transport %s, the bridge sends over Bluetooth itself: %s', (transport, isOwn, ...flags) => {
  setTransport(transport);
  expect(bridge.sent().at(-1)).toEqual([TOLD, isOwn]);
  expect([RemoteUtil.IS_CONNECT_BY_BLE, RemoteUtil.SET_DATA_TRANSMIT_BY_BLE, RemoteUtil.MQTT_SET_DATA_TRANSMIT_BY_BLE]).toEqual(flags);
});

test('the phone stays in the mesh when it changes to the cloud, but leaves it for the LAN', () => {
  RemoteUtil.setDataTransmitByBLE(false);
  expect([isOnCloud(), names()]).toEqual([true, ['setPhoneVAddr', TOLD]]);
  RemoteUtil.setDataTransmitByBLE(true);
  expect([isOnBluetooth(), names()]).toEqual([true, [TOLD]]);
  setTransport('lan');
  expect(names()).toEqual(['exitNet', 'setPhoneVAddr', TOLD]);
});

test('when the phone returns to the LAN, it pings the meshes that were waiting for this', () => {
  setTransport('lan');
  RemoteUtil.setDataTransmitByBLE(true);
  expect([hasLanBroker(), isOwnLink()]).toEqual([true, true]);
  bridge.sent();
  AppGlobals.ALL_DEVICES_NUM = 51;
  GatewayAppProtocol.REPING_MESH = ['1002', '1003'];
  RemoteUtil.setDataTransmitByBLE(false);
  const ping = (meshId: string) => [['setDataTransmitMeshID', meshId], ['pingDelay', everyone, 0, 4000], ['apiGetFingerPrint'], ['setDataTransmitMeshID', '']];
  expect(bridge.sent().slice(3)).toEqual([...ping('1002'), ...ping('1003')]);
  expect([isOnLan(), GatewayAppProtocol.REPING_MESH]).toEqual([true, []]);
});

test.each([[50, 0, 0], [51, 2000, 4000], [101, 3000, 6000], [151, 5000, 10000], [200, 5000, 10000], [201, 6000, 12000]])(
  '%i devices are pinged after %i ms on the first join, and after %i ms on later ones',
  (count, first, later) => {
    PingUtil.IS_FIRST_JOIN_MESH = true;
    PingUtil.pingDataDelay(count);
    PingUtil.pingDataDelay(count);
    const pings = bridge.sent().filter(([name]) => name === 'pingDelay');
    expect(pings).toEqual([['pingDelay', everyone, 0, first], ['pingDelay', everyone, 0, later]]);
  },
);

test('a visitor sends the normal ping, and no ping is sent during a firmware upgrade', () => {
  AppGlobals.AUTHORITY = AppGlobals.VISITER;
  PingUtil.pingDataDelay(1);
  expect(bridge.sent()).toEqual([['API_clear_list'], ['pingDelay', everyone, 1, 0], ['apiGetFingerPrint']]);
  Object.assign(PingUtil, { IS_OTAING: true, IS_FIRST_JOIN_MESH: true });
  PingUtil.pingDataDelay(1);
  expect(bridge.sent()).toEqual([]);
  expect(PingUtil.IS_FIRST_JOIN_MESH).toBe(true);
});

test('a scan is stopped on the transport that it runs on', () => {
  ScanUtil.stopScan();
  expect(bridge.sent()).toEqual([['scanStopDevice']]);
  setTransport('lan');
  bridge.sent();
  ScanUtil.stopScan();
  expect(bridge.sent()).toEqual([['API_scan_discoverable_dev', false]]);
});

test('device and group names are only stored with a valid address or id', () => {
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
