import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { GroupService } from '../../cloud/services/GroupService';
import { GroupVersionService } from '../../cloud/services/GroupVersionService';
import { RhythmService } from '../../cloud/services/RhythmService';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { storeHome } from '../../core/store.fixture';
import type { ButtonDeviceTarget } from '../../core/types/vendor';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { buttonRecords } from '../../mesh/frames/buttonTable';
import { BTN_FUNC_RET, VENDOR_OP_LUMENO, vendorOpcode } from '../../mesh/frames/operations';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { setTransport } from '../../mesh/transport/transport';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import * as meshes from '../data/ServerUtil/meshes';
import { MeshUtil } from '../MeshUtil';
import { createRoom } from './createRoom';

jest.mock('../../core/feedback', () => ({ ...jest.requireActual('../../core/feedback'), toastShort: jest.fn() }));

const ok = (answer: object = {}) => Promise.resolve(answer as never);
const heard: unknown[] = [];

beforeEach(() => {
  joinMesh([unit({ group: [0, 3], isCtl: true, deviceFunction: [] })]);
  Object.assign(AppGlobals, { LATITUDE: 40, LONGITUDE: 4 });
  ConfigStore.putValue('using', '77');
  heard.length = 0;
  jest.restoreAllMocks();
  jest.mocked(toastShort).mockClear();
  jest.spyOn(events, 'emit').mockImplementation((name, payload) => void heard.push([name, payload]));
});

describe('deleting a room or group', () => {
  const forgotten: number[] = [];
  const steps = () => bridge.sent().map(call => call[0]);

  beforeEach(() => {
    forgotten.length = 0;
    storeHome('home', {
      homeDeviceUnitGroups: { deviceUnits: [{ bdAddr: LAMP, unit: 0, group: [0, 35] }] },
      homeScene: { scenes: [{ sceneId: 1, groupId: 4, items: [] }] },
    });
    jest.spyOn(DeviceUnitService, 'getDeviceUnitGroupList').mockImplementation(() => ok({ deviceUnitGroups: [] }));
    jest.spyOn(SceneService, 'getSceneList').mockImplementation(() => ok({ scenes: [] }));
    jest.spyOn(GroupService, 'getGroup').mockImplementation(() => ok({ name: 'old' }));
    jest.spyOn(GroupService, 'deleteGroup').mockImplementation(() => ok());
    jest.spyOn(SaveLocalUtil, 'deleteGroup').mockImplementation(id => void forgotten.push(Number(id)));
  });

  test.each([['by its curtains', 3], ['by a scene', 68]])('a room in use %s stays', async (_, id) => {
    await MeshUtil.deleteGroup(id);
    expect([bridge.sent(), heard]).toEqual([[], [['delete_group', 0]]]);
  });

  test('deletes an empty room with all three of its groups, and reports this at the end', async () => {
    await MeshUtil.deleteGroup(5);
    expect(bridge.sent().slice(0, 2)).toEqual([
      ['delGroupsAll', '77', AppGlobals.UNIT_MASK_ALL, 5],
      ['vendorSend', AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, 5, [58]],
    ]);
    expect(forgotten).toEqual([5, 37, 69]);
    expect(heard).toEqual([['delete_group', 1], ['create', 0]]);
  });

  test('lists that are not cached are asked for, and without them nothing is deleted', async () => {
    storeHome('home', { homeDeviceUnitGroups: '0' });
    jest.mocked(DeviceUnitService.getDeviceUnitGroupList).mockImplementation(() => ok({ deviceUnitGroups: [{ bdAddr: LAMP, unit: 0, groupId: '5' }] }));
    await MeshUtil.deleteGroup(5);
    expect(heard.splice(0)).toEqual([['delete_group', 0]]);
    jest.mocked(DeviceUnitService.getDeviceUnitGroupList).mockImplementation(() => ok({ error: 'offline' }));
    await MeshUtil.deleteGroup(5);
    expect([steps(), heard]).toEqual([[], [['loading', -1]]]);
  });

  test('changes nothing if the server rejects it, and shows the reason', async () => {
    jest.mocked(DeviceUnitService.getDeviceUnitGroupList).mockImplementation(() => ok({ deviceUnitGroups: [{ bdAddr: LAMP, unit: 0, groupId: 170 }] }));
    jest.mocked(SceneService.getSceneList).mockImplementation(() => ok({ scenes: [{ sceneId: 8, items: [{ destType: 'group', groupId: 170 }] }] }));
    jest.mocked(GroupService.deleteGroup).mockImplementation(() => ok({ error: 'locked' }));
    jest.spyOn(GroupService, 'getGroupList').mockImplementation(() => ok({ groups: [{ groupId: 170 }] }));
    await MeshUtil.deleteGroup(170);
    expect([forgotten, heard, bridge.sent()]).toEqual([[], [['loading', -1]], []]);
    expect(toastShort).toHaveBeenCalledWith('locked');
  });

  test('continues if the server has already deleted a part of the room', async () => {
    jest.mocked(GroupService.deleteGroup).mockImplementation(id => ok(id === 37 ? {} : { error: 'no such group' }));
    jest.spyOn(GroupService, 'getGroupList').mockImplementation(() => ok({ groups: [{ groupId: 6 }] }));
    await MeshUtil.deleteGroup(5);
    expect(heard).toEqual([['delete_group', 1], ['create', 0]]);
    expect(forgotten.sort()).toEqual([37, 5, 69]);
  });

  test('gives the units the settings of their room again, and removes the group\'s scenes from them', async () => {
    jest.mocked(DeviceUnitService.getDeviceUnitGroupList).mockImplementation(() => ok({ deviceUnitGroups: [{ bdAddr: LAMP, unit: 0, groupId: 170 }] }));
    const item = { destType: 'group', groupId: 170 };
    const own = { destType: 'unit', bdAddr: LAMP, unit: 0, isLevel: true, level: 40, onOff: true };
    jest.mocked(SceneService.getSceneList).mockImplementation(() => ok({ scenes: [{ sceneId: 8, items: [item] }, { sceneId: 9, items: [] }, { sceneId: 10, items: [own, item] }] }));
    jest.mocked(GroupService.getGroup).mockImplementation(id => ok(id === 170 ? { name: 'old', parentGroupId: 3 } : { transitionTime: 700, rhythmEffective: true }));
    jest.spyOn(RhythmService, 'getRhythmList').mockImplementation(() => ok({ rhythms: [{ key: 0, level: 100, temp: 0, time: '7:05' }] }));
    jest.spyOn(RhythmService, 'updateRhythm').mockImplementation(() => ok());
    jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockImplementation(() => ok({ attr: { light: { transitionTime: 3000, rhythmEffective: false } } }));
    const record = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockImplementation(() => ok());
    await MeshUtil.deleteGroup(170);
    await new Promise(setImmediate);
    expect(record.mock.calls).toEqual([[LAMP, 0, { attr: { light: { transitionTime: 700, rhythmEffective: true } } }]]);
    const calls = bridge.sent();
    expect(calls.filter(([name]) => name === 'sceneDel')).toEqual([['sceneDel', LAMP_BYTES, 0, 8, 1]]);
    expect(calls).toContainEqual(['lightDefaultTransitionTimeSet', LAMP_BYTES, 0, 700, 0]);
    expect(calls.find(([name]) => name === 'astroRegSet')).toEqual(
      ['astroRegSet', LAMP_BYTES, 0, ['{"index":0,"offsetMinute":425,"funcId":4,"funcPara":[255,255,0,0,0,0]}'], 1],
    );
  });
});

describe('group names', () => {
  test('are only sent to the bridge with all 256 versions, and missing versions are created', async () => {
    const versions = Array.from({ length: 256 }, (_, groupId) => ({ groupId, ver: groupId === 170 ? 3 : 0 }));
    jest.spyOn(GroupService, 'getGroupList').mockImplementation(() => ok({ groups: [{ groupId: 170, name: 'Desk' }] }));
    const list = jest.spyOn(GroupVersionService, 'getGroupVersionList').mockImplementation(() => ok({ groupVersions: versions.filter(({ groupId }) => groupId !== 57 && groupId < 254) }));
    const create = jest.spyOn(GroupVersionService, 'createGroupVersion').mockImplementation(() => ok());
    await MeshUtil.syncGroupsVersion(77);
    expect([bridge.sent(), create.mock.calls.map(([groupId]) => groupId)]).toEqual([[], [57, 254, 255]]);

    // The server returns no ids: 250 has failed although the two after it were created.
    list.mockImplementation(() => ok({ groupVersions: Array.from({ length: 252 }, () => ({ ver: 0 })) }));
    create.mockClear();
    await MeshUtil.syncGroupsVersion(77);
    expect(create.mock.calls.map(([groupId]) => groupId)).toEqual([249, 250, 251, 252, 253, 254, 255]);
    list.mockImplementation(() => ok({ groupVersions: versions }));
    await MeshUtil.syncGroupsVersion(77);
    expect(bridge.sent()).toEqual([['initMeshGroupNameInfo', '77', [{ groupId: 170, version: 3, name: 'Desk' }]]]);
  });

  test('a changed one gets the next version, in the cloud too', async () => {
    jest.spyOn(GroupVersionService, 'getGroupVersion').mockImplementation(() => ok({ ver: 6 }));
    const update = jest.spyOn(GroupVersionService, 'updateGroupVersion').mockImplementation(() => ok());
    await MeshUtil.updateGroupName('170', 'Desk', true);
    expect(bridge.sent().map(([name]) => name)).toEqual(['getNextGroupNameVersion', 'groupNameSetAll', 'setGroupName', 'vendorSend']);
    expect(update).toHaveBeenCalledWith(170, 7);
  });
});

describe('removing devices', () => {
  test('uses the Bluetooth link of the phone', () => {
    MeshUtil.deleteDevice(LAMP);
    expect(bridge.sent()).toEqual([['removeDevice', [LAMP]], ['deleteDevice', LAMP_BYTES, 0, 2], ['clearStoreDevice', LAMP]]);
    expect(AppGlobals.DELETE_BTADDR).toBe(LAMP);
  });

  test('selects the mesh of the device, or else the current one, when sent through a gateway', () => {
    setTransport('lan');
    bridge.sent();
    GatewayAppProtocol.REPING_MESH = [];
    Object.assign(AppGlobals, { MESH_ID: '77', MESH_PWD: '1234', USING_NAME: 'Here' });
    const mesh = jest.spyOn(meshes, 'getMeshInfo').mockReturnValue({ meshId: '', pwd: '', name: '' } as never);
    MeshUtil.deleteDevice(LAMP);
    expect(bridge.sent()[1]).toEqual(['API_set_mesh_info', '77', '1234', 'Here', true]);
    expect(GatewayAppProtocol.REPING_MESH).toEqual([]);
    mesh.mockReturnValue({ meshId: '88', pwd: '9', name: 'There' } as never);
    MeshUtil.deleteAllDevice(LAMP, 0);
    MeshUtil.deleteAllDevice(LAMP, 0);
    expect(bridge.sent()[0]).toEqual(['API_set_mesh_info', '88', '9', 'There', true]);
    expect(GatewayAppProtocol.REPING_MESH).toEqual(['88']);
  });

  test('can remove the whole home', () => {
    AppGlobals.HOME_MESH_LIST = ['1', '2'].map(meshId => ({ meshId, pwd: 'p', name: 'n', uid: '' }));
    MeshUtil.deleteHome();
    expect(bridge.sent()).toEqual([['deleteDevice', AppGlobals.BROADCAST_ADDR, 0, 0]]);
    setTransport('lan');
    bridge.sent();
    MeshUtil.deleteHome();
    expect(bridge.sent().map(call => call[1])).toEqual(['1', AppGlobals.BROADCAST_BTADDR, '2', AppGlobals.BROADCAST_BTADDR]);
    MeshUtil.deleteNet(2);
    expect(bridge.sent().map(call => call[1])).toEqual(['2', AppGlobals.BROADCAST_BTADDR]);
  });
});

describe('a button of a panel', () => {
  const target: ButtonDeviceTarget = { controlId: LAMP, index: 1, isGroup: false, apperanceType: 'light' };
  const groups = (count: number) => Array.from({ length: count }, (_, i): ButtonDeviceTarget => ({ controlId: 160 + i, index: 0, isGroup: true }));
  let keep: jest.SpyInstance;
  const write = (pid: number, targets: ButtonDeviceTarget[], button: number, func: number, para: number, isNew: boolean) =>
    MeshUtil.buttonSetting(LAMP, pid, targets, button, func, para, 'Name', isNew, true, true, false);

  beforeEach(() => {
    keep = jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockImplementation(() => ok());
  });

  const answer = (opcode: number, data: number[]) =>
    bridge.report('onVendorDataReceived', { opcode: opcode - 0x10000, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, data });

  test('is sent to the panel with a closing frame, and to the cloud once the panel accepts it', async () => {
    const isTaken = write(123, [target], 7, AppGlobals.BTN_FUNC_SCENE_TOGGLE, 9, true);
    expect(keep).not.toHaveBeenCalled();
    const [configuration, closing] = bridge.sent();
    expect([configuration.slice(0, 4), (configuration[4] as number[])[0]]).toEqual([['vendorSend', LAMP_BYTES, 0, 0x7ffa], 7]);
    expect(closing).toEqual(['vendorSend', LAMP_BYTES, 0, 0x7ffa, [255, 0]]);
    // The first is the late answer to an earlier closing frame.
    for (const status of [9, 0]) answer(BTN_FUNC_RET, [status]);
    expect(await isTaken).toBe(true);
    // the eleven-key button counts without gaps in the cloud
    expect(keep).toHaveBeenCalledWith({ homeUid: 'home', bdAddr: LAMP, index: 1, action: 'normal' }, {
      actionTime: 0, cmds: [{ function: 18, dests: [expect.objectContaining({ destType: 'scene', sceneId: 9, notAuto: false })] }],
    });
  });

  test('is recorded at the right index even if the panel is asleep', async () => {
    const record = { bdAddr: LAMP, unit: 0, group: [], cid: 32771 };
    storeHome('home', { homeDeviceUnitGroups: { deviceUnits: [record] } });
    joinMesh([]);
    const isTaken = write(123, [target], 7, AppGlobals.BTN_FUNC_ON, 3, true);
    answer(BTN_FUNC_RET, [0]);
    expect([await isTaken, keep.mock.calls]).toMatchObject([true, [[{ index: 1 }, {}]]]);
  });

  test.each<[string, number[], boolean | undefined, string[][]]>([
    ['rejected, as its closing frame always is', [9, 9], false, []],
    ['rejected for another reason', [3], false, []],
    ['not acknowledged', [], undefined, [['Operation failed']]],
  ])('isn\'t recorded if it is %s', async (_, statuses, verdict, told) => {
    jest.useFakeTimers();
    const isTaken = write(9, [target], 0, AppGlobals.BTN_FUNC_ON, 3, true);
    for (const status of statuses) answer(BTN_FUNC_RET, [status]);
    jest.runAllTimers();
    jest.useRealTimers();
    expect([await isTaken, keep.mock.calls, jest.mocked(toastShort).mock.calls]).toEqual([verdict, [], told]);
  });

  test.each<[string, number, number, string]>([
    ['one command for twenty units', AppGlobals.BTN_FUNC_ON, 3, 'Please select within 16 devices'],
    ['twenty units with a command each', AppGlobals.BTN_FUNC_CUSTOM, 3, 'Please select within 8 devices'],
    ['a scene that ends 160 others', AppGlobals.BTN_FUNC_SCENE, 1, 'Binding the current scene is not supported'],
    ['a scene that ends 160 others, recalled by its number', AppGlobals.BTN_FUNC_SCENE, 300, 'Binding the current scene is not supported'],
  ])('is rejected if it is too long for a packet: %s', async (_, func, para, advice) => {
    const item = (level: number) => ({ destType: 'unit', bdAddr: LAMP, unit: 0, onOff: true, level, temperature: 0, hue: 0 });
    const scenes = Array.from({ length: 160 }, (_scene, i) => ({ sceneId: 2 + i, items: [item(i)] }));
    storeHome('home', { homeScene: { scenes: [...scenes, { sceneId: 1, items: [item(200)] }, { sceneId: 300, items: [item(300)] }] } });
    expect(await write(9, Array.from({ length: 20 }, () => target), 0, func, para, true)).toBe(false);
    expect(jest.mocked(toastShort).mock.calls).toEqual([[advice]]);
    expect([bridge.sent(), keep.mock.calls]).toEqual([[], []]);
  });

  test.each<[string, ButtonDeviceTarget[], number, number, number[] | undefined]>([
    ['a scene', [target], 18, 12, [0, 2, 20, 0, 1, 255, 0, 0, 0, 0, 0, 0, 12, 0, 0, 0, 0, 0]],
    ['a scene of the gateway', [target], 6, 10000, [0, 2, 19, 0, 1, 255, 0, 0, 0, 0, 0, 0, 16, 39, 0, 0, 0, 0]],
    ['one lamp', [target], 1, 3, [0, 2, 7, 1, 0, ...LAMP_BYTES, 2, 0, 0, 0, 0, 0, 0]],
    ['one lamp in a loop', [target], 1, 5, [0, 2, 21, 1, 0, ...LAMP_BYTES, 2, 5, 0, 0xb8, 0x0b, 0, 0]],
    ['one curtain', [{ ...target, apperanceType: 'curtain' }], 1, 3, [0, 2, 14, 1, 0, ...LAMP_BYTES, 2, 0, 0, 0, 0, 0, 0]],
    ['six groups', groups(6), 2, 3, [0, 2, 8, 0, 1, 6, 160, 161, 162, 163, 164, 165, 0, 0, 0, 0, 0, 0]],
    ['seven groups', groups(7), 2, 3, undefined],
    ['nothing', [], 13, -1, [0, 2, 8, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0]],
    // Old panels use these numbers differently: 12 stops curtains, 16 switches them, and 17 has a value for each target.
    ...[12, 16, 17].map((func): [string, ButtonDeviceTarget[], number, number, undefined] => ['an unsupported function', [target], func, 3, undefined]),
  ])('is sent to an old panel in its own format, if supported: %s', async (_, targets, func, para, frame) => {
    const isTaken = write(9, targets, 2, func, para, false);
    if (frame) answer(vendorOpcode(VENDOR_OP_LUMENO), buttonRecords.answer.make({ unused: 0, buttons: [] }));
    expect(await isTaken).toBe(!!frame);
    expect(bridge.sent()).toEqual(frame ? [['vendorSend', LAMP_BYTES, 0, 5, frame]] : []);
    // Settings for which there is no frame are not recorded either.
    expect(keep.mock.calls.map(([, record]) => record)).toMatchObject(frame ? [{ name: 'Name', cmds: [{ function: func }] }] : []);
  });
});

test('creating a room changes nothing in another home that the user has switched to meanwhile', async () => {
  jest.spyOn(GroupService, 'createGroup').mockImplementation(() => {
    AppGlobals.UUID = 'other';
    return ok({ groupId: 6 });
  });
  const update = jest.spyOn(GroupService, 'updateGroup').mockImplementation(() => ok());
  await createRoom('Study');
  expect([update.mock.calls, heard]).toEqual([[], []]);
});

test('a new room is shown at once, but the mesh gets its name only after the server has created all its groups', async () => {
  const steps: unknown[] = [];
  const note = () => steps.push(...heard.splice(0).map(() => 'shown'), ...bridge.sent().filter(([call]) => call === 'groupNameSetAll').map(([, id]) => `name ${id}`));
  bridge.sent();
  jest.spyOn(GroupService, 'createGroup').mockImplementation(({ groupId = 6 }) => {
    note();
    steps.push(`face ${groupId}`);
    return ok({ groupId });
  });
  jest.spyOn(GroupService, 'updateGroup').mockImplementation(() => ok());
  jest.spyOn(GroupVersionService, 'getGroupVersion').mockImplementation(() => ok({ error: 'unknown' }));
  await createRoom('Study');
  note();
  expect(steps).toEqual(['face 6', 'shown', 'face 38', 'shown', 'face 70', 'shown', 'name 6', 'name 38', 'name 70']);
});

test('a new room takes no lamps from other rooms, even if all ids of its kind are used', async () => {
  jest.spyOn(GroupService, 'createGroup').mockImplementation(({ groupId = 40 }) => ok({ groupId }));
  jest.spyOn(GroupService, 'updateGroup').mockImplementation(() => ok());
  jest.spyOn(GroupVersionService, 'getGroupVersion').mockImplementation(() => ok({ error: 'unknown' }));
  await createRoom('Study');
  expect(bridge.sent().filter(([call]) => call === 'delGroupsAll').map(call => call.at(-1))).toEqual([40]);
});
