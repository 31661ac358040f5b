import { hillcrest } from '../../../sim/data/homes';
import type { Device } from '../../../sim/mesh/Device';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { homeKey, readJson } from '../../core/ConfigStore';
import { feedback } from '../../core/feedback';
import { forgetMesh } from '../../core/lifetimes';
import { storeHome } from '../../core/store.fixture';
import { COMPANY, product, useProducts } from '../../mesh/devices/catalogue.fixture';
import { AreaUtil } from '../../mesh/transport/AreaUtil';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { settled } from '../cloudHome.fixture';
import { withOwnClock } from '../hub/clock.fixture';
import { openHome, until, type OpenedHome } from '../hub/home.fixture';
import { HomeMeshService } from '../transports/HomeMeshService';
import { Adding } from './Adding';
import { buttonNames } from './buttonNames';
import { addingKinds, type AddingKind } from './kinds';

withOwnClock();

let at: OpenedHome;
afterEach(() => at?.close());

const KITCHEN = { groupId: 2, name: 'Kitchen' };
const cloud = () => at.running.cloud.home('lakeside')!;
const of = <Item extends { bdAddr: string }>(items: Item[], btAddr: string) => items.filter(({ bdAddr }) => bdAddr === btAddr);
const groupsOf = (btAddr: string) => of(cloud().unitGroups, btAddr).map(({ groupId }) => groupId).sort((a, b) => a - b);

async function open(...home: Parameters<typeof openHome>): Promise<{ adding: Adding; lamp: Device; panel: Device; added: jest.Mock }> {
  at = await openHome(...home);
  await until(() => at.running.installation.log.some(({ what }) => what === 'storagePingCheck'));
  const { page } = at;
  const added = jest.fn();
  const adding = new Adding({
    on: (name, handler) => page.on(name, handler), addCleanup: ending => page.addCleanup(ending), after: (...step) => page.after(...step), cancel: slot => page.cancel(slot),
    navigation: page.navigation, addingRoom: KITCHEN, added,
  });
  adding.listen();
  const [lamp, , panel] = [...at.running.world.nearby.values()];
  return { adding, lamp, panel, added };
}

async function choose(adding: Adding, { btAddr }: Device, kind: AddingKind = addingKinds.lightOrSwitch): Promise<void> {
  adding.open(kind);
  await until(() => adding.scan.state.get().found.some(found => found.btAddr === btAddr));
  adding.scan.choose(btAddr);
  adding.confirm();
}

/** Adds the device up to the step that asks for its name. */
async function bring(adding: Adding, device: Device, kind?: AddingKind): Promise<void> {
  await choose(adding, device, kind);
  await until(() => adding.state.get().step === 'name');
}

test('a new panel has its name, room and buttons everywhere, and the next device can follow at once', async () => {
  const { adding, lamp, panel, added } = await open();
  await bring(adding, panel);
  await adding.register('Door', KITCHEN);
  expect([panel.state.name, panel.units[0].state.groups, groupsOf(panel.btAddr)]).toEqual(['Door', [0, 2], [0, 2]]);
  expect([of(cloud().units, panel.btAddr), of(cloud().buttons, panel.btAddr).map(({ index, name }) => `${index} ${name}`)]).toMatchObject([
    [{ name: 'Door', appearanceType: 'switch', sort: 2 ** 31 - 1 }], ['0 1', '1 2', '2 3', '3 4', '4 5', '5 6', '6 7', '7 8'],
  ]);
  await bring(adding, lamp);
  await adding.register('Globe', KITCHEN);
  await settled();
  expect([added.mock.calls.length, AppGlobals.ADD_SINGLE_BTADDR, of(cloud().units, lamp.btAddr).length, of(cloud().devices, lamp.btAddr).length]).toEqual([2, '', 1, 1]);
  expect(at.toasts.slice(-4)).toEqual(['Added successful', 'Successful modified', 'Added successful', 'Successful modified']);
});

test('a new battery panel is kept awake while the user enters its name', async () => {
  const { adding } = await open();
  const panel = at.running.world.unpack({ btAddr: 'C8:2B:00:00:00:76', name: '', model: 'batteryPanel', room: 0, groups: [] }, { pid: 123 });
  await bring(adding, panel);
  await until(() => at.running.installation.log.some(({ what }) => what === 'pingLowPower'));
});

test('with Bluetooth off, the user is asked to turn it on, but a gateway can still find devices', async () => {
  const { adding } = await open();
  RemoteUtil.BLE_MANAGER_STATE = 'off';
  adding.open(addingKinds.lightOrSwitch);
  RemoteUtil.BLE_MANAGER_STATE = 'on';
  expect([adding.state.get().step, AppGlobals.IS_SCAN_DEVICE, at.toasts.at(-1)]).toEqual(['found', true, 'Please turn on bluetooth']);
});

test('selecting a found lamp switches it on, but selecting a curtain doesn\'t move it', async () => {
  const { adding, lamp } = await open();
  const curtain = at.running.world.unpack({ btAddr: 'C8:2B:00:00:00:74', name: '', model: 'curtain', room: 0, groups: [] });
  for (const [device, kind, isOn] of [[lamp, addingKinds.lightOrSwitch, true], [curtain, addingKinds.curtain, false]] as const) {
    adding.open(kind);
    await until(() => adding.scan.state.get().found.some(({ btAddr }) => btAddr === device.btAddr));
    adding.scan.choose(device.btAddr);
    await settled();
    expect(device.units[0].isOn).toBe(isOn);
    adding.close();
  }
});

test('if the server rejects the new room, the user sees why and the lamp is added without it', async () => {
  const { adding, lamp, added } = await open();
  await bring(adding, lamp);
  at.running.installation.faults.push({ route: 'POST /api-home/v5/homes/lakeside/groups', kind: 'error', value: 'Too many rooms' });
  await adding.register('Globe', { name: 'Atelier' });
  expect([at.toasts.includes('Too many rooms'), added.mock.calls.length, adding.state.get().step]).toEqual([true, 1, undefined]);
  expect([lamp.units[0].state.groups, groupsOf(lamp.btAddr)]).toEqual([[0], [0]]);
});

test('leaving before the name is entered ends the adding, and the device gets its records at once, so that it can be named later', async () => {
  const { adding, lamp, panel } = await open();
  const nothing = [{ units: [] }, '', false];
  const left = () => [adding.state.get(), AppGlobals.ADD_SINGLE_BTADDR, AppGlobals.IS_SCAN_DEVICE];
  await bring(adding, lamp);
  adding.close();
  expect(left()).toEqual(nothing);
  await until(() => groupsOf(lamp.btAddr).length > 0);
  expect([of(cloud().units, lamp.btAddr).length, lamp.units[0].state.groups]).toEqual([1, [0]]);

  await bring(adding, panel);
  forgetMesh();
  expect(left()).toEqual(nothing);
});

test('a battery sensor gets its records even if the server times out and the user enters no name', async () => {
  const { adding } = await open();
  const sensor = at.running.world.unpack({ btAddr: 'C8:2B:00:00:00:72', name: '', model: 'batterySensor', room: 0, groups: [] });
  await bring(adding, sensor, addingKinds.sensor);
  const silent = jest.spyOn(DeviceUtil, 'createDevice').mockResolvedValue({ error: 'unreachable', failure: 'unreachable' });
  for (let attempt = 0; attempt < 2; attempt++) await adding.register('Cellar', { name: 'Atelier' });
  expect([adding.state.get().step, cloud().groups.filter(({ name }) => name === 'Atelier').length, of(cloud().units, sensor.btAddr)]).toEqual(['name', 3, []]);
  silent.mockRestore();
  adding.close();
  await until(() => groupsOf(sensor.btAddr).length > 0);
  expect([of(cloud().units, sensor.btAddr).map(({ name }) => name), groupsOf(sensor.btAddr)]).toEqual([[sensor.btAddr], [64]]);
});

test('a battery sensor that wasn\'t registered before the app closed is registered at the next start', async () => {
  const btAddr = 'C8:2B:00:00:00:73';
  const unit = { controlId: btAddr, index: 0, name: btAddr, pid: 14, cid: COMPANY, appId: 61730, apperanceType: AppGlobals.SENSOR_TYPE, unitCount: 1, version: '', meshId: '1001', group: [] };
  storeHome('lakeside', { newSleepers: [{ unit, name: 'Cellar', room: { name: 'Kitchen' } }] });
  await open();
  await until(() => groupsOf(btAddr).length > 0);
  await settled();
  expect([of(cloud().units, btAddr), groupsOf(btAddr)]).toMatchObject([[{ name: 'Cellar', appearanceType: 'sensor' }], [64, 66]]);
  expect([cloud().groups.filter(({ name }) => name === 'Kitchen').length, readJson(homeKey('lakeside', 'newSleepers'))]).toEqual([3, []]);
});

test.each([
  ['airPanel', addingKinds.airPanel, [2, 2, 2, 64, 64, 64]],
  ['dimmer', addingKinds.lightOrSwitch, [0, 2]],
] as const)('if the server doesn\'t answer, the user sees an error, and the new device (%s) gets its name and room soon after', async (model, kind, groups) => {
  const { adding } = await open();
  await settled();
  // The user has been in the home for a while.
  PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = false;
  const device = at.running.world.unpack({ btAddr: 'C8:2B:00:00:00:75', name: '', model, room: 0, groups: [] });
  await bring(adding, device, kind);
  jest.spyOn(DeviceUnitService, 'createDeviceUnit').mockResolvedValueOnce({ error: 'unreachable', failure: 'unreachable' });
  await adding.register('Newcomer', KITCHEN);
  expect([at.toasts.at(-1), adding.state.get().step]).toEqual(['Operation failed', undefined]);
  await until(() => groupsOf(device.btAddr).length === groups.length);
  expect([of(cloud().units, device.btAddr)[0].name, groupsOf(device.btAddr)]).toEqual(['Newcomer', groups]);
});

test('a serial module always gets its button records, even after a failed first attempt', async () => {
  const { adding } = await open();
  const module = [...at.running.world.nearby.values()].find(({ state }) => state.kind === AppGlobals.MODULE485)!;
  await bring(adding, module, addingKinds.serialModule);
  const silent = jest.spyOn(DeviceUtil, 'createDevice').mockResolvedValue({ error: 'unreachable', failure: 'unreachable' });
  await adding.register('Pump', KITCHEN);
  expect([adding.state.get().step, of(cloud().buttons, module.btAddr)]).toEqual(['name', []]);
  silent.mockRestore();
  adding.close();
  await until(() => of(cloud().units, module.btAddr).length > 0);
  expect([of(cloud().buttons, module.btAddr).length, of(cloud().units, module.btAddr)]).toMatchObject([8, [{ name: module.btAddr }]]);
});

test('adding a device that doesn\'t answer ends with an error message', async () => {
  const { adding, lamp, added } = await open();
  lamp.isOffline = true;
  await choose(adding, lamp);
  await until(() => added.mock.calls.length === 1);
  expect([at.toasts.at(-1), feedback.get().busy]).toEqual(['Add failed, please try again', undefined]);
});

test('repeated reports and taps count once while adding, and reports of other devices are ignored', async () => {
  const { adding, lamp, panel } = await open();
  await choose(adding, lamp);
  at.phone.tell('onDeviceAddStatus', { status: 0, addr: panel.btAddr });
  await until(() => adding.state.get().step === 'name');
  at.phone.tell('onDeviceAddStatus', { status: 0, addr: lamp.btAddr });
  expect([adding.state.get().step, feedback.get().busy]).toEqual(['name', undefined]);
  const confirm = () => adding.register('Globe', { name: 'Atelier' });
  await Promise.all([confirm(), confirm()]);
  expect(cloud().groups.filter(({ name }) => name === 'Atelier')).toHaveLength(3);
});

test('searching for the next device ends the wait for the previous one', async () => {
  const { adding, lamp } = await open();
  await choose(adding, lamp);
  adding.open(addingKinds.bridge);
  await until(() => AppGlobals.ALL_DEVICES_UNITS.some(({ controlId }) => controlId === lamp.btAddr));
  expect(adding.state.get()).toEqual({ step: 'found', kind: addingKinds.bridge, units: [] });
});

const bringBridge = (adding: Adding) =>
  bring(adding, at.running.world.unpack({ btAddr: 'C8:2B:00:00:00:77', name: '', model: 'gateway', room: 0, groups: [] }, { pid: 125 }), addingKinds.bridge);

test('cancelling a new bridge returns the phone to its mesh, and the bridge can be found again', async () => {
  const { adding } = await open();
  const home = at.phone.mesh;
  const isFree = () => at.running.world.nearby.has('C8:2B:00:00:00:77');
  const isBack = () => at.phone.mesh === home && isFree();
  await bringBridge(adding);
  adding.close();
  await until(isBack);

  await bringBridge(adding);
  jest.spyOn(HomeMeshService, 'createMesh').mockImplementationOnce(async () => {
    adding.close();
    expect(isFree()).toBe(false);
    return { error: 'Too many areas' };
  });
  await adding.register('Garden', KITCHEN);
  await until(isBack);

  const { meshes } = cloud();
  const areas = [...meshes];
  await bringBridge(adding);
  jest.spyOn(HomeMeshService, 'createMesh').mockImplementationOnce(async meshId => {
    meshes.push({ ...areas[0], meshId: String(meshId), name: 'Garden', uid: 'garden' });
    return { error: 'no answer', failure: 'timeout' };
  });
  jest.spyOn(HomeMeshService, 'getHomeMeshList').mockResolvedValueOnce({ error: 'no answer' });
  await adding.register('Garden', KITCHEN);
  adding.close();
  await until(() => isBack() && cloud().meshes.length === areas.length);

  await bringBridge(adding);
  forgetMesh();
  await new Promise(resolve => setTimeout(resolve, 700));
  expect([at.phone.mesh === home, isFree()]).toEqual([false, true]);
});

test.each([false, true])('a new bridge creates its own area once the server accepts it (answer lost: %s)', async isLost => {
  const { adding, added } = await open();
  await bringBridge(adding);
  at.running.installation.faults.push({ route: 'POST /api-home/v5/homes/lakeside/meshs', kind: 'error', value: 'Too many areas', times: 1 });
  await adding.register('Garden', KITCHEN);
  expect([at.toasts.at(-1), adding.state.get().step, AppGlobals.MESH_ID]).toEqual(['Too many areas', 'name', '1001']);
  if (isLost) cloud().meshes.push({ ...cloud().meshes[0], meshId: at.phone.mesh!.meshId, name: 'Garden', uid: 'garden' });
  await adding.register('Garden', KITCHEN);
  expect([adding.state.get(), added.mock.calls.length, cloud().meshes.at(-1)]).toMatchObject([{ units: [] }, 1, { name: 'Garden', meshId: AppGlobals.MESH_ID }]);
});

test('cancelling after another area was chosen returns the phone to the previous area', async () => {
  const { adding } = await open({ homeUid: 'hillcrest', using: '1002' }, { homes: [hillcrest] });
  await until(() => AppGlobals.HOME_MESH_LIST.length > 1);
  const [first, second] = AppGlobals.HOME_MESH_LIST;
  AreaUtil.switchArea(first.meshId, first.pwd, first.name, first.uid, true);
  await until(() => at.phone.mesh?.meshId === first.meshId);
  adding.open(addingKinds.lightOrSwitch);
  adding.chooseArea(second, addingKinds.lightOrSwitch);
  expect(at.phone.mesh).toBeUndefined();
  adding.close();
  await until(() => at.phone.mesh?.meshId === first.meshId);

  // Closing the scanner without a code has the same effect.
  const opened = jest.spyOn(at.page.navigation, 'navigate').mockImplementation();
  adding.chooseArea(second, addingKinds.lightOrSwitch);
  adding.readCode();
  expect(AppGlobals.MESH_ID).toBe(second.meshId);
  (opened.mock.lastCall![1] as { callback(): void }).callback();
  await until(() => at.phone.mesh?.meshId === first.meshId);
});

test('a panel\'s buttons have the names of its layout', () => {
  const layouts = ['layout1Switch6', 'layout2Switch6', 'layout3Switch4', ''];
  useProducts(...layouts.map((layout, i) => product(900 + i, 1218, [], { switches: i < 2 ? 6 : 4, panel: { layout } })));
  expect(layouts.map((_, i) => buttonNames(900 + i, COMPANY))).toEqual([
    ['3', '4', '1', '2', 'Rhythm mode', 'Switching'], ['On', 'Temp-', 'Off', 'Temp+', 'Clockwise', 'Counterclockwise'],
    ['S1', 'S2', 'S3', 'Color Temp/brightness'], ['1', '2', '3', '4'],
  ]);
});
