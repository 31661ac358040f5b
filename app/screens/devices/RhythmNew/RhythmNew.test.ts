import { DeviceUnitService } from '../../../cloud/services/DeviceUnitService';
import { GroupService } from '../../../cloud/services/GroupService';
import { RhythmService } from '../../../cloud/services/RhythmService';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { storeKeys } from '../../../core/store.fixture';
import type { RhythmPoint } from '../../../core/types/cloud';
import { store } from '../../../home/cloudHome.fixture';
import * as lists from '../../../home/data/ServerUtil/lists';
import { bridge, LAMP_BYTES, unit } from '../../../mesh/control/fakeMesh';
import { position } from '../../../platform/position';
import { openSetting } from '../../setting.fixture';
import { RhythmNew } from './RhythmNew';

jest.useFakeTimers();

const FAILED = 'Operation failed';
const GROUP = 160;
const REFUSED = { error: { code: 500 } } as never;
const written: string[] = [];

const records = (level: number, owner: Partial<RhythmPoint> = {}) =>
  Array.from({ length: 6 }, (_, key) => ({ uid: `p${key}`, key, level, temp: 0, time: `1${key}:00`, flag: key === 0, ...owner }) as RhythmPoint);

beforeEach(() => {
  written.length = 0;
  const write = (name: string) => async () => {
    written.push(name);
    return {} as never;
  };
  jest.spyOn(position, 'read').mockResolvedValue(undefined);
  jest.spyOn(lists, 'refreshLists').mockResolvedValue();
  jest.spyOn(RhythmService, 'getRhythmList').mockResolvedValue({ rhythms: [] } as never);
  jest.spyOn(RhythmService, 'createRhythm').mockImplementation(write('create'));
  jest.spyOn(RhythmService, 'updateRhythm').mockImplementation(write('update'));
  jest.spyOn(GroupService, 'updateGroup').mockImplementation(write('group'));
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({ attr: { light: {} } } as never);
  jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockImplementation(write('light'));
});

/** Closed after each test, as open pages would react to the lamps of later tests. */
const opened: RhythmNew[] = [];

afterEach(() => {
  for (const page of opened.splice(0)) page.unmount();
  jest.runOnlyPendingTimers();
  jest.restoreAllMocks();
});

const from = { addr: LAMP_BYTES, srcType: 2, unitIndex: 0 };
const ACCEPTED = 0;
const VALUE = 254;
const calls = () => bridge.sent().map(([name, , , , isOpen]) => (name === 'dynamicSet' ? `${name} ${String(isOpen)}` : name));

async function open(params: { isGroup: boolean; controlId?: string; unitIndex?: number } = { isGroup: false }, place = { LONGITUDE: 8, LATITUDE: 50 }) {
  const setting = await openSetting(RhythmNew, { unitIndex: 0, ...params }, { JOIN_MESH: 1, IS_SET_TIME_SWITCH: true, ...place });
  opened.push(setting.page);
  const answer = async (status: number, enable = 0) => {
    bridge.report('onDynamicStatus', { ...from, status, enable });
    bridge.report('onAstroRegStatus', { ...from, status, astroList: [] });
    await setting.pass();
  };
  return { ...setting, answer };
}

test('a rhythm can\'t be saved or tested before the lamp has reported its own', async () => {
  const { page, pass, answer } = await open();
  page.change({ isOn: true });
  await page.save();
  await page.test();
  await pass(6000);
  expect([page.state.value, calls()]).toEqual([undefined, ['dynamicGet', 'astroRegGet', 'dynamicGet', 'astroRegGet']]);
  await answer(VALUE, 1);
  expect(page.state.value).toMatchObject({ isOn: true, nodes: [{ level: 50 }, { level: 100 }, { level: 50 }, { level: 30 }, { level: 5 }, { level: 5 }] });
});

test.each([[true, ['setDeviceCtl']], [false, []]])('a new rhythm changes the light at once only if the lamp is on: %s', async (onOff, expected) => {
  const { page, pass, answer } = await open();
  AppGlobals.ALL_DEVICES_UNITS = [unit({ onOff, isCtl: true })];
  await answer(VALUE);
  page.change({ isOn: true });
  void page.save();
  await pass(500);
  await answer(ACCEPTED);
  expect(calls().filter(name => name.startsWith('setDevice'))).toEqual(expected);
});

test('a rhythm is sent as its switch and, 500 ms later, its nodes; records follow once the lamp accepts both', async () => {
  const { page, pass, answer, toast } = await open();
  await answer(VALUE);
  calls();
  page.change({ isOn: true });
  void page.save();
  await pass(499);
  expect(calls()).toEqual(['dynamicSet 1']);
  await pass(1);
  expect([calls(), written]).toEqual([['astroRegSet'], []]);
  await answer(ACCEPTED);
  expect([written.sort(), toast(), page.state.isSaved, page.onBack()]).toEqual([[...Array<string>(6).fill('create'), 'light'], 'Successful operation', true, false]);
  calls();
  page.unmount();
  await pass(1000);
  expect(calls()).toEqual([]);
});

test('a desk lamp gets one rhythm for all of its lights', async () => {
  const { page, pass, answer } = await open({ isGroup: false, unitIndex: AppGlobals.UNIT_MASK_ALL });
  AppGlobals.ALL_DEVICES_UNITS = [0, 1].map(index => unit({ index }));
  await answer(VALUE);
  page.change({ isOn: true });
  void page.save();
  await pass(500);
  await answer(ACCEPTED);
  expect([page.state.isSaved, written.filter(name => name === 'create').length]).toEqual([true, 12]);
});

test('a rhythm that is turned off sends no nodes and leaves the recorded ones; a lamp that refuses changes no record', async () => {
  const { page, pass, answer, toast } = await open();
  await answer(VALUE, 1);
  calls();
  page.change({ isOn: false });
  void page.save();
  await pass();
  await answer(1);
  expect([toast(), written, page.onBack()]).toEqual([FAILED, [], true]);
  void page.save();
  await pass();
  await answer(ACCEPTED);
  await pass(1000);
  expect([calls().filter(name => name !== 'allDevicesStatus'), written]).toEqual([['dynamicSet 0', 'dynamicSet 0'], ['light']]);
});

test('leaving during a test restores the light and the rhythm of the lamp', async () => {
  const { page, pass, answer } = await open();
  await answer(VALUE);
  calls();
  void page.test();
  void page.test();
  await pass(2499);
  expect(calls()).toEqual(['dynamicSet 1', 'astroRegSet']);
  await pass(1);
  expect([calls(), page.loopTest.progress.get()]).toEqual([['dynamicFastSet'], 0.04]);
  page.unmount();
  await pass(100_000);
  expect(calls().filter(name => name !== 'allDevicesStatus')).toEqual(['dynamicFastSet', 'onoffSetWithGroups', 'dynamicSet 0']);
});

test('leaving while a new rhythm is saved after a test does not restore the old light', async () => {
  const { page, pass, answer } = await open();
  AppGlobals.ALL_DEVICES_UNITS = [unit({ onOff: true, level: 40 })];
  await answer(VALUE);
  void page.test();
  await pass(2500);
  page.change({ isOn: true });
  void page.save();
  await pass(500);
  calls();
  page.unmount();
  expect(calls().filter(name => name.includes('Set'))).toEqual(['dynamicFastSet']);
});

test('a rhythm set by another phone meanwhile stays on the lamp, and changes made here stay on the page', async () => {
  const { page, pass, answer } = await open();
  const setElsewhere = async (enable: number) => {
    await answer(ACCEPTED);
    await pass(1000);
    await answer(VALUE, enable);
  };
  await answer(VALUE, 0);
  page.show({ level: 30, temp: 10 }, 'level', 1);
  await setElsewhere(1);
  expect(page.state.value!.isOn).toBe(true);
  page.light(4, { level: 10, temp: 0 });
  await setElsewhere(0);
  expect([page.state.value!.isOn, page.state.value!.nodes[4].level]).toEqual([false, 10]);
  calls();
  page.unmount();
  await pass(1000);
  expect(calls().filter(name => name.startsWith('dynamic'))).toEqual(['dynamicSet 0']);
});

test('leaving during a save still saves the rhythm, and leaving after a refusal restores the old one', async () => {
  const leaveAfter = async (answers: number[]) => {
    const { page, pass, answer } = await open();
    await answer(VALUE, 1);
    calls();
    page.change({ isOn: false });
    void page.save();
    await pass();
    for (const status of answers) await answer(status);
    page.unmount();
    await answer(ACCEPTED);
    await pass(500);
    return [calls().filter(name => name !== 'allDevicesStatus'), [...written]];
  };
  expect(await leaveAfter([1])).toEqual([['dynamicSet 0', 'dynamicSet 1', 'astroRegSet'], []]);
  expect(await leaveAfter([])).toEqual([['dynamicSet 0'], ['light']]);
});

test('a lamp previews a node while it is edited, and is switched off again if it was off', async () => {
  const { page, pass, answer } = await open();
  await answer(VALUE, 1);
  calls();
  page.show({ level: 30, temp: 10 }, 'temperature', 1);
  page.show({ level: 40, temp: 10 }, 'level', 1);
  const shown = calls();
  page.unmount();
  await pass(500);
  expect([shown, calls()]).toEqual([['ctlSet', 'levelSetWithGroups'], ['onoffSetWithGroups', 'allDevicesStatus', 'dynamicSet 1', 'astroRegSet']]);
});

test('the virtual home stores the rhythm of a group for its lamps too', async () => {
  const lamp = (btAddr: string, ...group: number[]) => ({ btAddr, index: 0, group });
  storeKeys({ data: { data: [{ uuid: 'virtual', netData: [{ rooms: [], groups: [{ groupId: GROUP }], devices: [lamp('A', 1, GROUP), lamp('B', 1)] }] }] } });
  const inDemo = async (params: { isGroup: boolean; controlId: string }) => {
    const { page, pass } = await openSetting(RhythmNew, { unitIndex: 0, ...params }, { MESH_DEMO: 1, UUID: 'virtual' });
    await pass();
    return page;
  };
  const page = await inDemo({ isGroup: true, controlId: String(GROUP) });
  page.change({ isOn: true });
  page.light(4, { level: 10, temp: 0 });
  await page.save();
  const kept = await Promise.all(['A', 'B'].map(controlId => inDemo({ isGroup: false, controlId })));
  expect(kept.map(({ state: { value } }) => [value!.isOn, value!.nodes[5].level])).toEqual([[true, 10], [false, 5]]);
  expect([bridge.sent(), written]).toEqual([[], []]);
});

test('without the home\'s location the rhythm is shown, and saving asks the user to turn it on', async () => {
  const { page, pass, answer, toast } = await open(undefined, { LONGITUDE: 0, LATITUDE: 0 });
  await answer(VALUE, 1);
  calls();
  page.move(0, 300);
  void page.save();
  await pass();
  expect([page.state.value!.nodes[0].time, page.state.isSaving, toast(), calls(), written]).toEqual(['05:00', false, 'Please turn on targeting', [], []]);
});

test('the rhythm shows before the phone has found its location, and then gets the right sunrise', async () => {
  let found = (_place: { longitude: number; latitude: number }) => {};
  jest.spyOn(position, 'read').mockReturnValue(new Promise(resolve => void (found = resolve)));
  const { page, pass, answer } = await open(undefined, { LONGITUDE: 0, LATITUDE: 0 });
  await answer(VALUE, 1);
  const sunrise = () => page.state.value?.nodes[0].time;
  expect(sunrise()).toBe('06:30');
  found({ longitude: 8, latitude: 50 });
  await pass();
  await answer(VALUE, 1);
  expect(sunrise()).not.toBe('06:30');
});

test('a lamp without a rhythm can be set while the server doesn\'t answer', async () => {
  store('homeRhythm', { rhythms: [] } as never);
  jest.spyOn(RhythmService, 'getRhythmList').mockReturnValue(new Promise<never>(() => {}));
  const { page, pass, answer } = await open();
  await answer(VALUE);
  await pass(2000);
  expect(page.state.value).toMatchObject({ isOn: false, nodes: { length: 6 } });
});

describe('the rhythm of a group', () => {
  const group = { isGroup: true, controlId: String(GROUP) };
  const level = (page: RhythmNew) => page.state.value && [page.state.value.isOn, page.state.value.nodes[0].level];

  test('is read from the server or else from the phone\'s copy, and is not shown without both', async () => {
    jest.spyOn(GroupService, 'getGroup').mockResolvedValue({ rhythmEffective: true } as never);
    jest.spyOn(RhythmService, 'getRhythmList').mockResolvedValue({ rhythms: records(70) } as never);
    expect(level((await open(group)).page)).toEqual([true, 70]);

    jest.spyOn(GroupService, 'getGroup').mockResolvedValue(REFUSED);
    jest.spyOn(RhythmService, 'getRhythmList').mockResolvedValue(REFUSED);
    const { page, pass } = await open(group);
    expect(level(page)).toBeUndefined();
    store('homeGroup', { groups: [{ groupId: GROUP, rhythmEffective: false }] } as never);
    store('homeRhythm', { rhythms: [...records(20, { destType: 'group', groupId: 161 }), ...records(60, { destType: 'group', groupId: GROUP })] } as never);
    await pass(1000);
    expect(level(page)).toEqual([false, 60]);
  });

  test('follows another phone, and keeps what was changed here', async () => {
    jest.spyOn(GroupService, 'getGroup').mockResolvedValue({ rhythmEffective: false } as never);
    const { page, pass } = await open(group);
    page.light(0, { level: 30, temp: 0 });
    jest.spyOn(GroupService, 'getGroup').mockResolvedValue({ rhythmEffective: true } as never);
    events.emit('home_group', { resourceType: 'Group', action: 'update' });
    await pass(1000);
    expect(level(page)).toEqual([true, 30]);
  });

  test('is shown as just saved while a slow server still receives it, and the last of two changes is recorded', async () => {
    const slowly = (answer: () => object) => new Promise<never>(resolve => setTimeout(() => resolve(answer() as never), 4000));
    const record = { rhythmEffective: false };
    jest.spyOn(GroupService, 'getGroup').mockImplementation(async () => ({ ...record }) as never);
    jest.spyOn(GroupService, 'updateGroup').mockImplementation((_, changes) => slowly(() => Object.assign(record, changes)));
    const { page, pass } = await open(group);
    jest.spyOn(RhythmService, 'getRhythmList').mockImplementation(() => slowly(() => ({ rhythms: [] })));
    page.change({ isOn: true });
    page.light(0, { level: 70, temp: 0 });
    await page.save();
    page.unmount();
    const again = await open(group);
    expect(level(again.page)).toEqual([true, 70]);
    again.page.change({ isOn: false });
    await again.page.save();
    await pass(60_000);
    expect(record).toEqual({ rhythmEffective: false });
  });

  test.each([
    ['in the same state', [{}, {}], ['onoffSetGroupWithGroups']],
    ['in different states', [{}, { onOff: true, level: 40 }], ['onoffSetWithGroups', 'levelSetWithGroups']],
  ])('is undone after a preview when the page closes, for lamps %s', async (_, lamps, expected) => {
    jest.spyOn(GroupService, 'getGroup').mockResolvedValue({ rhythmEffective: false } as never);
    const { page } = await open(group);
    AppGlobals.ALL_DEVICES_UNITS = lamps.map((lamp, i) => unit({ controlId: `AA:BB:CC:DD:EE:0${i}`, group: [GROUP], ...lamp }));
    page.show({ level: 30, temp: 10 }, 'temperature', 1);
    calls();
    page.unmount();
    expect(calls().filter(name => name.includes('Set') && !name.startsWith('dynamic'))).toEqual(expected);
  });

  test('is sent without waiting for an answer, and recorded for each of its lights too', async () => {
    jest.spyOn(GroupService, 'getGroup').mockResolvedValue({ rhythmEffective: true } as never);
    const { page, pass } = await open(group);
    const light = { appearanceType: AppGlobals.LIGHT_TYPE, group: [GROUP] };
    store('homeDeviceUnitGroups', { deviceUnits: [{ ...light, bdAddr: 'A', unit: 0 }, { ...light, bdAddr: 'B', unit: 1 }, { ...light, bdAddr: 'C', unit: 0, group: [1] }] } as never);
    calls();
    await page.save();
    await pass(500);
    expect(calls().filter(name => name.endsWith('Group'))).toEqual(['dynamicSetGroup', 'astroRegSetGroup']);
    const owners = jest.mocked(RhythmService.createRhythm).mock.calls.map(([{ destType, bdAddr, unit, groupId }]) => [destType, bdAddr, unit, groupId].filter(part => part !== undefined).join(' '));
    expect([...new Set(owners)].sort()).toEqual(['group 160', 'unit A 0', 'unit B 1']);
    expect([owners.length, written.filter(name => name !== 'create').sort()]).toEqual([18, ['group', 'light', 'light']]);
  });
});
