import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceKind } from '../../core/deviceKinds';
import { events } from '../../core/events';
import { settled, store, type CloudHomeFixture } from '../../home/cloudHome.fixture';
import { openJoinedHome } from '../choice/home.fixture';
import { recordingNavigator } from '../screen.fixture';
import { RoomSelect } from './RoomSelect';

let fixture: CloudHomeFixture;
const callback = jest.fn();

beforeEach(async () => {
  fixture = await openJoinedHome();
  callback.mockClear();
});
afterEach(() => fixture.close());

async function open(roomId: number, apperanceType: DeviceKind): Promise<RoomSelect> {
  const page = new RoomSelect({ roomId, apperanceType, callback }, recordingNavigator());
  page.mount();
  await settled();
  return page;
}

test.each<[DeviceKind, number]>([['light', 0], ['switch', 0], ['curtain', 32], ['sensor', 64], ['HVAC', 64]])('a %s is offered the rooms with ids above %i', async (kind, base) => {
  const page = await open(base + 2, kind);
  const { rooms } = page.state;
  expect(rooms!.map(({ roomId }) => roomId - base)).toEqual([1, 2, 3, 4, 5]);
  page.done();
  page.setState({ chosen: base + 3 });
  page.done();
  expect(callback.mock.calls).toEqual([[base + 2, rooms], [base + 3, rooms]]);
});

test('rooms that another phone adds, renames or deletes change in the open list', async () => {
  const page = await open(2, AppGlobals.LIGHT_TYPE);
  const groups = fixture.home.groups.filter(({ groupId }) => groupId !== 4).map(group => (group.groupId === 5 ? { ...group, name: 'Entrance' } : group));
  store('homeGroup', { groups: [...groups, { ...groups[0], groupId: 6, name: 'Sauna' }] });
  events.emit('home_group', {});
  await settled();
  expect(page.state.rooms!.map(({ name }) => name)).toEqual(['Living room', 'Kitchen', 'Bedroom', 'Entrance', 'Sauna']);
});

test('a device keeps its room if the rooms can\'t be loaded', async () => {
  store('homeGroup', undefined);
  fixture.installation.faults.push({ route: 'GET /api-home/v5/homes/lakeside/groups', kind: 'error' });
  const page = await open(2, AppGlobals.LIGHT_TYPE);
  page.done();
  expect([page.state.hasLoadFailed, callback.mock.calls]).toEqual([true, []]);
  fixture.installation.faults.splice(0);
  await page.load();
  page.done();
  expect(callback.mock.calls).toEqual([[2, page.state.rooms]]);
});
