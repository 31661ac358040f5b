import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { bridge, joinMesh, LAMP, unit } from '../../../mesh/control/fakeMesh';
import { recordingNavigator } from '../../screen.fixture';
import { toast } from '../../lights/tiles/home.fixture';
import { ChangeArea } from './ChangeArea';

const area = (uid: string) => ({ uid, name: uid, meshId: `id of ${uid}`, pwd: '1' });
const [house, garden] = [area('house'), area('garden')];
const callback = jest.fn();
const navigation = recordingNavigator();
let page: ChangeArea;
let updated: jest.SpyInstance;

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  joinMesh([unit({ controlId: LAMP })]);
  AppGlobals.AUTHORITY = 'owner';
  updated = jest.spyOn(DeviceUtil, 'updateDevice').mockResolvedValue({});
  page = new ChangeArea({ areaData: [house, garden], currentAreaItem: house, btAddr: LAMP, callback }, navigation);
  page.mount();
  page.choose(garden);
});
afterEach(() => {
  page.unmount();
  jest.useRealTimers();
});

const answer = (status: number, addr = LAMP) => events.emit('change_mesh_info', { status, addr });
const outcome = () => [page.state, callback.mock.calls, updated.mock.calls, toast()];

const recorded = () => jest.advanceTimersByTimeAsync(0);

test('a lamp counts as moved once it answers itself, even late; then moving others is offered', async () => {
  page.move();
  answer(0, 'another');
  jest.advanceTimersByTime(2000);
  expect(outcome()).toEqual([{ chosen: 'garden', dialog: 'silent' }, [], [], undefined]);
  answer(0);
  await recorded();
  expect(outcome()).toEqual([{ chosen: 'garden', dialog: 'others' }, [[garden]], [[LAMP, { meshId: garden.meshId }]], 'Successful operation']);
  answer(0);
  expect(callback).toHaveBeenCalledTimes(1);
});

test('the server\'s reason is shown if it can\'t record a lamp\'s new area', async () => {
  updated.mockResolvedValue({ error: 'The home is locked' });
  page.move();
  answer(0);
  await recorded();
  expect(outcome()).toEqual([{ chosen: 'garden', dialog: undefined }, [[garden]], [[LAMP, { meshId: garden.meshId }]], 'The home is locked']);
});

test('a lamp that refuses to move stays in its area', () => {
  page.move();
  answer(1);
  expect(outcome()).toEqual([{ chosen: 'house', dialog: undefined }, [], [], 'Operation failed']);
  jest.advanceTimersByTime(2000);
  expect(page.state.dialog).toBeUndefined();
});

test('the back key does not leave the page while a lamp is being moved', () => {
  page.move();
  expect(page.onBack()).toBe(true);
  answer(0);
  expect([page.onBack(), updated.mock.calls.length]).toEqual([false, 1]);
});

test('a member without the right to change the home moves no lamp', () => {
  AppGlobals.AUTHORITY = 'user';
  bridge.sent();
  page.move();
  expect([bridge.sent(), page.state]).toEqual([[], { chosen: 'garden' }]);
});
