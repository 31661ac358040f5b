import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceKind } from '../../core/deviceKinds';
import type { DeviceRecord } from '../../core/types/cloud';
import { bridge, joinMesh, LAMP as GATEWAY, LAMP_BYTES as ADDRESS, unit } from '../../mesh/control/fakeMesh';
import { setTransport } from '../../mesh/transport/transport';
import { store } from '../cloudHome.fixture';
import { GateWayUtil } from './GateWayUtil';

const mesh = (meshId: string) => ({ meshId, uid: `uid-${meshId}`, pwd: '', name: '' });

test.each<[string, boolean, DeviceKind, string, string[]]>([
  ['a gateway of another mesh also removes the devices of that mesh', true, 'gateway', '1002', ['AA:02']],
  ['the gateway of the current mesh keeps the devices', true, 'gateway', '1001', []],
  ['the gateway through which the phone reaches the mesh also removes the devices', false, 'gateway', '1001', ['AA:01']],
  ['a lamp removes no other device', true, 'light', '1002', []],
])('deleting %s', (_, isOnBluetooth, apperanceType, meshId, gone) => {
  joinMesh([unit({ apperanceType, meshId })]);
  setTransport(isOnBluetooth ? 'bluetooth' : 'lan');
  Object.assign(AppGlobals, { MESH_ID: '1001', HOME_MESH_LIST: [mesh('1001'), mesh('1002')] });
  store('homeDevice', { devices: [{ bdAddr: 'AA:01', homeMeshUid: 'uid-1001' }, { bdAddr: 'AA:02', homeMeshUid: 'uid-1002' }] as DeviceRecord[] });
  GateWayUtil.deleteGateWay(GATEWAY);
  expect(bridge.sent().filter(([name]) => name === 'removeDevice')).toEqual(gone.length ? [['removeDevice', gone]] : []);
});

test('a Wi-Fi gateway receives the id of its home', () => {
  joinMesh([unit({})]);
  GateWayUtil.setWifiHomeUid(GATEWAY, 'home');
  expect(bridge.sent()).toEqual([['vendorSend', ADDRESS, 0, 12, expect.arrayContaining([...Buffer.from('home')])]]);
});
