import { GroupService } from '../../cloud/services/GroupService';
import { AppGlobals } from '../../core/AppGlobals';
import type { SceneItem } from '../../core/types/cloud';
import { settled } from '../../home/cloudHome.fixture';
import { bridge } from '../../mesh/control/fakeMesh';
import { openJoinedHome, type JoinedHome } from '../choice/home.fixture';
import type { UnitTile } from '../lights/tiles/types';
import { recordingNavigator } from '../screen.fixture';
import { SearchLightRoom } from './SearchLightRoom/SearchLightRoom';
import { SearchLights } from './SearchLights/SearchLights';

let fixture: JoinedHome;
const navigation = recordingNavigator();
const addressOf = (name: string) => fixture.home.units.find(unit => unit.name === name)!.bdAddr;

beforeEach(async () => {
  fixture = await openJoinedHome();
  Object.assign(AppGlobals, { JOIN_MESH: 1, HOME_MESH_LIST: [{ meshId: 1001 }] });
});
afterEach(async () => {
  jest.useRealTimers();
  jest.restoreAllMocks();
  await fixture.close();
});

test('a search starts afresh, finds only this home\'s lamps, and marks the nearest even after its page has closed', async () => {
  jest.useFakeTimers();
  const page = new SearchLights({}, navigation);
  page.mount();
  const hear = (name: string, rssi: number, homeid = '1001') =>
    bridge.report('onMeshDeviceFound', [{ btAddr: addressOf(name), homeid, rssi, name: '', meshNum: 1, linkDownFlag: 0, rebootFlag: 0 }]);
  const names = () => page.state.lamps?.map(({ name }) => name);
  page.setState({ count: 2 });
  hear('Desk lamp', -30);
  await jest.advanceTimersByTimeAsync(1500);
  page.search();
  hear('Hallway lamp', -50);
  hear('Bed light', -20, '1002');
  await jest.advanceTimersByTimeAsync(1500);
  bridge.report('onHomeidDeviceFound', { btAddr: addressOf('Floor lamp'), rssi: -60 });
  expect(names()).toBeUndefined();
  bridge.sent();
  await jest.advanceTimersByTimeAsync(1000);
  expect(names()).toEqual(['Hallway lamp', 'Floor lamp']);
  expect(bridge.sent().map(([call]) => call)).toEqual(['scanMeshDevies', 'ctlSet', 'ctlSet']);

  page.search();
  bridge.sent();
  page.unmount();
  await jest.advanceTimersByTimeAsync(10_000);
  // The search has changed the white of all lamps, and must still mark the nearest.
  expect(bridge.sent().map(([call]) => call)).toEqual(['scanMeshDevies', 'ctlSet', 'ctlSet']);
});

test('lamps go on into their room after the page has closed; those that failed can be sent again', async () => {
  const callback = jest.fn();
  const lamps = ['Floor lamp', 'Light strip'].map(name => ({ controlId: addressOf(name), index: 0, name, group: [0, 1, 160], pid: 8, cid: 32771 }) as UnitTile);
  const page = new SearchLightRoom({ devices: lamps, callback }, navigation);
  await fixture.open(page);
  jest.useFakeTimers();
  const answer = ({ controlId }: UnitTile) => bridge.report('onGroupStatus', { status: 0, groupId: 2, deviceBean: { btAddrStr: controlId, unitInfoList: [{ groupList: [0, 2] }] } });
  const sent = () => bridge.sent().filter(([call]) => call === 'setGroups').map(([, , , groups]) => String(groups));
  sent();
  await page.done();
  expect(sent()).toEqual([]);
  page.setState({ chosen: 2 });
  void page.done();
  answer(lamps[0]);
  await jest.advanceTimersByTimeAsync(10_000);
  expect([sent(), page.state.failed?.map(({ name }) => name)]).toEqual([['0,2', '0,2', '0,2', '0,2'], ['Light strip']]);
  void page.done();
  page.unmount();
  expect(callback.mock.calls).toEqual([[2]]);
  await jest.advanceTimersByTimeAsync(4000);
  expect(sent()).toEqual(['0,2', '0,2']);
});

test('the dialog for a new room closes at once, and reopens with the name if the server rejects it', async () => {
  const page = await fixture.open(new SearchLightRoom({ devices: [], callback: () => {} }, navigation));
  jest.spyOn(GroupService, 'createGroup').mockResolvedValueOnce({ error: 'Rejected' } as never);
  page.setState({ newName: 'Loft' });
  const created = page.create();
  expect(page.state.newName).toBeUndefined();
  await created;
  expect(page.state.newName).toBe('Loft');
});

test('a lamp that is moved no longer has the scenes of its former groups', async () => {
  const lamp = AppGlobals.ALL_DEVICES_UNITS.find(({ name }) => name === 'Ceiling lamp')!;
  Object.assign(lamp, { group: [0, 1, 160, 161] });
  fixture.home.scenes[0].items = [160, 161].map(groupId => ({ destType: 'group', groupId }) as SceneItem);
  const page = await fixture.open(new SearchLightRoom({ devices: [lamp as unknown as UnitTile], callback: () => {} }, navigation));
  page.setState({ chosen: 2 });
  const moved = page.done();
  bridge.report('onGroupStatus', { status: 0, groupId: 2, deviceBean: { btAddrStr: lamp.controlId, unitInfoList: [{ groupList: [0, 2] }] } });
  await moved;
  await settled();
  const sent = bridge.sent().filter(([call]) => call.startsWith('scene')).map(([call, , unit, sceneId]) => `${call} ${unit} ${sceneId}`);
  expect(new Set(sent)).toEqual(new Set([`sceneDel 0 ${fixture.home.scenes[0].sceneId}`]));
});
