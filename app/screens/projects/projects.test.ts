import { AppGlobals } from '../../core/AppGlobals';
import { LoginStatus } from '../../core/conditions';
import type { DeviceKind } from '../../core/deviceKinds';
import { feedback } from '../../core/feedback';
import { publishUnits } from '../../home/lists/deviceLists';
import type { CloneSourceRow } from '../../home/cloning/sourceRows';
import { removeUnits } from '../../mesh/devices/units';
import { openJoinedHome, type JoinedHome } from '../choice/home.fixture';
import { recordingNavigator } from '../screen.fixture';
import { ProjectCloneChooseDevices } from './ProjectCloneChooseDevices';
import { ProjectManagement } from './ProjectManagement';
import { ProjectRoomDevices } from './ProjectRoomDevices/ProjectRoomDevices';

const navigator = recordingNavigator();
const cid = 32771;
let fixture: JoinedHome;

beforeEach(async () => {
  fixture = await openJoinedHome();
  navigator.visited.splice(0);
});
afterEach(() => fixture.close());

const source = (apperanceType: DeviceKind, pid: number, more: Partial<CloneSourceRow> = {}): CloneSourceRow =>
  ({ controlId: 'A', unitIndex: 0, name: 'A', apperanceType, pid, cid, isHsl: false, isCtl: false, isLevel: false, ...more });

async function choose(item: CloneSourceRow, homeUid = 'hillcrest', roomId = 1) {
  const callback = jest.fn();
  const page = await fixture.open(new ProjectCloneChooseDevices({ homeUid, roomId, item, callback }, navigator));
  const rooms = () => page.state.rooms!.map(({ name, items }) => [name, ...items.map(one => one.name)].join(', '));
  const tick = (name: string) => page.choose(page.state.rooms!.flatMap(({ items }) => items).find(one => one.name === name)!);
  return { page, rooms, tick, callback };
}

test.each<[string, CloneSourceRow, string[]]>([
  ['the same colours', source('light', 9999, { isHsl: true, isCtl: true, isLevel: true }), ['Living room, Light strip', 'Bedroom, Bed light']],
  ['the same number of keys', source('switch', 82), ['Living room, Door panel']],
  ['the same product', source('curtain', 117), ['Bedroom, Roller blind']],
])('a device can be copied to one with %s', async (_, item, expected) => {
  expect((await choose(item)).rooms()).toEqual(expected);
});

test('a panel that sleeps is in no list of the mesh, and can be chosen all the same', async () => {
  const ofName = (name: string) => fixture.home.devices.find(device => device.name === name)!.bdAddr;
  removeUnits(ofName('Bedside panel'), ofName('Door panel'));
  expect((await choose(source('switch', 11))).rooms()).toEqual(['Kitchen, Kitchen switch', 'Bedroom, Bedside panel']);
  expect((await choose(source('switch', 82))).rooms()).toEqual([]);
});

test('a curtain is returned with the id of its light room, and a tick survives a list update', async () => {
  const { page, tick, callback } = await choose(source('curtain', 192));
  tick('Balcony shutter');
  publishUnits();
  await page.load();
  page.confirm();
  expect(callback.mock.calls).toEqual([[expect.objectContaining({ controlId: 'A', cloneName: 'Balcony shutter', cloneIndex: 0, cloneRoomId: 3 })]]);
  expect(navigator.visited).toEqual(['back']);
});

test('a room is not copied to itself', async () => {
  expect((await choose(source('curtain', 192), 'lakeside', 3)).rooms()).toEqual(['Living room, Terrace shutter']);
});

test('without an account, the project list is empty', async () => {
  AppGlobals.LOGIN_STATUS = LoginStatus.WITHOUT_ACCOUNT;
  const page = await fixture.open(new ProjectManagement({ type: 'Page5', tag: 'Page5' }, navigator));
  expect(page.state.data).toEqual([]);
  AppGlobals.LOGIN_STATUS = LoginStatus.LOGGED_IN;
  await page.load();
  expect(page.state.data?.map(({ name }) => name)).toContain('Hillcrest');
});

test('copying to a room that has scenes needs a confirmation, before which nothing is sent', async () => {
  const page = await fixture.open(new ProjectRoomDevices({ homeUid: 'hillcrest', roomId: 1, roomName: 'Lounge' }, navigator));
  expect(page.state.rows!.map(({ name }) => name)).toEqual(['Lounge lamp', 'Fireplace light', 'Record player', 'Side lamp', 'Lounge panel', 'Lounge screen', 'Lounge sensor']);
  await page.confirm();
  expect(navigator.visited).toEqual(['back']);

  const bed = fixture.home.units.find(({ name }) => name === 'Bed light')!;
  const target = { cloneControlId: bed.bdAddr, cloneIndex: 0, cloneName: bed.name, cloneRoomId: 3, clonePid: bed.pid, cloneCid: cid };
  page.setState({ rows: page.state.rows!.map(row => (row.name === 'Fireplace light' ? { ...row, ...target } : row)) });
  fixture.home.scenes[2].groupId = 3;
  fixture.arrived();
  AppGlobals.AUTHORITY = 'user';
  await page.confirm();
  expect(fixture.arrived()).toEqual([]);
  AppGlobals.AUTHORITY = 'owner';
  await page.confirm();
  expect([page.state.isAsking, page.state.run, fixture.written()]).toEqual([true, undefined, []]);

  fixture.installation.faults.push({ route: 'GET /api-home/v5/homes/hillcrest/scenes', kind: 'error', value: 'Closed' });
  await page.start();
  expect([page.state.isAsking, page.state.isBusy, page.state.run, feedback.get().toast?.text]).toEqual([false, false, undefined, 'Closed']);
});
