import { AppGlobals } from '../core/AppGlobals';
import { ConfigStore, homeKey } from '../core/ConfigStore';
import type { DeviceUnit, DeviceUnitGroup, GroupRecord } from '../core/types/cloud';
import type { DeviceUnitRecord } from '../core/types/mesh';
import { type CloudHomeFixture, openCloudHome, settled, store } from '../home/cloudHome.fixture';
import { hideSwitchLoad, removeDevice, removeGroup } from '../home/configuration/deviceRemoval';
import { saveOrder } from '../home/data/displayOrder';
import { ServerUtil } from '../home/data/ServerUtil';
import { HttpUtil } from '../home/HttpUtil';
import { QuickSceneUtil } from '../home/lists/QuickSceneUtil';
import { RoomDataUtil } from '../home/lists/RoomDataUtil';
import { AdvanceSceneUtil } from '../home/scenes/AdvanceSceneUtil';
import { findHomeGateway } from '../home/transports/storedHome';
import { loadProducts } from '../mesh/devices/PidCidCache';
import { RecordingBridge } from '../mesh/QxBleApi/recording';
import { AirSystemService } from './services/AirSystemService';

const LAMP = 'AA:BB:CC:00:00:01';
const GATEWAY = 'AA:BB:CC:00:00:0F';
const COMPANY = 32771;
const OTHER = 'hillcrest';

const suffixes = [
  'homeGroup', 'homeDeviceUnitGroups', 'homeDeviceUnit', 'homeDevice', 'homeScene', 'homeRhythm', 'homeAirSystem', 'homeAirSystemDevices',
  'meshAdvanceSceneDetail', 'meshAdvanceSceneSimple', 'homeKitBtAddr', 'wifiBtAddr',
] as const;

let at: CloudHomeFixture;
const send = globalThis.fetch;

beforeEach(async () => {
  at = await openCloudHome();
  RecordingBridge.install();
  loadProducts([{ productId: 60, companyId: COMPANY, deviceType: '1280', functions: [], attributes: { gatewayType: 'homekit' } }]);
  const device = { bdAddr: LAMP, name: '', appId: 1, pid: 0, cid: 0, units: 1, version: '1', meshId: '1001', homeMeshUid: '' };
  const unit = { bdAddr: LAMP, unit: 0, name: 'Lamp', appearanceType: 'light', attr: { light: { rhythmEffective: true } }, sort: 1, visible: true, quick: true, pid: 0, cid: 0, appId: 0 } as DeviceUnit;
  Object.assign(at.home, {
    devices: [device], units: [unit], unitGroups: [{ bdAddr: LAMP, unit: 0, groupId: 5 }] as DeviceUnitGroup[],
    groups: Array.from({ length: 91 }, (_, i) => ({ groupId: 160 + i, groupType: 'groupGroupType', name: '', quick: true }) as GroupRecord),
    gateways: [{ bdAddr: GATEWAY, ip: '192.168.1.9', version: '', online: true }],
    airSystems: [{ uid: 'a', index: 1, systemType: 'air', name: 'Unit' }], advanceSceneDetail: '{}', advanceSceneSimple: '{}',
  });
  for (const suffix of ['homeGroup', 'homeDeviceUnit', 'homeDeviceUnitGroups', 'homeDevice'] as const) store(suffix, undefined);
  Object.assign(AppGlobals, { HOMEKIT_IP: '', HOMEKIT_BTADDR: '', MESH_UID: '', HOME_MESH_LIST: [], ALL_DEVICES_UNITS: [{ controlId: LAMP, index: 0, name: 'Lamp', group: [5], pid: 0, cid: 0 }] as unknown as DeviceUnitRecord[] });
});
afterEach(async () => {
  globalThis.fetch = send;
  await at.close();
});

/** All data of the home that the user has switched to. */
const held = () => {
  const { UUID, MESH_ID, MESH_UID, HOMEKIT_IP, HOMEKIT_BTADDR, WIFI_GATE_WAY_BTADDR, HOME_MESH_LIST } = AppGlobals;
  return [UUID, MESH_ID, MESH_UID, HOMEKIT_IP, HOMEKIT_BTADDR, WIFI_GATE_WAY_BTADDR, HOME_MESH_LIST, ConfigStore.getValue('meshUid'), ...suffixes.map(suffix => ConfigStore.getValue(homeKey(OTHER, suffix)))];
};

test.each<[string, () => unknown]>([
  ['the units and their rooms', () => ServerUtil.loadHomeUnits({})],
  ['air systems', () => ServerUtil.loadHomeAirSystems()],
  ['the id of the mesh', () => ServerUtil.getMeshUid()],
  ['a new firmware', () => ServerUtil.getDeviceVersion(LAMP, '2')],
  ['the gateways\' addresses', () => ServerUtil.getIpByServerByProvider()],
  ['the bound gateway', () => ServerUtil.getGateWayBtAddr([{ bdAddr: GATEWAY, pid: 60, cid: COMPANY } as never], 0)],
  ['the gateway that the broker knows', () => ServerUtil.getHomeKitBtAddrByProvider([{ bdAddr: GATEWAY }], 0)],
  ['the home\'s gateway', () => findHomeGateway('lakeside')],
  ['binding a gateway', () => HttpUtil.bindGateWay(GATEWAY)],
  ['groups without units', () => ServerUtil.deleteGroupNoDevice()],
  ['a new room', () => HttpUtil.postGroupInfo(20, 'Attic')],
  ['areas', () => RoomDataUtil.loadAreas()],
  ['a climate panel', () => RoomDataUtil.addAirHvac(LAMP, 'Panel', [1], 122, COMPANY)],
  ['a unit of a climate panel', () => RoomDataUtil.addAirHvacUnit(LAMP, 7)],
  ['deleted air units', () => AirSystemService.syncDevices([], 'air')],
  ['tiles', () => QuickSceneUtil.showShortcuts([])],
  ['an unpinned tile', () => QuickSceneUtil.deleteQuick(160, 0, true)],
  ['dynamic scenes', () => AdvanceSceneUtil.getOldData()],
  ['a copy of changed scenes', () => AdvanceSceneUtil.syncMeshAdvanceSceneDetail('{}')],
  ['a hidden load', () => hideSwitchLoad(LAMP, 0)],
  ['a deleted device', () => removeDevice(LAMP, false)],
  ['a deleted group', () => removeGroup(160)],
  ['a new order', () => saveOrder([{ isGroup: true, controlId: 160, index: 0 }])],
])('%s: answers that arrive after the user has switched homes don\'t change the new home', async (_, step) => {
  for (const last of [1, 2, 3, 4]) {
    Object.assign(AppGlobals, { UUID: 'lakeside', MESH_ID: '1001' });
    let answers = 0;
    let before: unknown[] = [];
    globalThis.fetch = async (...request) => {
      const response = await send(...request);
      if (++answers === last) {
        Object.assign(AppGlobals, { UUID: OTHER, MESH_ID: '1002', MESH_UID: '', HOMEKIT_IP: '', HOMEKIT_BTADDR: '', HOME_MESH_LIST: [] });
        before = held();
        at.installation.log.length = 0;
      }
      return response;
    };
    await step();
    await settled();
    if (answers < last) break;
    expect([last, held()]).toEqual([last, before]);
    const written = at.installation.log.filter(({ what, details }) => !what.startsWith('GET') && `${what}${JSON.stringify(details)}`.includes(OTHER));
    expect([last, written.map(({ what }) => what)]).toEqual([last, []]);
  }
});
