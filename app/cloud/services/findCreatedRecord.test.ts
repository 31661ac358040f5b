import { openCloudHome, settled, store, type CloudHomeFixture } from '../../home/cloudHome.fixture';
import { createGroup } from '../../home/configuration/createGroup';
import { createRoom } from '../../home/configuration/createRoom';
import { loadHomeScenes, refreshLists } from '../../home/data/ServerUtil/lists';
import { withOwnClock } from '../../home/hub/clock.fixture';
import { HomeCreation } from '../../home/newHome/HomeCreation';
import { createPlainScene } from '../../home/scenes/editPlainScene';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { AirSystemService } from './AirSystemService';
import { GroupService } from './GroupService';

withOwnClock();

let at: CloudHomeFixture;
beforeEach(async () => {
  RecordingBridge.install();
  at = await openCloudHome();
  store('homeGroup', { groups: structuredClone(at.home.groups) });
  store('homeScene', { scenes: structuredClone(at.home.scenes) });
});
afterEach(() => at.close());

const H = '/api-home/v5/homes';
const named = (records: { name?: string }[], name: string) => records.filter(record => record.name === name).length;
const head = { name: 'Film night', icon: 0, quick: false, groupId: 0 };

test('a room created at the same time as another one of that name stays separate, despite a lost answer', async () => {
  const others = (['lightGroupType', 'curtainGroupType', 'sensorGroupType'] as const).map((groupType, kind) => ({ ...at.home.groups[0], groupId: 20 + 32 * kind, groupType, name: 'Attic', sort: 256 }));
  at.home.groups.unshift(...others);
  at.installation.faults.push({ route: `POST ${H}/lakeside/groups$`, kind: 'cut', times: 1 });
  const { groupId } = await createRoom('Attic') as { groupId: number };
  await settled();
  expect([others.some(other => other.groupId === groupId), named(at.home.groups, 'Attic')]).toEqual([false, 6]);
});

test.each<[string, string, () => Promise<unknown>, () => unknown, unknown]>([
  ['a room is created once with each group type', `POST ${H}/lakeside/groups$`, () => createRoom('Attic'), () => named(at.home.groups, 'Attic'), 3],
  ['a second room of the same name is created once too', `POST ${H}/lakeside/groups$`, () => createRoom('Bedroom'), () => named(at.home.groups, 'Bedroom'), 6],
  ['a group is created once', `POST ${H}/lakeside/groups/group$`, () => createGroup('Corner', 1), () => at.home.groups.filter(({ groupId }) => groupId > 161).map(({ name }) => name), ['Corner']],
  ['a scene is created once', `POST ${H}/lakeside/scenes$`, () => createPlainScene(head), () => at.home.scenes.map(({ name }) => name).slice(-2), ['Reading', 'Film night']],
  ['an air gateway is created once', `POST ${H}/lakeside/airSystem`, () => AirSystemService.addAir('Hall', '10.0.0.2', '502'), () => named([...at.home.airSystems, ...at.home.airSystem2s], 'Hall'), 1],
  ['a home is created, and not confused with another one of that name', `POST ${H}$`, () => new HomeCreation().create('Hillcrest'), () => at.cloud.data.homes.filter(({ name }) => name === 'Hillcrest').map(({ meshes }) => meshes.length), [2, 1]],
  ['a new home gets its area', `POST ${H}/`, () => new HomeCreation().create('Hut').then(refusal => expect(refusal).toBeUndefined()), () => at.cloud.data.homes.at(-1)!.meshes.length, 1],
  ['a deleted group counts as deleted', `DELETE ${H}/lakeside/groups/groupId/160`, () => GroupService.deleteGroup(160).then(reply => expect(reply).toEqual({})), () => at.home.groups.some(({ groupId }) => groupId === 160), false],
])('although the server\'s answer is lost, %s', async (_, route, ask, has, expected) => {
  at.installation.faults.push({ route, kind: 'cut', times: 1 });
  await ask();
  await settled();
  expect([at.installation.faults, has()]).toEqual([[], expected]);
});

test.each<[string, string, () => Promise<unknown>, () => number]>([
  ['room', `POST ${H}/lakeside/groups$`, () => createRoom('Attic'), () => named(at.home.groups, 'Attic') / 3],
  ['scene', `POST ${H}/lakeside/scenes$`, () => createPlainScene(head), () => at.home.scenes.length - 4],
  ['home', `POST ${H}$`, () => new HomeCreation().create('Hut'), () => named(at.cloud.data.homes, 'Hut')],
])('if the network fails right after the creation of a %s, another try creates no second one', async (_, route, ask, count) => {
  at.installation.faults.push({ route, kind: 'cut', times: 1 }, { route: '/', kind: 'status', value: 502 });
  await ask();
  at.installation.faults.length = 0;
  // As the app does when the network is back.
  await Promise.all([refreshLists(), loadHomeScenes()]);
  await ask();
  await settled();
  expect(count()).toBe(1);
});
