import { gateWayGet } from '../../cloud/HttpUtil/gateway';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceRecord } from '../../core/types/cloud';
import type { BridgeDevice, DeviceUnitRecord } from '../../core/types/mesh';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { AreaUtil } from '../../mesh/transport/AreaUtil';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { ControlUtil } from '../../mesh/transport/gatewayFirmware';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { MeshUtil } from '../MeshUtil';
import { closeHome, leaveAccount, loseHome } from './leaveAccount';

RecordingBridge.install();

const GATEWAY = 'AA:00:00:00:00:01';

const ofMesh = () => ({
  devices: [AppGlobals.ALL_DEVICES, AppGlobals.ALL_DEVICES_UNITS, AppGlobals.ALL_DEVICES_NUM],
  pings: [PingUtil.IS_PING_SINGLE, PingUtil.IS_OTAING, GatewayAppProtocol.REPING_MESH, GatewayAppProtocol.MESH_NUMBER],
  work: [AppGlobals.DELETE_ALL_BTADDR, AppGlobals.ADD_ALL_ROOM_ID, PingUtil.CHANGE_PID_MAC],
  firmware: [AppGlobals.IS_OTA, AppGlobals.OTA_DATA, DeviceFunctionTable.IS_SYNC_CONTROL],
});

const ofHome = () => ({
  gateway: [AppGlobals.HOMEKIT_IP, RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY, ControlUtil.GATE_WAY_VERSION_BTADDR],
  /** True if one command for many devices is supported. */
  isNew: ControlUtil.gateWayDeviceFunction(),
});

const [freshMesh, freshHome] = structuredClone([ofMesh(), ofHome()] as const);

/** Sets the state of a home with an old gateway, with everything in use. */
function live(): void {
  Object.assign(AppGlobals, {
    UUID: 'home', MESH_ID: '1001', MESH_DEMO: 0, JOIN_MESH: 1, HOMEKIT_IP: '10.0.0.5', HOMEKIT_BTADDR: GATEWAY, IS_OTA: true,
    ALL_DEVICES: [{} as BridgeDevice], ALL_DEVICES_UNITS: [{} as DeviceUnitRecord], ALL_DEVICES_NUM: 1, ADD_ALL_ROOM_ID: 3,
    OTA_DATA: [{ appId: 1, versionMajor: 1, versionMinor: 0 }],
  });
  // Filled in place, as the app does: a shared list would keep its content after a reset.
  AppGlobals.DELETE_ALL_BTADDR.push(GATEWAY);
  PingUtil.CHANGE_PID_MAC.push({ btAddr: GATEWAY, pid: 1, isFlag: false });
  GatewayAppProtocol.REPING_MESH.push('1001');
  GatewayAppProtocol.MESH_NUMBER.push({ meshId: '1001', meshNum: 1, num: 0 });
  Object.assign(PingUtil, { IS_PING_SINGLE: true, IS_OTAING: true });
  DeviceFunctionTable.IS_SYNC_CONTROL = false;
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  ControlUtil.getGatewayVersion({ devices: [{ bdAddr: GATEWAY, version: '61961 1.0' } as DeviceRecord] }, GATEWAY);
}

beforeAll(() => DeviceFunctionTable.load([{
  appid: 61961, function: DeviceFunctionTable.ONE_CMD_MULTI_DEVICES, startVersionMajor: 2, startVersionMinor: 0, endVersionMajor: 255, endVersionMinor: 255,
}]));
beforeEach(live);

test.each<[string, () => void]>([
  ['goes to another home', closeHome],
  ['enters a home', () => void MeshUtil.joinMeshSyncData()],
  ['loses access to a home', loseHome],
  ['logs out', leaveAccount],
])('no state of the previous home is left when the user %s', (_, leave) => {
  expect(ofHome().isNew).toBe(false);
  leave();
  expect([ofMesh(), ofHome()]).toEqual([freshMesh, freshHome]);
  // A gateway that isn't in the next home's list says nothing about that home.
  ControlUtil.getGatewayVersion({ devices: [] }, GATEWAY);
  expect(ofHome()).toEqual(freshHome);
});

test('switching areas resets the devices but keeps the gateway, and choosing the same area resets nothing', () => {
  const before = structuredClone([ofMesh(), ofHome()]);
  AreaUtil.switchArea('1001', '1', 'Home', 'uid', true);
  expect([ofMesh(), ofHome()]).toEqual(before);
  AreaUtil.switchArea('1002', '2', 'Attic', 'uid', true);
  expect([ofMesh(), ofHome()]).toEqual([freshMesh, before[1]]);
});

test('a late answer of the previous home\'s gateway says nothing about the next home', async () => {
  let answer: (response: Response) => void;
  const fetched = jest.spyOn(globalThis, 'fetch').mockReturnValue(new Promise(resolve => (answer = resolve)));
  const asked = gateWayGet('http://10.0.0.5:9090/scene/config');
  closeHome();
  AppGlobals.UUID = 'next';
  answer!(new Response('{}'));
  await asked;
  expect(RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY).toBe(false);
  fetched.mockRestore();
});
