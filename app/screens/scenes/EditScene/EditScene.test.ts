import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { settled, store } from '../../../home/cloudHome.fixture';
import { openJoinedHome, type JoinedHome } from '../../choice/home.fixture';
import { recordingNavigator } from '../../screen.fixture';
import { EditScene } from './EditScene';

let fixture: JoinedHome;
beforeEach(async () => {
  fixture = await openJoinedHome();
  Object.assign(AppGlobals, { JOIN_MESH: 1, AUTHORITY: 'owner' });
});
afterEach(() => fixture.close());

test('a new name, room and icon given on different phones are merged', async () => {
  const scene = fixture.home.scenes.find(({ name }) => name === 'Evening')!;
  const keep = (change: object) => {
    store('homeScene', structuredClone({ scenes: fixture.home.scenes.map(one => (one === scene ? Object.assign(scene, change) : one)) }));
    events.emit('home_scene', {} as never);
  };
  const { sceneId, name, icon } = scene;
  const page = await fixture.open(new EditScene({ router: 1, sceneId, name, icon, roomId: 0, isQuick: true }, recordingNavigator()));
  page.setState({ name: `${name} `, icon: 7 });
  keep({ icon: 4 });
  // The user is about to type the next word.
  expect(page.state.name).toBe(`${name} `);
  page.setState({ name });
  keep({ name: 'Supper', icon: 4, groupId: 2 });
  expect(page.state).toMatchObject({ name: 'Supper', icon: 7, groupId: 2 });
  // The phone doesn't know of this change yet.
  scene.name = 'Feast';
  await page.confirm();
  await settled();
  expect(scene).toMatchObject({ name: 'Feast', icon: 7, groupId: 2 });
});

test.each([
  ['is not sent to the server', 0, 0],
  ['is moved to the room that the page has shown for it', -1, 1],
])('a scene that is confirmed without changes %s', async (_, roomId, writes) => {
  const [scene] = fixture.home.scenes;
  const { sceneId, name, icon, quick } = Object.assign(scene, { groupId: roomId });
  const navigator = recordingNavigator();
  const page = await fixture.open(new EditScene({ router: 1, sceneId, name, icon, roomId, isQuick: quick }, navigator));
  await page.confirm();
  expect([fixture.written().length, scene.groupId, navigator.visited]).toEqual([writes, 0, ['back']]);
});

test('a double tap on "Next Step" creates one scene', async () => {
  const navigator = recordingNavigator();
  const page = await fixture.open(new EditScene({ router: 0, roomId: 0 }, navigator));
  page.setState({ name: 'Party' });
  await Promise.all([page.confirm(), page.confirm()]);
  expect([fixture.written().filter(what => what.startsWith('POST')).length, navigator.visited]).toEqual([1, ['DevicesSceneQuick']]);
});
