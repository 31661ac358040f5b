import { AppGlobals } from '../../../core/AppGlobals';
import { readJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { feedback } from '../../../core/feedback';
import { readHome } from '../../../core/homeDocuments';
import { storeKeys } from '../../../core/store.fixture';
import { hear, settled, store } from '../../../home/cloudHome.fixture';
import { publishUnits } from '../../../home/lists/deviceLists';
import { deleteQuick } from '../../../home/lists/QuickSceneUtil/quickList';
import { openJoinedHome, type JoinedHome } from '../../choice/home.fixture';
import { rowsIn } from '../../choice/rooms';
import { recordingNavigator } from '../../screen.fixture';
import { QuickChoice } from './QuickChoice';

let fixture: JoinedHome;
let page: QuickChoice;
const navigator = recordingNavigator();

const GROUPS = '/api-home/v5/homes/lakeside/groups/groupId/';

beforeEach(async () => {
  fixture = await openJoinedHome();
  navigator.visited.splice(0);
  for (const record of [...fixture.home.groups, ...fixture.home.units]) record.quick = ['Reading lamps', 'Desk lamp'].includes(record.name);
  store('homeGroup', { groups: structuredClone(fixture.home.groups) });
  store('homeDeviceUnit', { deviceUnits: structuredClone(fixture.home.units) });
});

afterEach(async () => {
  AppGlobals.MESH_DEMO = 0;
  await fixture.close();
});

async function open(): Promise<void> {
  page = await fixture.open(new QuickChoice({}, navigator));
  fixture.arrived();
}

function turn(...names: string[]): void {
  for (const name of names) {
    const room = page.state.rooms!.find(known => known.name === name);
    if (room) page.tickRoom(room);
    else page.tickItem(page.state.rooms!.flatMap(({ items }) => items.flatMap(item => [item, ...(item.members ?? [])])).find(row => row.name === name)!);
  }
}

const named = (room: string) => fixture.home.groups.find(({ name }) => name === room)!.groupId;
const ticked = () => [...new Set(page.state.rooms!.flatMap(rowsIn).filter(({ key }) => page.state.ticked.has(key)).map(({ name }) => name))].sort();
const pinned = ({ groups, units }: { groups: { name: string; quick: boolean }[]; units: { name: string; quick: boolean }[] }) =>
  [...groups, ...units].filter(({ quick }) => quick).map(({ name }) => name).sort();
const remembered = () => pinned({ groups: readHome('homeGroup', 'lakeside')!.groups, units: readHome('homeDeviceUnit', 'lakeside')!.deviceUnits });

test('rooms, groups and devices are pinned separately, and only changes are sent', async () => {
  await open();
  expect(ticked()).toEqual(['Desk lamp', 'Reading lamps']);
  turn('Study', 'Reading lamp left', 'Desk lamp');
  publishUnits();
  await settled();
  expect(ticked()).toEqual(['Reading lamp left', 'Reading lamps', 'Study']);
  await page.confirm();
  await settled();
  expect([fixture.written().length, pinned(fixture.home), remembered(), navigator.visited]).toEqual([3, ticked(), ticked(), ['back']]);
});

test('a pin that the server rejects is reverted with its reason, and the others are still sent', async () => {
  await open();
  const told = hear('create');
  fixture.installation.faults.push({ route: `PUT ${GROUPS}${named('Study')}$`, kind: 'error', value: 'Too many' });
  turn('Study', 'Kitchen');
  await page.confirm();
  expect(remembered()).toEqual(['Desk lamp', 'Kitchen', 'Reading lamps', 'Study']);
  await settled();
  expect([remembered(), pinned(fixture.home), told, feedback.get().toast?.text]).toEqual([pinned(fixture.home), ['Desk lamp', 'Kitchen', 'Reading lamps'], [3, 3], 'Too many']);

  page.unmount();
  await open();
  turn('Bedroom', 'Kitchen');
  await page.confirm();
  AppGlobals.UUID = 'hillcrest';
  await settled();
  expect([remembered(), pinned(fixture.home), told.length]).toEqual([pinned(fixture.home), expect.arrayContaining(['Bedroom']), 3]);
});

test('on a slow server, too, what was changed last holds', async () => {
  await open();
  fixture.installation.faults.push({ route: `PUT ${GROUPS}`, kind: 'slow', value: 100 });
  turn('Study', 'Bookcase');
  await page.confirm();
  page.unmount();
  page = new QuickChoice({}, navigator);
  page.mount();
  while (!page.state.rooms) await new Promise(setImmediate);
  turn('Bookcase');
  await page.confirm();
  const unpinned = deleteQuick(named('Study'), 0, true);
  await settled();
  expect([await unpinned, remembered(), pinned(fixture.home)]).toEqual([undefined, ['Desk lamp', 'Reading lamps'], ['Desk lamp', 'Reading lamps']]);
});

test('nothing can be pinned before the current pins are loaded', async () => {
  store('homeDeviceUnit', undefined);
  fixture.installation.faults.push({ route: 'GET /api-home/v5/homes/lakeside/meshs', kind: 'error', value: 'Not now' });
  await open();
  expect(page.state.rooms).toEqual([]);
  fixture.installation.faults.splice(0);
  events.emit('sync_server_data', undefined as never);
  await settled();
  expect(ticked()).toEqual(['Desk lamp', 'Reading lamps']);
});

test('a member without the right to pin gets a message', async () => {
  await open();
  turn('Study');
  AppGlobals.AUTHORITY = 'user';
  const tips = hear('show_modal_tips');
  await page.confirm();
  await settled();
  expect([tips.length, fixture.written(), navigator.visited]).toEqual([1, [], []]);
});

test('in the virtual experience pins are only stored on the phone', async () => {
  const device = (btAddr: string, name: string) => ({ btAddr, index: 0, name, group: [0, 1], apperanceType: 'light', pid: 1, cid: 32771 });
  const quick = [{ type: 'light', controlId: 'A', index: 0, name: 'Lamp' }, { type: 'group', controlId: '1', index: 0, name: 'Study' }];
  const rooms = [{ roomId: 0, name: '', groups: [], sort: 0 }, { roomId: 1, name: 'Study', groups: [], sort: 1 }];
  storeKeys({ data: { data: [{ uuid: 'lakeside', netData: [{ rooms, groups: [], scene: [], devices: [device('A', 'Lamp'), device('B', 'Other')], quick }] }] } as never });
  AppGlobals.MESH_DEMO = 1;
  await open();
  expect(ticked()).toEqual(['Lamp', 'Study']);
  turn('Study', 'Other');
  await page.confirm();
  await settled();
  expect(readJson('data')!.data[0].netData[0].quick.map(({ name, type }) => [name, type])).toEqual([['Lamp', 'light'], ['Other', 'light']]);
  expect([fixture.arrived(), navigator.visited]).toEqual([[], ['back']]);
});
