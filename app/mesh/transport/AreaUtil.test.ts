import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { bridge, joinMesh, LAMP, unit } from '../control/fakeMesh';
import { AreaUtil } from './AreaUtil';
import { setTransport } from './transport';

beforeEach(() => {
  jest.useFakeTimers();
  joinMesh([unit({ controlId: LAMP })]);
});
afterEach(() => jest.useRealTimers());

const calls = () => bridge.sent().map(([name, ...values]) => [name, values[0]].join(' ').trim());
const enter = (meshId: string, byBluetooth: boolean) => AreaUtil.switchArea(meshId, `password of ${meshId}`, 'Area', `uid of ${meshId}`, byBluetooth);

test.each([
  ['to use it', true, ['switchNet 3']],
  ['to add devices there', false, ['API_set_mesh_info 3']],
])('a user who quickly goes on to another area %s doesn\'t join the first one', (_, byBluetooth, expected) => {
  enter('2', true);
  jest.advanceTimersByTime(200);
  enter('3', byBluetooth);
  jest.advanceTimersByTime(1000);
  expect(calls().filter(call => /^(switchNet|API_set)/.test(call))).toEqual(expected);
  expect([AppGlobals.MESH_ID, AppGlobals.MESH_PWD, AppGlobals.USING_PWD, AppGlobals.MESH_UID]).toEqual(['3', 'password of 3', 'password of 3', 'uid of 3']);
  expect([ConfigStore.getValue('using'), ConfigStore.getValue('meshUid')]).toEqual(['3', 'uid of 3']);
});

test.each([['bluetooth', 0], ['lan', 1], ['cloud', 1]] as const)('after choosing an area for new devices over %s, the home counts as reached: %i', (transport, isReached) => {
  AppGlobals.JOIN_MESH = 1;
  setTransport(transport);
  enter('2', false);
  expect(AppGlobals.JOIN_MESH).toBe(isReached);
  setTransport('bluetooth');
});

test('the request to move to another area is only sent to a device that is in the mesh', () => {
  bridge.sent();
  for (const address of ['', 'no address', 'C8:00:00:00:00:99']) AreaUtil.changeArea(address, '2', '1');
  expect(calls()).toEqual([]);
  AreaUtil.changeArea(LAMP, '2', '1');
  expect(calls().map(call => call.split(' ')[0])).toEqual(['apiMeshSwitchPrepareRandom', 'apiMeshSwitchPrepare', 'apiMeshSwitchStart']);
});
