import { AppGlobals } from '../../../core/AppGlobals';
import { readJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { readHome } from '../../../core/homeDocuments';
import { hear, settled, store, type CloudHomeFixture } from '../../../home/cloudHome.fixture';
import { saveDemoPanel } from '../../../home/panels/demoPanel';
import { bridge } from '../../../mesh/control/fakeMesh';
import { writeDemoHome } from '../../../mesh/demo/demoHome';
import { openJoinedHome } from '../../choice/home.fixture';
import { recordingNavigator } from '../../screen.fixture';
import { RoomSetting } from './RoomSetting';

let fixture: CloudHomeFixture;
let page: RoomSetting;
const navigator = recordingNavigator();
const toast = () => feedback.get().toast?.text;
const names = (room: string) => page.state.rooms!.find(({ name }) => name === room)?.items.map(({ name }) => name) ?? [];
const inCloud = (name: string) => {
  const { bdAddr, unit } = fixture.home.units.find(record => record.name === name)!;
  return fixture.home.unitGroups.filter(link => link.bdAddr === bdAddr && link.unit === unit).map(({ groupId }) => groupId);
};

async function open(roomId: number, roomName: string): Promise<void> {
  page = new RoomSetting({ roomId, roomName, groupType: 'lightGroupType' }, navigator);
  page.mount();
  await settled();
  bridge.sent();
}

function tick(...wanted: string[]): void {
  const rooms = page.state.rooms!;
  for (const name of wanted) {
    const room = rooms.find(known => known.name === name);
    if (room) page.tickRoom(room);
    else page.tickItem(rooms.flatMap(({ items }) => [...items]).find(known => known.name === name)!);
  }
}

/** Each device confirms the groups that it is given. */
const answerAll = (then = () => {}) => bridge.answer('setGroups', (address, unit, groupList) => {
  const btAddrStr = [...address].reverse().map(byte => byte.toString(16).padStart(2, '0').toUpperCase()).join(':');
  const unitInfoList = Array.from({ length: unit + 1 }, (_, index) => ({ groupList: index === unit ? groupList : [] }));
  setTimeout(() => {
    bridge.report('onGroupStatus', { status: 0, groupId: 0, deviceBean: { btAddrStr, unitInfoList } } as never);
    then();
  });
});

beforeEach(async () => {
  fixture = await openJoinedHome();
  AppGlobals.JOIN_MESH = 1;
  navigator.visited.splice(0);
});
afterEach(async () => {
  page.unmount();
  await fixture.close();
  hideToast();
});

test('devices and whole user groups come into the room, on the mesh and in the cloud', async () => {
  await open(2, 'Kitchen');
  answerAll();
  const overlay = hear('loading');
  tick('Desk lamp', 'Reading lamps');
  await page.confirm();
  await settled();
  expect(bridge.sent().filter(([call]) => call === 'setGroups').map(([, , , groups]) => groups)).toEqual([[0, 2, 161], [0, 2, 161], [0, 2]]);
  expect([inCloud('Desk lamp'), inCloud('Reading lamp left'), fixture.home.groups.find(({ groupId }) => groupId === 161)?.parentGroupId]).toEqual([[0, 2], [0, 2, 161], 2]);
  expect([overlay, toast(), navigator.visited]).toEqual([[8, -1], 'Successful operation', ['back']]);
});

test('ticks survive list updates, except for devices that are now in the room; newcomers are not ticked', async () => {
  await open(2, 'Kitchen');
  expect(page.state.rooms!.map(({ name }) => name).slice(0, 2)).toEqual(['Kitchen', 'Living room']);
  tick('Desk lamp', 'Hallway');
  const ticked = () => page.state.rooms!.flatMap(room => [room, ...room.items]).flatMap(({ key, name }) => (page.state.ticked.has(key) ? name : []));
  /** Another user moves devices. */
  const move = async (rooms: Record<string, number>) => {
    const { deviceUnits } = readHome('homeDeviceUnitGroups')!;
    store('homeDeviceUnitGroups', { deviceUnits: deviceUnits.map(unit => (unit.name in rooms ? { ...unit, group: [0, rooms[unit.name]] } : unit)) });
    events.emit('home_device_unit_group', { action: 'update' });
    await settled();
  };
  await move({ 'Floor lamp': 29, 'Desk lamp': 2 });
  expect([names('Unallocated room device'), names('Kitchen').includes('Desk lamp'), ticked()]).toEqual([['Floor lamp'], true, ['Hallway', 'Hallway lamp']]);
  await move({ 'Floor lamp': 5 });
  expect([names('Hallway').sort(), ticked()]).toEqual([['Floor lamp', 'Hallway lamp'], ['Hallway lamp']]);
});

test('a group with an offline member can\'t be moved', async () => {
  const away = AppGlobals.ALL_DEVICES_UNITS.find(({ name }) => name === 'Reading lamp left')!;
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(unit => unit !== away);
  await open(2, 'Kitchen');
  tick('Reading lamps');
  expect([toast(), page.state.ticked.size]).toEqual(['There are offline devices in the group, please check! ', 0]);
});

test('a group of which one lamp stayed behind can be brought along again', async () => {
  const { deviceUnits } = readHome('homeDeviceUnitGroups')!;
  store('homeDeviceUnitGroups', { deviceUnits: deviceUnits.map(unit => (unit.name === 'Reading lamp right' ? { ...unit, group: [0, 2, 161] } : unit)) });
  await open(2, 'Kitchen');
  expect([names('Kitchen').includes('Reading lamps'), names('Bedroom').includes('Reading lamps')]).toEqual([false, true]);
  answerAll();
  tick('Reading lamps');
  await page.confirm();
  await settled();
  expect([inCloud('Reading lamp left'), toast()]).toEqual([[0, 2, 161], 'Successful operation']);
});

test('the devices learn the name that somebody else gives to the room while they come into it', async () => {
  await open(2, 'Kitchen');
  answerAll(() => store('homeGroup', { groups: fixture.home.groups.map(group => (group.groupId === 2 ? { ...group, name: 'Scullery' } : group)) }));
  tick('Desk lamp');
  await page.confirm();
  expect(bridge.sent().filter(([call]) => call === 'groupNameSetAll').map(([, , , name]) => name)).toEqual(['Scullery']);
});

test('switching homes during a move stops it and changes nothing in the new home', async () => {
  await open(2, 'Kitchen');
  answerAll(() => (AppGlobals.UUID = 'hillcrest'));
  tick('Desk lamp', 'Bookcase');
  fixture.written();
  await page.confirm();
  expect([bridge.sent().filter(([call]) => call === 'setGroups').length, fixture.written(), page.failed.get()]).toEqual([1, [], []]);
});

test('in the virtual experience a move is only stored on the phone', async () => {
  Object.assign(AppGlobals, { MESH_DEMO: 1, UUID: '1111', AUTHORITY: AppGlobals.ADMIN });
  writeDemoHome();
  saveDemoPanel({ btAddr: '11:11:22:22:33:33', name: 'Panel', hidden: { 0: true } } as never);
  fixture.arrived();
  await open(3, 'Dining hall');
  expect(names('No config')).toEqual(['Switch 4 key']);
  tick('Light1');
  await page.confirm();
  const { devices } = readJson('data')!.data[0].netData[0];
  expect([devices[0].group, devices[1].group, navigator.visited]).toEqual([[0, 3], [0, 2], ['back']]);
  expect([fixture.arrived(), bridge.sent()]).toEqual([[], []]);
  AppGlobals.MESH_DEMO = 0;
});
