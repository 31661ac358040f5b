import { AppGlobals } from '../../core/AppGlobals';
import { readJson } from '../../core/ConfigStore';
import { storeKeys } from '../../core/store.fixture';
import { Page2Demo } from './demoHome';

const home = (uuid: string) => ({
  uuid,
  netData: [{
    netId: '1',
    rooms: [{ roomId: 33, name: 'Curtains', sort: 0 }, { roomId: 2, name: 'Attic', sort: 2 }, { roomId: 1, name: 'Study', sort: 1 }],
    groups: [{ groupId: 160, name: 'Spots', sort: 0 }],
    devices: [{ btAddr: 'A', index: 0, sort: 5, group: [0] }, { btAddr: 'A', index: 1, sort: 6, group: [0, 160] }, { btAddr: 'B', index: 0, sort: 7, group: [0, 160] }],
    quick: [{ controlId: 'A' }, { controlId: 160 }, { controlId: 'A' }],
    scene: [{ item: [{ controlId: 160 }, { controlId: 'A' }, { controlId: 'A' }] }, {}],
  }],
});
const homes = () => readJson('data')!.data as unknown as ReturnType<typeof home>[];
const changed = () => {
  const [other, own] = homes();
  expect(other).toEqual(home('other'));
  return own.netData[0];
};

beforeEach(() => {
  storeKeys({ data: { data: [home('other'), home('own')] } });
  Object.assign(AppGlobals, { UUID: 'own', MESH_DEMO: 1 });
});

test('of a switch with several loads only the deleted one goes', () => {
  Page2Demo.deleteDevice(false, 'A', 1);
  expect(changed().devices.map(({ btAddr, index }) => [btAddr, index])).toEqual([['A', 0], ['B', 0]]);
});

test('deleting and sorting change the current home only', () => {
  Page2Demo.deleteDevice(false, 'A');
  expect(changed()).toMatchObject({
    devices: [{ btAddr: 'A', index: 1 }, { btAddr: 'B' }], quick: [{ controlId: 160 }, { controlId: 'A' }], scene: [{ item: [{ controlId: 160 }, { controlId: 'A' }] }, {}],
  });
  Page2Demo.saveSort([{ isGroup: false, controlId: 'B', index: 0 }, { isGroup: false, controlId: 'gone', index: 0 }, { isGroup: true, controlId: 160, index: 0 }]);
  expect(changed()).toMatchObject({ devices: [{ sort: 6 }, { sort: 0 }], groups: [{ sort: 2 }] });
  Page2Demo.deleteDevice(true, 160);
  expect(changed()).toMatchObject({ groups: [], devices: [{ group: [0] }, { group: [0] }], quick: [{ controlId: 'A' }], scene: [{ item: [{ controlId: 'A' }] }, {}] });

  AppGlobals.UUID = 'unknown';
  const before = homes();
  Page2Demo.deleteDevice(false, 'B');
  Page2Demo.saveSort([]);
  expect([homes(), Page2Demo.roomsToShow(1)]).toEqual([before, undefined]);
});

test('light rooms come in their order; the shown one stays while there is such a room', () => {
  expect([2, 7].map(shown => Page2Demo.roomsToShow(shown))).toMatchObject([
    { roomId: 2, roomName: 'Attic', data: [{ groupId: 1 }, { groupId: 2 }, { groupId: 0, name: 'All devices' }] }, { roomId: 1, roomName: 'Study' },
  ]);
});
