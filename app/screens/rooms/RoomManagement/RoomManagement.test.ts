import { AppGlobals } from '../../../core/AppGlobals';
import { readJson, writeJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { HomeChange } from '../../../core/HomeChange';
import { hear, settled, store, type CloudHomeFixture } from '../../../home/cloudHome.fixture';
import { createRoom } from '../../../home/configuration/createRoom';
import { bridge } from '../../../mesh/control/fakeMesh';
import { writeDemoHome } from '../../../mesh/demo/demoHome';
import { openJoinedHome } from '../../choice/home.fixture';
import { recordingNavigator } from '../../screen.fixture';
import { RoomManagement } from './RoomManagement';

const LIGHTS = 0;
const CURTAINS = 1;

let fixture: CloudHomeFixture;
let page: RoomManagement;
const toast = () => feedback.get().toast?.text;
const names = () => page.state.rooms?.map(({ name }) => name);
const inCloud = (name: string) => fixture.home.groups.filter(group => group.name === name).map(({ groupId, groupType, sort }) => [groupId, groupType, sort]);
const refuse = (route: string) => void fixture.installation.faults.push({ route, kind: 'error', value: 'locked' });

beforeEach(async () => {
  fixture = await openJoinedHome();
  AppGlobals.JOIN_MESH = 1;
});
afterEach(async () => {
  page.unmount();
  await fixture.close();
  hideToast();
});

async function open(type: number): Promise<void> {
  page = new RoomManagement({ type, callback: () => {} }, recordingNavigator());
  page.mount();
  page.focus();
  await settled();
}

async function type(dialog: 'add' | 'rename' | 'delete', name: string): Promise<void> {
  page.ask(dialog);
  page.setState({ name });
  await page[dialog]();
  await settled();
}

test('a new curtain room is there for lights and sensors too, and the mesh knows its name', async () => {
  await open(CURTAINS);
  const overlay = hear('loading');
  const index = page.state.rooms!.length + 1;
  await type('add', 'Attic');
  // The server first creates the group for curtains.
  const [[id], ...others] = inCloud('Attic') as [number, string, number][];
  expect(others).toEqual([[id - 32, 'lightGroupType', index], [id + 32, 'sensorGroupType', index]]);
  expect(bridge.sent().filter(([call]) => call === 'groupNameSetAll').map(([, face, , name]) => [face, name])).toEqual([[id, 'Attic'], [id - 32, 'Attic'], [id + 32, 'Attic']]);
  expect(names()!.at(-1)).toBe('Attic');
  // No overlay: a slow server must not block the rest of the app.
  expect(overlay).toEqual([]);
});

test('once all ids of rooms with three groups are taken, a new room gets a single group', async () => {
  await open(LIGHTS);
  for (const id of Array.from({ length: 31 }, (_, i) => i + 1)) {
    if (!fixture.home.groups.some(({ groupId }) => groupId === id)) fixture.home.groups.push({ ...fixture.home.groups[0], groupId: id });
  }
  fixture.home.groups.push(...Array.from({ length: 64 }, (_, i) => ({ ...fixture.home.groups[0], groupId: 32 + i })));
  expect(await createRoom('Annex')).toEqual({ groupId: 96 });
  expect(inCloud('Annex')).toEqual([[96, 'lightGroupType', 256]]);
});

test('what the server refuses is said, and the typed name stays', async () => {
  await open(LIGHTS);
  const before = names();
  refuse('POST /api-home/v5/homes/lakeside/groups');
  await type('add', 'Attic');
  expect([toast(), page.state.dialog, page.state.name, names()]).toEqual(['locked', 'add', 'Attic', before]);
  // The second tap of a double one asks for no second room.
  fixture.written();
  await Promise.all([page.add(), page.add()]);
  expect(fixture.written().length).toBe(1);

  [page.chosen] = page.state.rooms!;
  refuse('PUT /api-home/v5/homes/lakeside/groups');
  bridge.sent();
  await type('rename', 'Parlour');
  expect([toast(), page.state.dialog, names(), bridge.sent()]).toEqual(['locked', 'rename', before, []]);

  refuse('PUT /api-home/v5/homes/lakeside/sorts');
  page.startSorting();
  page.sorting.move(0, 1);
  await page.saveOrder();
  expect([toast(), page.state.sorted!.map(({ name }) => name).slice(0, 2), names()]).toEqual(['locked', [before![1], before![0]], before]);
  expect([page.onBack(), page.state.sorted, page.onBack()]).toEqual([true, undefined, false]);
});

test('a new name and a new order reach the server; a member without rights changes nothing', async () => {
  await open(LIGHTS);
  [page.chosen] = page.state.rooms!;
  const { roomId } = page.chosen;
  await type('rename', 'Parlour');
  expect([toast(), inCloud('Parlour').map(([id]) => id)]).toEqual(['Successful modified', [roomId, roomId + 32, roomId + 64]]);
  page.startSorting();
  page.sorting.move(0, 1);
  await page.saveOrder();
  expect([names()![1], inCloud('Parlour').map(([, , sort]) => sort)]).toEqual(['Parlour', [2, 1, 1]]);

  AppGlobals.AUTHORITY = AppGlobals.USER;
  fixture.written();
  await type('rename', 'Mine');
  await type('add', 'Mine');
  await page.delete();
  expect(fixture.written()).toEqual([]);
});

test.each([['renamed', 'rename', 'Kitchenette', 3], ['deleted', 'delete', 'Kichenette', 0]] as const)('a new room is %s with all its groups, even if the server is still creating them', async (_, change, name, count) => {
  await open(LIGHTS);
  fixture.installation.faults.push({ route: 'POST /api-home/v5/homes/lakeside/groups', kind: 'slow', value: 50 });
  const shown = new Promise(resolve => events.on('create', resolve));
  page.ask('add');
  page.setState({ name: 'Kichenette' });
  const added = page.add();
  await shown;
  await page.load();
  page.chosen = page.state.rooms!.at(-1);
  await type(change, name);
  await added;
  expect([inCloud(name).length, inCloud('Kichenette').length]).toEqual([count, 0]);
});

test.each([['that somebody else deletes closes', 0, undefined], ['stays while another one is deleted', 1, 'rename']])('the dialog of a room %s', async (_, deleted, dialog) => {
  await open(LIGHTS);
  const { rooms = [] } = page.state;
  await page.openMenu(rooms[0]);
  page.ask('rename');
  store('homeGroup', { groups: fixture.home.groups.filter(({ groupId }) => groupId !== rooms[deleted].roomId) });
  events.emit('home_group', { action: 'delete' });
  expect(page.state.dialog).toBe(dialog);
});

test('rooms of another home take the place of those that were shown', async () => {
  await open(LIGHTS);
  page.startSorting();
  AppGlobals.UUID = 'hillcrest';
  events.emit('create', HomeChange.SWITCHED);
  expect([page.state.rooms, page.state.sorted]).toEqual([undefined, undefined]);
  await settled();
  expect(names()).toEqual(fixture.cloud.home('hillcrest')!.groups.filter(({ groupId }) => groupId > 0 && groupId < 32).map(({ name }) => name));
});

describe('in the virtual experience', () => {
  const mesh = () => readJson('data')!.data[0].netData[0];

  beforeEach(async () => {
    Object.assign(AppGlobals, { MESH_DEMO: 1, UUID: '1111', AUTHORITY: AppGlobals.ADMIN });
    writeDemoHome();
    fixture.arrived();
    await open(CURTAINS);
  });
  afterEach(() => {
    expect([fixture.arrived(), bridge.sent()]).toEqual([[], []]);
    AppGlobals.MESH_DEMO = 0;
  });

  test.each([
    ['the next id', [1, 2, 3], 4], ['the lowest free id, once the last one is taken', [1, 2, 3, 4, 5, 31], 6],
    ['no id when all are taken', Array.from({ length: 31 }, (_, i) => i + 1), undefined],
  ])('a new room gets %s', async (_, taken, id) => {
    const document = readJson('data')!;
    const { rooms } = document.data[0].netData[0];
    document.data[0].netData[0].rooms = [rooms[0], ...taken.map(roomId => ({ ...rooms[3], roomId }))];
    writeJson('data', document);
    await type('add', 'Attic');
    expect([mesh().rooms.filter(({ name }) => name === 'Attic').map(({ roomId }) => roomId), toast()]).toEqual(id ? [[id, id + 32, id + 64], undefined] : [[], 'Beyond']);
  });

  test('a deleted room leaves its devices and scenes in no room', async () => {
    const document = readJson('data')!;
    Object.assign(document.data[0].netData[0], { scene: [{ sceneId: 1, groupId: 1 }], quick: [{ controlId: 1 }, { controlId: 2 }] });
    writeJson('data', document);
    const [room, next] = page.state.rooms!;
    page.chosen = room;
    const deleted = page.delete();
    // The next room is chosen before the first one has been deleted.
    page.chosen = next;
    await deleted;
    expect([names()!.includes(room.name), names()!.includes(next.name)]).toEqual([false, true]);
    expect(new Set(mesh().devices.flatMap(({ group }) => group))).toEqual(new Set([0, 2, 3, 32, 34, 64, 66]));
    expect([mesh().scene, mesh().quick]).toEqual([[{ sceneId: 1, groupId: 0 }], [{ controlId: 2 }]]);
    page.startSorting();
    page.sorting.move(1, 0);
    await page.saveOrder();
    expect(mesh().rooms.filter(({ sort }) => sort === 1).map(({ roomId }) => roomId)).toEqual([3, 35, 67]);
  });
});
