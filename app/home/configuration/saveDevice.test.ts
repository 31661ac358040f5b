import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { GroupService } from '../../cloud/services/GroupService';
import { AppGlobals } from '../../core/AppGlobals';
import { feedback, hideToast } from '../../core/feedback';
import { readHome } from '../../core/homeDocuments';
import { storeHome } from '../../core/store.fixture';
import { bridge, joinMesh, LAMP, unit } from '../../mesh/control/fakeMesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { saveLight } from '../data/lightRecord';
import { createRoom } from './createRoom';
import { saveGroup, saveUnit } from './saveDevice';

jest.mock('./createRoom', () => ({ ...jest.requireActual('./createRoom'), createRoom: jest.fn() }));

const ok = { error: '' } as never;
const refused = { error: 'No such unit' } as never;
const attr = { panel: { bgLevel: 5 }, light: { maxBrightness: 80, rhythmEffective: true } };
const names = () => readHome('homeDeviceUnitGroups')!.deviceUnits.map(({ name }) => name);
const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnit');

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => {
  hideToast();
  joinMesh([unit({})]);
  storeHome('home', {
    homeDeviceUnitGroups: { deviceUnits: [0, 1].map(index => ({ bdAddr: LAMP, unit: index, name: 'Old', group: [0, 1] })) },
    homeGroup: { groups: [{ groupId: 160, name: 'Spots', parentGroupId: 1 }] },
  });
  update.mockReset().mockResolvedValue(ok);
  jest.spyOn(DeviceUnitService, 'updateDeviceUnitGroups').mockResolvedValue(ok);
});

const saved = () => update.mock.calls.map(([, place, changes]) => [place, changes]);

test.each([
  ['keeps settings that weren\'t changed', { attr }, [[0, { name: 'New', attr: { ...attr, light: { ...attr.light, current: 150 } } }]]],
  ['only gets the new name if its settings can\'t be read', refused, [[0, { name: 'New' }]]],
])('the record of a lamp %s', async (_, answer, expected) => {
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue(answer as never);
  await saveUnit({ unit: unit({}), name: 'New', light: { current: 150 } });
  expect([saved(), names(), feedback.get().toast?.text]).toEqual([expected, ['New', 'Old'], 'Successful modified']);
});

test('a rhythm that is being recorded on a slow network and the lamp\'s new range are both kept, without waiting for other lamps', async () => {
  const pass = () => new Promise(resolve => setTimeout(resolve, 5));
  let stored = {};
  const read = jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockReturnValueOnce(new Promise(() => {}));
  void saveLight('another lamp', 0, {});
  await pass();
  read.mockImplementation(async () => ({ attr: await pass().then(() => stored) }) as never);
  update.mockImplementation(async (_, __, changes) => pass().then(() => void (stored = changes.attr!)).then(() => ok));
  await Promise.all([saveLight(LAMP, 0, { rhythmEffective: true }), saveUnit({ unit: unit({}), light: { maxBrightness: 50 } })]);
  expect(stored).toEqual({ light: { rhythmEffective: true, maxBrightness: 50 } });
});

test('a name that the server rejects isn\'t stored anywhere', async () => {
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({ attr } as never);
  update.mockResolvedValue(refused);
  await saveUnit({ unit: unit({}), name: 'New' });
  expect([feedback.get().toast?.text, names(), bridge.sent()]).toEqual(['No such unit', ['Old', 'Old'], []]);
});

test('without internet, saving fails after the first request', async () => {
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({ error: 'No network', failure: 'unreachable' } as never);
  await saveUnit({ unit: unit({}), name: 'New' });
  expect([feedback.get().toast?.text, saved()]).toEqual(['No network', []]);
});

test('if only the new room is rejected, the user sees that error and the lamp keeps its new name', async () => {
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({ attr } as never);
  jest.mocked(createRoom).mockResolvedValue({ error: 'Locked' });
  await saveUnit({ unit: unit({}), name: 'New', room: { name: 'Library' } });
  expect([names()[0], feedback.get().toast?.text]).toEqual(['New', 'Locked']);
});

test('a desk lamp has one name, with a suffix for each of its parts', async () => {
  jest.spyOn(DeviceUnitService, 'getDeviceUnitList').mockResolvedValue({ deviceUnits: [0, 1].map(index => ({ unit: index, attr: {} })) } as never);
  await saveUnit({ unit: unit({ pid: 197, cid: 32771 }), name: 'Desk(CW)' });
  expect(names()).toEqual(['Desk(CW)', 'Desk(RGB)']);
  expect(bridge.sent().find(([call]) => call === 'deviceNameSet')).toContain('Desk');
});

test('saving waits while a slow server recreates the records of a driver', async () => {
  jest.useFakeTimers();
  PingUtil.CHANGE_PID_MAC = [{ btAddr: LAMP, pid: 63, isFlag: true }];
  const read = jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockClear().mockResolvedValue({ attr } as never);
  const saving = saveUnit({ unit: unit({}), name: 'New' });
  await jest.advanceTimersByTimeAsync(25_000);
  const early = read.mock.calls.length;
  PingUtil.CHANGE_PID_MAC = [];
  await jest.advanceTimersByTimeAsync(1000);
  await saving;
  jest.useRealTimers();
  expect([early, names()]).toEqual([0, ['New', 'Old']]);
});

test('in another home, saving doesn\'t wait for a driver of the last one', async () => {
  jest.useFakeTimers();
  PingUtil.CHANGE_PID_MAC = [{ btAddr: LAMP, pid: 63, isFlag: true }];
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({ attr } as never);
  void saveUnit({ unit: unit({}), name: 'New' });
  await jest.advanceTimersByTimeAsync(1000);
  AppGlobals.UUID = 'hillcrest';
  void saveUnit({ unit: unit({ controlId: 'AA:BB:CC:00:00:02' }), name: 'Theirs' });
  await jest.advanceTimersByTimeAsync(1000);
  PingUtil.CHANGE_PID_MAC = [];
  jest.useRealTimers();
  expect(saved()).toEqual([[0, { name: 'Theirs' }]]);
});

test('all parts of a desk lamp go into another room', async () => {
  const parts = [0, 1].map(index => unit({ pid: 197, cid: 32771, index, group: [0, 1] }));
  joinMesh(parts);
  jest.spyOn(DeviceUnitService, 'getDeviceUnitList').mockResolvedValue({ deviceUnits: [] } as never);
  const saving = saveUnit({ unit: parts[0], room: { roomId: 3, name: 'Attic' } });
  for (const { index } of parts) {
    await new Promise(resolve => setTimeout(resolve));
    bridge.report('allDevicesGroup', { [LAMP]: [{ unit: index, groups: [0, 3] }] });
  }
  await saving;
  expect(bridge.sent().filter(([call]) => call === 'setGroups').map(call => call.slice(2))).toEqual([[0, [0, 3]], [1, [0, 3]]]);
});

test('a group moves to another room with its members, which stay in their groups', async () => {
  joinMesh([unit({ group: [0, 1, 160] }), unit({ controlId: '11:11:11:11:11:11', group: [0, 1] })]);
  const place = jest.spyOn(GroupService, 'updateGroup').mockResolvedValue(ok);
  const saving = saveGroup({ groupId: 160, room: { roomId: 3, name: 'Attic' } });
  await new Promise(resolve => setTimeout(resolve));
  expect(bridge.sent().filter(([call]) => call === 'setGroups').map(call => call.at(-1))).toEqual([[0, 3, 160]]);
  expect(place).not.toHaveBeenCalled();
  bridge.report('allDevicesGroup', { [LAMP]: [{ unit: 0, groups: [0, 3, 160] }] });
  await saving;
  expect([place.mock.calls, readHome('homeGroup')!.groups[0].parentGroupId, feedback.get().toast?.text]).toEqual([[[160, { parentGroupId: 3 }]], 3, 'Successful modified']);
});
