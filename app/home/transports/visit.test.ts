import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { feedback } from '../../core/feedback';
import { storeKeys } from '../../core/store.fixture';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { isNews } from '../../mesh/transport/join';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { changeHome } from './changeHome';
import { closeHome } from './leaveAccount';
import { saveDemo } from './virtualHome';
import { visit } from './visit';

let bridge: RecordingBridge;

const mesh = (meshId: string) => ({ meshId, pwd: '4711', name: 'Area', uid: 'mesh' });
const place = () => ({
  isRemote: RemoteUtil.IS_PROVIDER_REMOTE,
  role: [AppGlobals.AUTHORITY, AppGlobals.MESH_DEMO],
  home: [AppGlobals.UUID, AppGlobals.MESH_ID, AppGlobals.MESH_PWD, AppGlobals.USING_NAME],
  stored: (['homeUid', 'using', 'customer', 'data'] as const).map(key => ConfigStore.getValue(key)),
});
const joins = () => bridge.sent().filter(([name]) => name === 'switchNet').map(([, id, password]) => `${id} ${password}`);
const wait = (ms: number) => jest.advanceTimersByTimeAsync(ms);
const neighbour = (meshId = '3001') => visit({ meshId, password: '1', name: 'Next door' });

beforeEach(() => {
  jest.useFakeTimers();
  globalThis.fetch = () => new Promise(() => {});
  bridge = RecordingBridge.install();
  closeHome();
  Object.assign(AppGlobals, {
    UUID: 'home', MESH_ID: '1001', MESH_PWD: '4711', USING_PWD: '4711', USING_NAME: 'Home', HOME_MESH_LIST: [mesh('1001')], AUTHORITY: 'owner', MESH_DEMO: 0, JOIN_MESH: 1, LOGIN_STATUS: 2,
  });
  storeKeys({ homeUid: 'home', using: '1001', customer: 'owner', data: '0' });
  bridge.sent();
});
afterEach(() => {
  closeHome();
  jest.useRealTimers();
});

test.each<[string, () => unknown, string]>([
  ['a wrong password', () => bridge.report('onMeshStatus', MeshState.WRONG_PASSWORD), 'Wrong password'],
  ['a failed join', () => bridge.report('onMeshStatus', MeshState.JOIN_FAILED), 'Please try again'],
  ['no answer for 30 s', () => wait(30_000), 'Please try again'],
])('%s returns a visiting owner to their home', async (_, end, message) => {
  const before = place();
  const visiting = neighbour();
  await wait(1000);
  expect([AppGlobals.AUTHORITY, joins()]).toEqual(['visiter', ['3001 1']]);
  await end();
  expect([await visiting, feedback.get().toast?.text]).toEqual([false, message]);
  await wait(1000);
  expect([place(), joins()]).toEqual([before, ['1001 4711']]);
  // "Joined successful" is not shown, as it would look as if the other mesh had opened. It is shown again for the next join.
  expect([isNews(), isNews()]).toEqual([false, true]);
});

test('trying a second network while the first doesn\'t answer still returns the user to their home', async () => {
  const before = place();
  const first = neighbour();
  await wait(12_000);
  const second = neighbour('3002');
  await wait(1000);
  bridge.report('onMeshStatus', MeshState.WRONG_PASSWORD);
  expect(await Promise.all([first, second])).toEqual([false, false]);
  expect(place()).toEqual(before);
});

test('a provider who manages a home remotely continues to do so after a failed visit', async () => {
  Object.assign(AppGlobals, { AUTHORITY: 'dealer' });
  RemoteUtil.IS_PROVIDER_REMOTE = true;
  const before = place();
  const visiting = neighbour();
  expect(RemoteUtil.IS_PROVIDER_REMOTE).toBe(false);
  await wait(500);
  bridge.report('onMeshStatus', MeshState.JOIN_FAILED);
  expect([await visiting, place()]).toEqual([false, before]);
});

test('the virtual experience is restored after a failed visit too', async () => {
  saveDemo();
  const before = place();
  const visiting = neighbour();
  await wait(500);
  bridge.report('onMeshStatus', MeshState.JOIN_FAILED);
  expect([await visiting, place()]).toEqual([false, before]);
});

test('the user stays in a mesh that could be joined, or in another home chosen meanwhile', async () => {
  const inside = neighbour();
  // This event is about the previous mesh.
  bridge.report('onMeshStatus', MeshState.JOIN_FAILED);
  await wait(500);
  bridge.report('onMeshStatus', MeshState.JOINED);
  expect(await inside).toBe(true);
  const left = neighbour('3002');
  changeHome({ uuid: 'other', name: 'Other' }, () => {});
  expect(await left).toBe(false);
  const after = place();
  await wait(31_000);
  expect(place()).toEqual(after);
  expect(after.home[0]).toBe('other');
});
