import { AppGlobals } from '../../../core/AppGlobals';
import { readJson, storedText } from '../../../core/ConfigStore';
import { HomeKitModel } from '../../../core/homeKitModel';
import { storeKeys } from '../../../core/store.fixture';
import { meshIdOf } from '../../../home/homekit/meshes';
import { bridge, joinMesh, unit } from '../../../mesh/control/fakeMesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { replaceUnits } from '../../../mesh/devices/unitStates';
import type { HomekitAccessory } from '../../../mesh/QxBleApi';
import { recordingNavigator } from '../../screen.fixture';
import { toast } from '../../lights/tiles/home.fixture';
import { Light } from './Light';
import { rowsIn } from './rows';

const GATEWAY = 'C8:2B:00:0A:1B:FF';
const LAMP = 'C8:2B:00:00:00:07';

const accessory = (name: string, own: Partial<HomekitAccessory> = {}): HomekitAccessory => (
  { name, uuid: name, bridged: true, btAddr: LAMP, serialNum: 'L-0', reachable: true, ...own });
const gateway = accessory('gateway', { bridged: false, btAddr: GATEWAY });
const home = (uuid: string, primary = false) => ({ uuid, name: uuid, primary, rooms: [{ name: 'Hall' }, { name: 'Attic' }] });

let page: Light;

const joins = () => bridge.sent().filter(([name]) => name === 'switchNet').map(([, meshId, password, name]) => [meshId, password, name]);
const tellRooms = (...accessories: HomekitAccessory[]) => bridge.report('onHomekitAllRooms', { rooms: [{ name: 'Attic', accessories: [] }, { name: 'Hall', accessories }] });
const calls = (...names: string[]) => bridge.sent().filter(([name]) => names.includes(name));

function open(): void {
  page = new Light({}, recordingNavigator());
  page.mount();
  page.focus();
}

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => {
  storeKeys({ homekitHomeUuid: '0', homekitData: '0' });
  open();
});
afterEach(() => {
  page.unmount();
  toast();
});

test('the mesh id is derived from the address of the gateway', () => {
  expect([meshIdOf('C8:2B:00:01:02:03'), meshIdOf(GATEWAY), meshIdOf('')]).toEqual(['123', '1027255', undefined]);
});

test('a room lists its gateway and lamps, which are online if the mesh reports them and the gateway is reachable', () => {
  replaceUnits([unit({ controlId: LAMP, index: 0 }), unit({ controlId: LAMP, index: 2, apperanceType: 'switch' })]);
  const shown = (isReachable: boolean) => {
    const accessories = [
      accessory('lamp'), accessory('second', { serialNum: 'L-1' }), accessory('letter', { serialNum: 'L-X' }), accessory('panel', { serialNum: 'L-2' }),
      accessory('unnumbered', { serialNum: undefined }), { ...gateway, reachable: isReachable },
    ];
    return rowsIn('Hall', [{ name: 'Hall', accessories }]).map(({ name, index, isLine }) => [name, index, isLine]);
  };
  expect(shown(true)).toEqual([['gateway', 0, 0], ['lamp', 0, 1], ['second', 1, 0], ['letter', 0, 1]]);
  expect(shown(false).map(([, , isLine]) => isLine)).toEqual([0, 0, 0, 0]);
  expect(rowsIn('Hall', [{ name: 'Hall', accessories: [accessory('lamp')] }])).toEqual([]);
});

test('the primary home opens first, joins its mesh once and is left for another', () => {
  bridge.report('onHomekitAllHomes', [home('flat'), home('house', true)]);
  expect([page.state.home?.uuid, joins()]).toEqual(['house', []]);
  tellRooms(gateway, accessory('lamp'));
  tellRooms(gateway, accessory('lamp'));
  expect(joins()).toEqual([['1027255', '6283', 'house']]);
  expect([page.room, page.state.lists.map(({ length }) => length)]).toEqual(['Hall', [2, 0]]);

  page.apple.choose(home('flat'));
  bridge.report('onHomekitAllHomes', [home('flat'), home('house', true)]);
  expect([page.state.home?.uuid, page.state.lists.flat(), calls('exitNet').length]).toEqual(['flat', [], 1]);

  // The next time, the known mesh is joined before Apple Home has reported the gateway.
  page.apple.choose(home('house'));
  page.unmount();
  expect(HomeKitModel.IS_HOME_KIT_MODEL).toBe(false);
  open();
  bridge.sent();
  bridge.report('onHomekitAllHomes', [{ ...home('house', true), name: 'Villa' }]);
  expect(joins()).toEqual([['1027255', '6283', 'Villa']]);

  bridge.report('onHomekitAllHomes', [home('flat')]);
  expect([page.state.home, readJson('homekitData')]).toEqual([undefined, []]);
});

test('only an accessory that Apple Home lists is renamed', () => {
  const device = { btAddr: LAMP, pid: 11, cid: 32771, level: 1, apperance: 1218, rssi: 0 };
  const add = (pid: number) => {
    page.accessories.open();
    page.accessories.findLights();
    bridge.report('onDiscoverableDeviceFound', { btAddr: LAMP, productId: pid, companyId: 32771, level: 1, rssi: 0 });
    page.accessories.scan.choose(device.btAddr);
    page.accessories.confirm();
    bridge.report('onDeviceAddStatus', { status: 0, addr: LAMP });
    bridge.sent();
  };
  bridge.report('onHomekitAllHomes', [home('house', true)]);
  page.accessories.findLights();
  expect([toast(), page.state.dialog]).toEqual(['Please add homekit gateway first', 'add']);
  tellRooms({ ...gateway, reachable: false });
  page.accessories.findLights();
  expect(toast()).toContain('online');

  tellRooms(gateway);
  page.accessories.openMenu(page.state.lists[0][0]);
  page.accessories.rename('Hall (new)');
  expect(calls('renameAccessory')).toEqual([['renameAccessory', 'house', 'Hall', 'Hall (new)', 'gateway']]);

  add(37);
  expect(page.state.dialog).toBeUndefined();
  tellRooms(gateway, accessory('new'));
  expect(page.state.dialog).toBe('name');
  page.accessories.name('');
  expect([page.state.dialog, toast()]).toEqual(['name', 'Please enter a name']);
  page.accessories.name('Spot');
  expect(calls('renameAccessory', 'assignAccessory')).toEqual([['renameAccessory', 'house', 'Hall', 'Spot', 'new'], ['assignAccessory', 'house', 'Hall', 'Spot', 'new']]);

  // A battery switch is in no list.
  add(11);
  expect(page.state.dialog).toBe('name');
  page.accessories.name('Switch');
  expect([page.state.dialog, calls('renameAccessory', 'assignAccessory')]).toEqual([undefined, []]);
});

test('a gateway that was added to Apple Home creates its mesh and joins it, in any address format', () => {
  bridge.report('onHomekitAllHomes', [home('house', true)]);
  page.accessories.pairGateway();
  expect(calls('addAccessory')).toEqual([['addAccessory', 'house']]);
  bridge.report('onHomekitAddAccessory', { status: 0, bridged: false, btAddr: 'c82b00010203' });
  expect(joins()).toEqual([['123', '6283', 'house']]);
  for (const btAddr of [LAMP, 'C8:2B:00:01:02:03']) {
    bridge.report('onDiscoverableDeviceFound', { btAddr, productId: 37, companyId: 32771, level: 1, rssi: 0 });
  }
  expect(calls('addSingleDevice')).toEqual([['addSingleDevice', 'C8:2B:00:01:02:03']]);
});

test('a late answer of Apple Home or a device is not applied to another home', () => {
  const homes = [home('house', true), home('flat')];
  bridge.report('onHomekitAllHomes', homes);
  page.apple.choose(home('flat'));
  bridge.report('onHomekitAllHomes', homes);
  // First comes the answer for the house.
  tellRooms(gateway, accessory('lamp'));
  expect([joins(), page.state.lists.flat()]).toEqual([[], []]);
  tellRooms();
  expect([readJson('homekitData'), page.state.isRead]).toEqual([[], true]);

  // A gateway on its way into the house comes into no other home's mesh.
  page.apple.choose(home('house'));
  bridge.report('onHomekitAllHomes', homes);
  bridge.report('onHomekitAddAccessory', { status: 0, bridged: false, btAddr: GATEWAY });
  page.apple.choose(home('flat'));
  bridge.report('onHomekitAllHomes', homes);
  bridge.sent();
  bridge.report('onDiscoverableDeviceFound', { btAddr: GATEWAY, productId: 37, companyId: 32771, level: 1, rssi: 0 });
  expect(calls('addSingleDevice')).toEqual([]);
});

test('a deletion ends only when its own lamp answers, not when somebody else deletes another one', () => {
  joinMesh([unit({ controlId: LAMP })]);
  bridge.report('onHomekitAllHomes', [home('house', true)]);
  tellRooms(gateway, accessory('lamp'));
  AppGlobals.DELETE_BTADDR = LAMP;
  page.busy.show(0);
  toast();
  const other = [9, 0, 0, 0, 0x2b, 0xc8];
  bridge.report('onDeviceDeleted', { status: 1, addr: other, srcType: 2 });
  expect([toast(), page.busy.isShown]).toEqual([undefined, true]);
  bridge.report('onDeviceDeleted', { status: 0, addr: other, srcType: 2 });
  expect(page.busy.isShown).toBe(true);
  bridge.report('onDeviceDeleted', { status: 0, addr: [7, 0, 0, 0, 0x2b, 0xc8], srcType: 2 });
  expect([toast(), page.busy.isShown]).toEqual(['Successful deleted', false]);
});

test('opening an Apple Home does not change the stored home of the account', () => {
  storeKeys({ homeUid: 'home', using: '5' });
  bridge.report('onHomekitAllHomes', [home('house', true)]);
  tellRooms(gateway);
  bridge.report('onDeviceAddStatus', { status: 1, addr: LAMP });
  expect([storedText('homeUid'), storedText('using')]).toEqual(['home', '5']);
  expect(joins().at(-1)?.[0]).toBe('1027255');
});

test('while lamps keep reporting, their states are requested every second', () => {
  jest.useFakeTimers();
  let requests = 0;
  for (let reports = 0; reports < 30; reports++) {
    bridge.report('onLevelStatus', {} as never);
    jest.advanceTimersByTime(100);
    requests += calls('allDevicesStatus').length;
  }
  expect(requests).toBeGreaterThan(3);
  jest.useRealTimers();
});

test('the IP address of the gateway is known until another home is chosen', () => {
  bridge.report('onHomekitAllHomes', [home('house', true), home('flat')]);
  tellRooms(gateway);
  bridge.report('onIpCurrentGet', { srcType: 2, addr: [0xff, 0x1b, 0x0a, 0, 0x2b, 0xc8], ip: [192, 168, 1, 9] });
  expect(AppGlobals.HOMEKIT_IP).toBe('192.168.1.9');
  page.apple.choose(home('flat'));
  bridge.report('onHomekitAllHomes', [home('house', true), home('flat')]);
  expect(AppGlobals.HOMEKIT_IP).toBe('');
});

test('adding a gateway again that is still in its mesh does not end in a failed search', () => {
  jest.useFakeTimers();
  bridge.report('onHomekitAllHomes', [home('house', true)]);
  tellRooms(gateway);
  replaceUnits([unit({ controlId: GATEWAY, apperanceType: 'gateway' })]);
  bridge.report('onHomekitAddAccessory', { status: 0, bridged: false, btAddr: GATEWAY });
  toast();
  jest.advanceTimersByTime(30_000);
  expect([toast(), calls('scanStopDevice').length]).toEqual([undefined, 1]);
  jest.useRealTimers();
});
