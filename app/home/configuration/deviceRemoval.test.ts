import { AppGlobals } from '../../core/AppGlobals';
import { builtInCatalogue } from '../../core/catalogue';
import { homeKey, readJson, writeJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { feedback } from '../../core/feedback';
import { readHome } from '../../core/homeDocuments';
import type { GatewayScenes } from '../../core/types/gateway';
import type { NewBatteryDevice } from '../../core/types/home';
import { useProducts } from '../../mesh/devices/catalogue.fixture';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { type CloudHomeFixture, openCloudHome, settled, store } from '../cloudHome.fixture';
import { saveOrder } from '../data/displayOrder';
import { gatewayScenes } from '../scenes/AdvanceSceneUtil';
import { deleteDeviceRecords } from './batchRemoval';
import { hideSwitchLoad, removeDevice, removeGroup } from './deviceRemoval';
import { finishRemovals, note } from './unfinishedRemovals';

const bridge = RecordingBridge.install();
let fixture: CloudHomeFixture;

beforeEach(async () => {
  fixture = await openCloudHome();
});
afterEach(() => fixture.close());

const item = (bdAddr: string, unit: number) => ({ destType: 'unit' as const, bdAddr, unit, name: '', appearanceType: 'light' as const, isHsl: false, isCtl: false, isLevel: true, onOff: true, level: 5, temperature: 0, hue: -1, saturation: 0, transitionTime: 0, delayTime: 0 });

/** Returns a device that two scenes contain several times. */
function device(): string {
  const { bdAddr } = fixture.home.units.find(({ unit }) => unit === 1)!;
  fixture.home.scenes.slice(0, 2).forEach(scene => {
    scene.items = [item(bdAddr, 0), item(bdAddr, 1), item('AA:AA:AA:AA:AA:AA', 0)];
  });
  fixture.arrived();
  bridge.sent();
  return bdAddr;
}

const itemsLeft = () => fixture.home.scenes.slice(0, 2).map(({ items }) => items.map(({ bdAddr, unit }) => `${bdAddr === 'AA:AA:AA:AA:AA:AA' ? 'other' : 'own'} ${unit}`));

test('a device that can answer keeps its records until it has confirmed that it left, also late', async () => {
  const address = device();
  removeDevice(address, true);
  await settled();
  expect([fixture.written(), bridge.sent().length > 0]).toEqual([[], true]);
  events.emit('delete_device', address);
  await settled();
  expect(fixture.home.devices.some(({ bdAddr }) => bdAddr === address)).toBe(false);
  expect(itemsLeft()).toEqual([['other 0'], ['other 0']]);
});

test('devices that are deleted at the same time leave every scene, also in the phone\'s own copy', async () => {
  const address = device();
  const other = fixture.home.devices.find(({ bdAddr }) => bdAddr !== address)!.bdAddr;
  fixture.home.scenes[0].items.push(item(other, 0));
  store('homeScene', { scenes: structuredClone(fixture.home.scenes) } as never);
  removeDevice(address, false);
  removeDevice(other, false);
  await settled();
  expect(itemsLeft()).toEqual([['other 0'], ['other 0']]);
  expect(readHome('homeScene')!.scenes.slice(0, 2).map(({ items }) => items.length)).toEqual([1, 1]);
});

test('two users who delete a device at the same time both see that it is deleted', async () => {
  const address = device();
  removeDevice(address, true);
  const { home } = fixture;
  home.devices = home.devices.filter(({ bdAddr }) => bdAddr !== address);
  events.emit('delete_device', address);
  await settled();
  expect([feedback.get().toast?.text, itemsLeft()]).toEqual(['Successful deleted', [['other 0'], ['other 0']]]);
});

test('if a device doesn\'t confirm its deletion, a ping checks whether it is still there', async () => {
  const address = device();
  jest.useFakeTimers();
  removeDevice(address, true);
  expect(AppGlobals.DELETE_BTADDR).toBe(address);
  bridge.sent();
  jest.advanceTimersByTime(5000);
  jest.useRealTimers();
  expect([AppGlobals.DELETE_BTADDR, calls()]).toEqual(['', ['pingDelay']]);
  events.emit('delete_device', address);
  await settled();
  expect(fixture.home.devices.some(({ bdAddr }) => bdAddr === address)).toBe(false);
});

const calls = () => bridge.sent().map(([name]) => name);
const cleaning = ['vendorSend', ...new Array<string>(4).fill('sensorMotionActiveLimitDelGroup')];

test('the lamps of a deleted sensor are released once it has left, or at once if it runs on battery', async () => {
  device();
  useProducts(...builtInCatalogue());
  const addressOf = (name: string) => fixture.home.devices.find(known => known.name === name)!.bdAddr;
  store('homeDevice', { devices: fixture.home.devices });
  const [mains, battery] = [addressOf('Kitchen sensor'), addressOf('Door sensor')];
  removeDevice(mains, true);
  await settled();
  expect(calls()).toEqual(['removeDevice', 'deleteDevice', 'clearStoreDevice']);
  events.emit('delete_device', mains);
  await settled();
  expect(calls()).toEqual(cleaning);
  removeDevice(battery, true);
  await settled();
  expect([calls(), AppGlobals.DELETE_BTADDR]).toEqual([['removeDevice', 'deleteDevice', 'clearStoreDevice', 'setLowpowerDevice', ...cleaning], '']);
  expect(fixture.home.devices.some(({ bdAddr }) => bdAddr === mains || bdAddr === battery)).toBe(false);
});

test('scenes that still contain a deleted device are cleaned up later', async () => {
  const address = device();
  fixture.installation.faults.push({ route: 'GET /api-home/v5/homes/lakeside/scenes', kind: 'error', times: 2 });
  removeDevice(address, false);
  await settled();
  await finishRemovals();
  expect(itemsLeft()[0]).toHaveLength(3);
  await finishRemovals();
  expect(itemsLeft()).toEqual([['other 0'], ['other 0']]);
  await finishRemovals();
  expect(fixture.arrived().at(-1)).toContain('PUT');
});

test('a deleted device is removed from the scenes and keys of the gateway once that answers', async () => {
  const address = device();
  const actions = [`${address.replaceAll(':', '')}0001`, 'AA00000000770001', '160'].map(target => ({ target }));
  const rules = [{ mac: address.replaceAll(':', ''), key: 0, func: 'toggle', sceneID: 10_000 }, { mac: 'AA0000000077', key: 0, func: 'toggle', sceneID: 10_000 }];
  const document = { advancedScene: [{ id: 10_000, actions }, { id: 10_001, actions: null }], schedule: [], devices: rules } as never as GatewayScenes;
  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), document);
  const change = jest.spyOn(gatewayScenes, 'change').mockResolvedValueOnce(undefined).mockImplementation(async edit => edit(document));
  removeDevice(address, false);
  await settled();
  expect(change).toHaveBeenCalledTimes(1);
  await finishRemovals();
  expect(document).toMatchObject({ advancedScene: [{ actions: actions.slice(1) }, { actions: null }], devices: [{ mac: 'AA0000000077' }] });
});

test('deleting many devices doesn\'t wait for a slow gateway, which later gets a single change', async () => {
  const addresses = fixture.home.devices.slice(0, 3).map(({ bdAddr }) => bdAddr);
  const actions = addresses.map(address => ({ target: `${address.replaceAll(':', '')}0001` }));
  const document = { advancedScene: [{ id: 1, actions }], schedule: [], devices: [] } as never as GatewayScenes;
  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), document);
  let endWait = (_?: undefined) => {};
  const change = jest.spyOn(gatewayScenes, 'change').mockReset()
    .mockImplementationOnce(() => new Promise(resolve => (endWait = resolve))).mockImplementation(async edit => edit(document));
  expect(await deleteDeviceRecords(addresses)).toBeUndefined();
  await settled();
  endWait();
  await settled();
  fixture.arrived();
  await finishRemovals();
  expect([change.mock.calls.length, document.advancedScene[0].actions, fixture.arrived().length]).toEqual([2, [], 2]);
});

test('a device or group that the server still has keeps its records and its places in scenes', async () => {
  const address = device();
  const { faults } = fixture.installation;
  faults.push({ route: 'DELETE /api-home', kind: 'error', value: 'busy', times: 1 });
  removeDevice(address, true);
  events.emit('delete_device', address);
  await settled();
  expect(feedback.get().toast?.text).toBe('busy');
  for (const removal of [{ bdAddr: address, unit: 1 }, { groupId: 160 }]) note('lakeside', removal);
  fixture.arrived();
  await finishRemovals();
  await finishRemovals();
  expect(fixture.arrived().map(what => what.split(' ')[0])).toEqual(['GET', 'GET', 'GET']);
});

test('a deletion isn\'t repeated while its answer is pending, nor if only the answer was lost', async () => {
  const address = device();
  const deletions = () => fixture.written().filter(what => what.startsWith('DELETE /api-home')).length;
  fixture.installation.faults.push({ route: 'DELETE /api-home', kind: 'slow', value: 30, times: 1 });
  removeDevice(address, false);
  await finishRemovals();
  await settled();
  expect([deletions(), feedback.get().toast?.text]).toEqual([1, 'Successful deleted']);

  fixture.home.scenes[0].items = [item(address, 0)];
  note('lakeside', { bdAddr: address });
  await finishRemovals();
  expect([deletions(), fixture.home.scenes[0].items]).toEqual([0, []]);
});

test('a confirmation that arrives after the user has switched homes deletes nothing there', async () => {
  const address = device();
  removeDevice(address, true);
  AppGlobals.UUID = 'works';
  events.emit('delete_device', address);
  await settled();
  expect(fixture.written()).toEqual([]);
});

test('an offline device is removed from every list and scene at once', async () => {
  const address = device();
  store('homeDevice', { devices: fixture.home.devices.filter(({ bdAddr }) => bdAddr === address) });
  // The phone may still have to register a battery device on the server.
  writeJson(homeKey('lakeside', 'newSleepers'), [{ unit: { controlId: address } } as NewBatteryDevice]);
  fixture.installation.faults.push({ route: 'DELETE /api-home', kind: 'error', value: 'locked', times: 1 });
  removeDevice(address, false);
  await settled();
  // A device that has left the mesh would be in no list, so the list is loaded again for another attempt.
  expect([feedback.get().toast?.text, itemsLeft()[0].length, calls()]).toEqual(['locked', 3, ['allDevices']]);
  removeDevice(address, false);
  await settled();
  expect(fixture.home.devices.some(({ bdAddr }) => bdAddr === address)).toBe(false);
  expect(itemsLeft()).toEqual([['other 0'], ['other 0']]);
  expect(bridge.sent()).toEqual([]);
  expect([readHome('homeDevice')?.devices, readJson(homeKey('lakeside', 'newSleepers'))]).toEqual([[], []]);
});

test('hiding a load removes only that load from scenes, and nothing if the server rejects it', async () => {
  const address = device();
  fixture.installation.faults.push({ route: 'PUT /api-home', kind: 'error', value: 'no', times: 1 });
  store('homeScene', { scenes: fixture.home.scenes });
  const forgotten = () => bridge.sent().filter(([name]) => name === 'sceneDel').map(([, , unit]) => unit);
  expect(await hideSwitchLoad(address, 1)).toBe('no');
  expect([itemsLeft()[0].length, forgotten()]).toEqual([3, []]);
  expect(await hideSwitchLoad(address, 1)).toBeUndefined();
  await settled();
  expect([itemsLeft(), forgotten()]).toEqual([[['own 0', 'other 0'], ['own 0', 'other 0']], [1, 1]]);
});

test('deleting a device doesn\'t change the scenes of a home that the user has switched to meanwhile', async () => {
  const address = device();
  fixture.installation.faults.push({ route: 'GET /api-home/v5/homes/lakeside/scenes', kind: 'slow', value: 30, times: 1 });
  const deleted = new Promise(resolve => {
    const off = events.on('delete_device', () => resolve(off()));
  });
  removeDevice(address, false);
  await deleted;
  AppGlobals.UUID = 'hillcrest';
  await settled();
  expect(fixture.written().filter(what => what.includes('hillcrest'))).toEqual([]);
});

test('deleting a device doesn\'t remove it from a home that the user has switched to and that has it now', async () => {
  const address = device();
  fixture.installation.faults.push({ route: 'DELETE /api-home', kind: 'slow', value: 30, times: 1 });
  removeDevice(address, false);
  AppGlobals.UUID = 'hillcrest';
  store('homeDevice', { devices: [{ bdAddr: address }] } as never);
  await settled();
  expect(readHome('homeDevice')?.devices).toHaveLength(1);
  expect(itemsLeft()).toEqual([['other 0'], ['other 0']]);
});

test('a device that doesn\'t confirm its deletion and is then removed as offline is deleted only once', async () => {
  const address = device();
  removeDevice(address, true);
  removeDevice(address, false);
  await settled();
  expect(fixture.written().filter(what => what.startsWith('DELETE /api-home'))).toHaveLength(1);
});

test('a group that could not be deleted keeps its place in the scenes', async () => {
  const [scene] = fixture.home.scenes;
  scene.items = [{ ...item('', 0), destType: 'group', groupId: 160 }];
  store('homeGroup', { groups: [{ groupId: '160', groupType: 'groupGroupType', name: 'Ceiling' }] } as never);
  fixture.installation.faults.push({ route: 'DELETE /api-home', kind: 'error', value: 'locked' });
  await removeGroup(160);
  await settled();
  expect(scene.items).toHaveLength(1);
});

test('a new order is cached once the server has it', async () => {
  const units = fixture.home.units.slice(0, 2);
  store('homeDeviceUnitGroups', { deviceUnits: units.map(unit => ({ ...unit, sort: 9 })) } as never);
  const tiles = [units[1], units[0]].map(({ bdAddr, unit }) => ({ isGroup: false, controlId: bdAddr, index: unit }));
  fixture.installation.faults.push({ route: 'PUT /api-home', kind: 'error', value: 'locked', times: 1 });
  expect(await saveOrder(tiles)).toBe('locked');
  expect(readHome('homeDeviceUnitGroups')?.deviceUnits.map(({ sort }) => sort)).toEqual([9, 9]);
  expect(await saveOrder(tiles)).toBeUndefined();
  expect(readHome('homeDeviceUnitGroups')?.deviceUnits.map(({ sort }) => sort)).toEqual([1, 0]);
  // One tile for both units of a desk lamp.
  const lamp = { isGroup: false, controlId: units[0].bdAddr, index: 255, members: units.filter(({ bdAddr }) => bdAddr === units[0].bdAddr).map(({ unit }) => ({ index: unit })) };
  await saveOrder([tiles[0], tiles[1], lamp]);
  expect(readHome('homeDeviceUnitGroups')?.deviceUnits[0].sort).toBe(2);
});
