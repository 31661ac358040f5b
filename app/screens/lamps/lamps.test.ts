import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { storeHome } from '../../core/store.fixture';
import type { CloudReply, SceneRecord } from '../../core/types/cloud';
import { bridge, LAMP, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { makeUnitTarget } from '../../mesh/frames/buttonTable';
import { VENDOR_OP_WELMORA } from '../../mesh/frames/operations';
import type { ScheduleEntry } from '../../mesh/QxBleApi/events';
import { openSetting } from '../setting.fixture';
import { EditIngScene } from './EditIngScene/EditIngScene';
import { EditIngTimer } from './EditIngTimer/EditIngTimer';
import { MusicaLightControl } from './MusicaLightControl/MusicaLightControl';

jest.useFakeTimers();
beforeEach(() => {
  const silent = { error: 'silent' } as const;
  jest.spyOn(SceneService, 'getSceneList').mockResolvedValue(silent);
  jest.spyOn(DeviceButtonService, 'getDeviceButtonList').mockResolvedValue(silent);
  jest.spyOn(DeviceSensorService, 'getSensorList').mockResolvedValue(silent);
});
afterEach(() => void jest.runOnlyPendingTimers());

const empty: ScheduleEntry = {
  scheduleType: 0, controlTargetType: 0, controlTarget: [0, 0, 0, 0, 0, 0, 0], action: 0, onoff: 0, dayOfWeek: 0, hour: 0, minute: 0, actionPara: 0, actionTransitionTime: 0,
};
const timer = { ...empty, scheduleType: 3, controlTargetType: 2, controlTarget: [255, 0, 0, 0, 0, 0, 0], action: 4, onoff: 1, dayOfWeek: 127, hour: 7, minute: 5 };
const bonfire = { ...timer, actionPara: 2, actionTransitionTime: 1 };
const tell = (part: number, ...scheduleList: ScheduleEntry[]) => bridge.report('onScheduleList', { part, scheduleList });
/** A timer that a socket keeps for itself. */
const own = { ...timer, controlTargetType: 3, controlTarget: makeUnitTarget('11:22:33:44:55:66', 0), action: 2 };
const free = { taken: [], keepersOf: () => [] };
const data = [{ sceneId: 302, name: 'Bonfire' }, { sceneId: 17, name: 'Party' }];

describe('timers of the whole mesh', () => {
  test('are listed if they start a scene, and a new one needs a slot that no device uses', async () => {
    const { page, pass, toast, visited } = await openSetting(MusicaLightControl, { name: 'Lamp' });
    page.focus();
    tell(0, bonfire, { ...timer, actionPara: 2 });
    page.addTimer();
    expect([page.schedule.all.get(), toast(), visited]).toEqual([undefined, 'Currently, up to 20 timings are supported', []]);
    tell(1, empty, { ...timer, action: 2 });
    // Another device has a timer of its own in the third slot.
    tell(0, bonfire, empty, { ...timer, action: 1 });
    await pass(50);
    expect(page.schedule.all.get()!.map(one => [one.id, page.nameOf(one)])).toEqual([[0, 'Bonfire'], [1, '']]);
    expect(page.schedule.slots.taken.toSorted((one, other) => one - other)).toEqual([0, 1, 2, 11]);
    tell(0, ...Array<ScheduleEntry>(10).fill(bonfire));
    await pass(50);
    expect(page.schedule.hasRoom).toBe(true);
    tell(1, ...Array<ScheduleEntry>(10).fill(bonfire));
    await pass(50);
    expect(page.schedule.hasRoom).toBe(false);
  });

  test.each([['a scene of the lamp', 302, bonfire, [2, 1]], ['a scene of the home', 17, { ...timer, actionPara: 17 }, [17, 0]]])('start %s, and are saved once the lamp reports them', async (_, sceneId, slot, scene) => {
    const { page, pass, toast, visited } = await openSetting(EditIngTimer, { router: 0, schedule: { ...free, taken: [0] }, hour: 7, minute: 5, sceneId: -1, data });
    await page.save();
    expect([toast(), bridge.sent()]).toEqual(['Please choose', []]);
    page.change({ sceneId });
    void page.save();
    // Another phone has filled the next slot meanwhile.
    tell(0, empty, timer, empty);
    await pass();
    expect(bridge.sent()[1]).toEqual(['scheduleSet', AppGlobals.BROADCAST_ADDR, 0, 2, 1, 3, 127, 7, 5, 2, [255, 0, 0, 0, 0, 0, 0], 4, ...scene, 1]);
    tell(0, slot, timer, empty);
    await pass();
    expect(visited).toEqual([]);
    tell(0, empty, timer, slot);
    await pass();
    expect([toast(), visited]).toEqual(['Successful operation', ['back']]);
  });

  test.each([
    ['the same slot if the lamp has stored it without answering', bonfire, 0],
    ['another slot if another phone has filled the first one', { ...bonfire, hour: 8 }, 1],
  ])('are retried in %s', async (_, stored, slot) => {
    const { page, pass, toast } = await openSetting(EditIngTimer, { router: 0, schedule: free, hour: 7, minute: 5, sceneId: 302, data });
    void page.save();
    tell(0, empty, empty);
    await pass(5000);
    expect(toast()).toBe('Operation failed');
    void page.save();
    tell(0, stored, empty);
    await pass();
    expect(bridge.sent().flatMap(([name, , , id]) => (name === 'scheduleSet' ? [id] : []))).toEqual([0, slot]);
  });

  test('never overwrite a timer that a socket has stored for itself, even in the same slot', async () => {
    const { page, pass } = await openSetting(MusicaLightControl, { name: 'Lamp' }, { JOIN_MESH: 1 });
    AppGlobals.ALL_DEVICES_UNITS = [unit({}), unit({ controlId: '11:22:33:44:55:66' })];
    const navigate = jest.spyOn(page.navigation, 'navigate');
    page.focus();
    tell(0, bonfire);
    tell(1);
    await pass(50);
    page.openTimer(page.schedule.all.get()![0]);
    page.addTimer();
    // The socket answers while the user chooses the time.
    tell(0, own, own);
    await pass(50);
    const [[, changed], [, added]] = navigate.mock.calls as unknown as [string, ConstructorParameters<typeof EditIngTimer>[0]][];
    const { page: editor } = await openSetting(EditIngTimer, changed);
    AppGlobals.ALL_DEVICES_UNITS = [unit({}), unit({ controlId: '11:22:33:44:55:66' })];
    void editor.remove();
    page.schedule.toggle(page.schedule.all.get()![0]);
    expect(bridge.sent().filter(([name]) => name !== 'scheduleGet')).toEqual([['scheduleDel', LAMP_BYTES, 0, 0, 1], ['scheduleOnoff', LAMP_BYTES, 0, 0, 0, 1]]);

    const { page: another } = await openSetting(EditIngTimer, added);
    another.change({ sceneId: 302 });
    void another.save();
    tell(0, empty, empty, empty);
    await pass();
    expect(bridge.sent().find(([name]) => name === 'scheduleSet')?.slice(1, 4)).toEqual([AppGlobals.BROADCAST_ADDR, 0, 2]);
  });

  test('keep the scene of another lamp when their time is changed, but need a new one if it was deleted', async () => {
    const scene = { sceneId: 44, name: 'Reading', icon: 0, sort: 0, quick: false, groupId: 0, items: [] };
    storeHome('home', { homeScene: { scenes: [scene] } });
    const { page, pass, toast } = await openSetting(EditIngTimer, { router: 1, timerId: 3, schedule: free, hour: 7, minute: 5, sceneId: 44, data });
    page.change({ hour: 8 });
    void page.save();
    await pass();
    expect(bridge.sent()[0]).toEqual(expect.arrayContaining(['scheduleSet', 3, 8, 44]));
    storeHome('home', { homeScene: { scenes: [] } });
    await page.save();
    expect([toast(), bridge.sent()]).toEqual(['Please choose', []]);
    page.change({ sceneId: 302 });
    void page.save();
    expect(bridge.sent()[0]).toEqual(expect.arrayContaining(['scheduleSet', 3, 8, 2]));
  });
});

test('a volume that the lamp rejects is reset to the old one', async () => {
  const { page, answer, toast } = await openSetting(MusicaLightControl, { name: 'Lamp' });
  const say = (...data: number[]) => answer(data, LAMP_BYTES, VENDOR_OP_WELMORA);
  await answer([5, 254, 90], [1, 2, 3, 4, 5, 6], VENDOR_OP_WELMORA);
  expect(page.state.volume).toBeUndefined();
  await say(5, -2, 30);
  void page.setVolume(40);
  expect(page.state.volume).toBe(40);
  const hear = (...data: number[]) => events.emit('welmora_setting', { opcode: 0, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, data: [5, ...data] });
  hear(254, 30);
  expect(page.state.volume).toBe(40);
  await say(5, 3);
  expect([page.state.volume, toast()]).toEqual([30, 'Operation failed']);
  // Set on another phone.
  hear(254, 80);
  expect(page.state.volume).toBe(80);
  hear(0);
  await say(5, 254, 20);
  expect(page.state.volume).toBe(20);
});

test('a scene that the server rejects halfway is not created twice, and is deleted when the user leaves', async () => {
  const create = jest.spyOn(SceneService, 'createScene').mockResolvedValue({ sceneId: 9 } as CloudReply<SceneRecord>);
  const update = jest.spyOn(SceneService, 'updateScene').mockResolvedValue({ error: 'Too many' });
  const remove = jest.spyOn(SceneService, 'deleteScene').mockResolvedValue({});
  const { page, pass, toast, visited } = await openSetting(EditIngScene, { router: 0, deviceName: 'Lamp' });
  const light = { onoff: 1, level: -1, temperature: 0, saturation: 65535, functionId: 5 };
  bridge.report('allDevicesStatus', { [LAMP]: [{ ...light, unit: 0, hue: 100 }, { ...light, unit: 1, hue: 200 }] });
  expect(page.segments.rows('Lamp').map(({ index, hue, level }) => [index, hue, level])).toEqual([[0, 100, 100], [1, 200, 100]]);
  page.setState({ name: 'Party' });
  for (let attempt = 0; attempt < 2; attempt++) {
    // A double tap.
    void page.save();
    void page.save();
    await pass(1000);
  }
  expect([create.mock.calls.length, update.mock.calls.map(([id]) => id), toast(), visited]).toEqual([1, [9, 9], 'Too many', []]);
  expect([page.onBack(), page.state.isLeaving]).toEqual([true, true]);
  page.leave();
  expect(page.onBack()).toBe(false);
  page.unmount();
  expect(remove).toHaveBeenCalledWith(9, AppGlobals.UUID);
});

test('a scene keeps its room, its place on the home tab and the groups that take part in it', async () => {
  const group = { destType: 'group', groupId: 50, level: 80 };
  storeHome('home', { homeScene: { scenes: [{ sceneId: 9, name: 'Party', icon: 0, sort: 0, quick: true, groupId: 3, items: [group, { destType: 'unit', bdAddr: LAMP, unit: 0 }] }] } });
  const update = jest.spyOn(SceneService, 'updateScene').mockResolvedValue({});
  const save = jest.spyOn(HomeApiV5Table, 'sceneItemUpdate').mockResolvedValue({});
  const { page, pass, visited } = await openSetting(EditIngScene, { router: 1, deviceName: 'Lamp', sceneId: 9, name: 'Party', icon: 0 });
  const light = { onoff: 1, level: -1, temperature: 0, saturation: 65535, functionId: 5 };
  bridge.report('allDevicesStatus', { [LAMP]: [{ ...light, unit: 0, hue: 100 }, { ...light, unit: 1, hue: 200 }] });
  void page.save();
  await pass(100);
  for (const unitIndex of [0, 1]) bridge.report('onSceneRegStoreStatus', { status: 0, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, unitIndex });
  await pass(5000);
  expect([visited, save.mock.lastCall?.[1].items.map(({ destType, unit }) => [destType, unit])]).toEqual([['back'], [['unit', 0], ['unit', 1], ['group', undefined]]]);
  expect(update).toHaveBeenCalledWith(9, expect.objectContaining({ quick: true, groupId: 3 }));
});

test('saving a scene deletes nothing on the mesh after the user has switched to another home', async () => {
  jest.spyOn(SceneService, 'updateScene').mockImplementation(() => new Promise(resolve => setTimeout(resolve, 500, {})));
  const { page, pass, toast } = await openSetting(EditIngScene, { router: 1, deviceName: 'Lamp', sceneId: 9, name: 'Party', icon: 0 });
  const light = { onoff: 1, level: -1, temperature: 0, saturation: 65535, functionId: 5 };
  bridge.report('allDevicesStatus', { [LAMP]: [{ ...light, unit: 0, hue: 100 }, { ...light, unit: 1, hue: 200 }] });
  void page.save();
  await pass(100);
  bridge.sent();
  AppGlobals.UUID = 'other';
  page.unmount();
  await pass(30_000);
  expect([bridge.sent().filter(([name]) => name === 'sceneDel'), toast()]).toEqual([[], undefined]);
});

test('a scene that another user deletes can no longer be edited or deleted here, as its number may belong to a new one', async () => {
  const scenes = [{ sceneId: 9, name: 'Party', icon: 0, sort: 0, quick: false, groupId: 0, items: [{ destType: 'unit', bdAddr: LAMP, unit: 0 }] }];
  storeHome('home', { homeScene: { scenes } });
  const { page: lamp, pass } = await openSetting(MusicaLightControl, { name: 'Lamp' });
  lamp.setState({ chosen: lamp.state.scenes[0], question: 'delete' });
  const { page: editor, visited } = await openSetting(EditIngScene, { router: 1, deviceName: 'Lamp', sceneId: 9, name: 'Party', icon: 0 });
  editor.focus();
  storeHome('home', { homeScene: { scenes: [] } });
  events.emit('home_scene', { action: 'delete' });
  await pass();
  expect([lamp.state.question, visited]).toEqual([undefined, ['back 1']]);
});
