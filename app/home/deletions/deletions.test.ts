import { GroupService } from '../../cloud/services/GroupService';
import { homeKitDevices } from '../../commands/homeKitDevices';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import type { SceneItem, SceneRecord } from '../../core/types/cloud';
import type { BridgeDevice } from '../../core/types/mesh';
import { bridge, joinMesh, LAMP, unit } from '../../mesh/control/fakeMesh';
import { openCloudHome, settled, store, type CloudHomeFixture } from '../cloudHome.fixture';
import { deleteDeviceRecords } from '../configuration/batchRemoval';
import { deleteGroup } from '../configuration/configurationGroups';
import { removeDevice } from '../configuration/deviceRemoval';
import { gatewayScenes } from '../scenes/AdvanceSceneUtil';
import { deletePlainScene } from '../scenes/plainScenes';
import { addScene } from '../scenes/sceneStoring';
import { clearReusedGroupIds, clearReusedSceneId } from './cleanUp';
import { pendingDeletions } from './pendingDeletions';
import { sendPendingDeletions } from './sendPendingDeletions';

const scene: SceneRecord = {
  sceneId: 7, name: 'Evening', icon: 0, sort: 0, quick: false, groupId: 0, items: [{ destType: 'unit', bdAddr: LAMP, unit: 0 } as SceneItem],
};

let at: CloudHomeFixture;
beforeEach(async () => {
  at = await openCloudHome();
  joinMesh([]);
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', ALL_DEVICES: [] });
  at.home.scenes.push(structuredClone(scene));
  store('homeScene', { scenes: [structuredClone(scene)] });
  pendingDeletions.settle('lakeside', ...pendingDeletions.read('lakeside'));
  await deletePlainScene(scene);
  await settled();
  bridge.sent();
});
afterEach(() => at.close());

/** Gives the lamp power again. Returns the deletions of scenes that it receives. */
async function comeBack(): Promise<unknown[]> {
  joinMesh([unit({})]);
  const device = { btAddrStr: LAMP, vAddr: [0, 0, 0, 1], unitInfoList: [{ groupList: [0] }] } as unknown as BridgeDevice;
  Object.assign(AppGlobals, { UUID: 'lakeside', ALL_DEVICES: [device] });
  const finishing = sendPendingDeletions();
  await settled();
  const told = bridge.sent().filter(([name]) => name === 'sceneDel').map(([, , unitIndex, sceneId]) => [unitIndex, sceneId]);
  bridge.report('onSceneRegDeleteStatus', { status: 0, srcType: 2, addr: LAMP.split(':').reverse().map(byte => parseInt(byte, 16)), unitIndex: 0 });
  if (told.length) await finishing;
  return told;
}

test.each<[string, Partial<SceneRecord> | undefined, boolean, number]>([
  ['deletes it', undefined, true, 0],
  ['deletes it even if a new scene without the lamp has its id', { items: [{ destType: 'unit', bdAddr: 'AA:02', unit: 0 } as SceneItem] }, true, 0],
  ['keeps it until the members of the new scene are known', { items: [] }, false, 1],
  ['keeps its part of a new scene with the same id', {}, false, 0],
])('a lamp that had no power when its scene was deleted %s', async (_, next, isTold, left) => {
  if (next) at.home.scenes.push({ ...structuredClone(scene), ...next });
  expect(await comeBack()).toEqual(isTold ? [[AppGlobals.UNIT_MASK_ALL, 7]] : []);
  expect(pendingDeletions.read('lakeside')).toHaveLength(left);
});

test('the deletion of a group is kept for a lamp that goes offline again before it was sent', async () => {
  pendingDeletions.settle('lakeside', ...pendingDeletions.read('lakeside'));
  joinMesh([unit({})]);
  const device = { btAddrStr: LAMP, vAddr: [0, 0, 0, 1], unitInfoList: [{ groupList: [0, 300] }] } as unknown as BridgeDevice;
  Object.assign(AppGlobals, { UUID: 'lakeside', ALL_DEVICES: [device] });
  pendingDeletions.note('lakeside', { bdAddr: LAMP, groupId: 300 });
  const finishing = sendPendingDeletions();
  AppGlobals.ALL_DEVICES = [];
  await finishing;
  expect(pendingDeletions.read('lakeside')).toHaveLength(1);
});

test('what is deleted leaves HomeKit, which would otherwise show the next scene or group with the same id', async () => {
  let shown: string[] | undefined = ['A1', 'AA', `${LAMP.replaceAll(':', '')}01`, 'AABBCC00000200', 'scene_7', 'scene_8'];
  jest.spyOn(homeKitDevices, 'change').mockImplementation(async edit => (shown = edit(shown!)));
  jest.spyOn(gatewayScenes, 'change').mockResolvedValue(undefined);
  AppGlobals.HOMEKIT_IP = '192.168.1.2';
  await deletePlainScene(scene);
  store('homeGroup', { groups: [{ groupId: 170, name: 'Desk' } as never] });
  at.home.groups.push({ groupId: 170, name: 'Desk' } as never);
  await deleteGroup(170);
  at.home.devices.push({ bdAddr: LAMP } as never);
  removeDevice(LAMP, false);
  await deleteDeviceRecords(['AA:BB:CC:00:00:02']);
  await settled();
  AppGlobals.HOMEKIT_IP = '';
  expect(shown).toEqual(['A1', 'scene_8']);
});

test.each([['stays in the home', 'lakeside'], ['switches homes before the server answers', 'hillcrest']])('a deleted group is noted for all its lamps when the user %s', async (_, next) => {
  pendingDeletions.settle('lakeside', ...pendingDeletions.read('lakeside'));
  const theirs = 'AA:BB:CC:00:00:02';
  at.home.groups.push({ groupId: 170, name: 'Desk' } as never);
  at.home.unitGroups.push(...[LAMP, theirs].map(bdAddr => ({ bdAddr, unit: 0, groupId: 170 }) as never));
  store('homeGroup', { groups: [{ groupId: 170, name: 'Desk' } as never] });
  // The other lamp was added to the group on another phone.
  store('homeDeviceUnitGroups', { deviceUnits: [{ bdAddr: LAMP, unit: 0, group: [170] }] } as never);
  ConfigStore.putValue('using', '1001');
  const send = GroupService.deleteGroup;
  jest.spyOn(GroupService, 'deleteGroup').mockImplementationOnce(id => {
    const reply = send(id);
    AppGlobals.UUID = next;
    return reply;
  });
  await deleteGroup(170);
  expect(pendingDeletions.read('lakeside')).toEqual([LAMP, theirs].map(bdAddr => ({ bdAddr, groupId: 170 })));
  expect(bridge.sent().some(([name]) => name === 'delGroupsAll')).toBe(next === 'lakeside');
});

test('a lamp that another phone adds to the new group meanwhile isn\'t removed from it', async () => {
  const lamps = [LAMP, 'AA:BB:CC:00:00:02'];
  pendingDeletions.settle('lakeside', ...pendingDeletions.read('lakeside'));
  joinMesh(lamps.map(controlId => unit({ controlId })));
  at.home.groups.push({ groupId: 170, name: 'Desk' } as never);
  at.home.unitGroups.push({ bdAddr: 'AA:02', unit: 0, groupId: 170 } as never);
  store('homeDeviceUnitGroups', { deviceUnits: [] });
  const devices = lamps.map(btAddrStr => ({ btAddrStr, vAddr: [0, 0, 0, 1], unitInfoList: [{ groupList: [0, 170] }] }));
  Object.assign(AppGlobals, { UUID: 'lakeside', ALL_DEVICES: devices });
  pendingDeletions.note('lakeside', ...lamps.map(bdAddr => ({ bdAddr, groupId: 170 })));
  const finishing = sendPendingDeletions();
  const told = () => bridge.sent().filter(([name]) => name === 'delGroups').length;
  while (!told()) await new Promise(resolve => setTimeout(resolve, 5));
  store('homeDeviceUnitGroups', { deviceUnits: [{ bdAddr: lamps[1], unit: 0, group: [170] }] } as never);
  bridge.report('onGroupStatus', { status: 0, deviceBean: { btAddrStr: LAMP, unitInfoList: [{ groupList: [0] }] } } as never);
  await finishing;
  expect([told(), pendingDeletions.read('lakeside').map(({ bdAddr }) => bdAddr)]).toEqual([0, [lamps[1]]]);
});

describe('many lamps that were offline while scenes and groups were created', () => {
  const lamp = (id: number) => `AA:BB:CC:00:${[id >> 8, id & 255].map(byte => byte.toString(16).padStart(2, '0').toUpperCase()).join(':')}`;
  const kept = () => Math.max(...(['forgettings', 'missedNumbers'] as const).map(name => String(ConfigStore.getValue(homeKey('lakeside', name))).length));
  /** Each is in the room that `roomOf` says. */
  const comeBackInto = (count: number, roomOf: (id: number) => number) => {
    AppGlobals.ALL_DEVICES = Array.from({ length: count }, (_, id) => ({ btAddrStr: lamp(id), vAddr: [0, 0, 0, 1], unitInfoList: [{ groupList: [0, roomOf(id)] }] })) as never;
  };

  async function miss(count: number, numbers: number): Promise<void> {
    Object.assign(AppGlobals, { UUID: 'lakeside', ALL_DEVICES: [] });
    Object.assign(at.home, { scenes: [], buttons: [], sensors: [] });
    store('forgettings', undefined);
    store('homeDevice', { devices: Array.from({ length: count }, (_, id) => ({ bdAddr: lamp(id), pid: 9, cid: 32771 })) } as never);
    for (let id = 1; id <= numbers; id++) {
      void clearReusedSceneId(id);
      clearReusedGroupIds(id);
    }
    await settled();
    bridge.sent();
  }

  test('need little storage, and one command for each id reaches them all later', async () => {
    await miss(1000, 30);
    expect(kept()).toBeLessThan(50_000);
    comeBackInto(1000, () => 40);
    await sendPendingDeletions();
    expect(bridge.sent()).toHaveLength(30);
    expect(kept()).toBeLessThan(50);
  }, 20_000);

  test('need little storage even while the scenes have no members yet', async () => {
    await miss(1000, 30);
    at.home.scenes = Array.from({ length: 30 }, (_, id) => ({ ...scene, sceneId: id + 1, items: [] }));
    comeBackInto(1000, () => 40);
    await sendPendingDeletions();
    expect([kept() < 50_000, bridge.sent()]).toEqual([true, []]);
  }, 20_000);

  test('get no commands in another mesh, but all of them when the phone is back in theirs', async () => {
    await miss(100, 30);
    // One of the lamps belongs to the first scene, so the others are told individually.
    at.home.scenes = [{ ...scene, sceneId: 1, items: [{ destType: 'unit', bdAddr: lamp(0), unit: 0 } as SceneItem] }];
    comeBackInto(100, () => 40);
    const finishing = sendPendingDeletions();
    while (!bridge.sent().length) await new Promise(resolve => setTimeout(resolve, 10));
    Object.assign(AppGlobals, { MESH_ID: '1002', ALL_DEVICES: [] });
    bridge.sent();
    await finishing;
    expect([bridge.sent(), kept() < 10_000]).toEqual([[], true]);
    AppGlobals.MESH_ID = '1001';
    comeBackInto(100, () => 40);
    await sendPendingDeletions();
    expect(bridge.sent().map(([, , , sceneId]) => sceneId)).toEqual(Array.from({ length: 29 }, (_, id) => id + 2));
  }, 20_000);

  test('keep a new scene with a member that the phone doesn\'t see yet, and only other rooms delete it', async () => {
    await miss(30, 1);
    const member = 'AA:00:00:00:00:01';
    at.home.scenes = [{ ...scene, sceneId: 1, items: [{ destType: 'unit', bdAddr: member, unit: 0 } as SceneItem] }];
    at.home.unitGroups.push({ bdAddr: member, unit: 0, groupId: 3 } as never);
    comeBackInto(30, id => (id < 28 ? 2 : 3));
    void sendPendingDeletions();
    await settled();
    await new Promise(resolve => setTimeout(resolve, 300));
    expect(bridge.sent().map(([name, ...values]) => [name, name === 'sceneDelGroup' ? values : (values[0] as number[])[0]]))
      .toEqual([['sceneDelGroup', [1, 2]], ['sceneDel', 28], ['sceneDel', 29]]);
  });
});

test('a lamp that was just added to a new scene isn\'t told to delete it', async () => {
  joinMesh([unit({})]);
  Object.assign(AppGlobals, { UUID: 'lakeside', ALL_DEVICES: [{ btAddrStr: LAMP, vAddr: [0, 0, 0, 1], unitInfoList: [{ groupList: [0] }] }] });
  at.home.scenes.push({ ...structuredClone(scene), items: [{ destType: 'unit', bdAddr: 'AA:02', unit: 0 } as SceneItem] });
  addScene(LAMP, 0, 7, 0, 0);
  bridge.sent();
  await sendPendingDeletions();
  expect([bridge.sent(), pendingDeletions.read('lakeside')]).toEqual([[], []]);
});
