import { homes, lakeside } from '../../../sim/data/homes';
import { LogUtil } from '../../cloud/MqttClientUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { readHome } from '../../core/homeDocuments';
import { quickTileState } from '../../screens/home/HomeTab/Tiles';
import { removeDevice } from '../configuration/deviceRemoval';
import { MeshUtil } from '../MeshUtil';
import { openHome, until, type OpenedHome } from './home.fixture';

/** The home tab with everything behind it. Each test goes on where the one before ended. */

const [, hillcrest] = homes;

let at: OpenedHome;

beforeAll(async () => {
  at = await openHome();
}, 20_000);
afterAll(() => at.close());

const tiles = () => at.page.state.quickData.filter(tile => 'quickId' in tile);
const names = () => tiles().map(({ name }) => name);
const arrived = () => at.running.installation.log.splice(0).map(({ what }) => what);
const switchTo = ({ uid: uuid, name }: { uid: string; name: string }) => at.page.hub.switching.chooseHome({ uuid, name });
const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms));

test('the stored home opens with its name, scenes and tiles, and the tiles follow their lamps', async () => {
  await until(() => at.page.state.isJoinMesh && AppGlobals.ALL_DEVICES_UNITS.length > 0 && tiles().length > 0);
  expect(at.page.state).toMatchObject({ useName: 'Lakeside', isConnectByBt: true });
  expect(at.page.state.sceneData.map(({ sceneId }) => sceneId)).toEqual([256, 257, 1, 2, -1]);
  expect(names()).toEqual(['Ceiling', 'Ceiling lamp', 'Spot by the window', 'Spot by the shelf']);

  // Someone at the wall switch.
  const { btAddr } = lakeside.meshes[0].devices.find(({ name }) => name === 'Ceiling lamp')!;
  at.phone.mesh!.perform(['onoffSet', [255, 255, 255, 255, 255, 255], 0, true, 0, 0, 0]);
  await until(() => tiles().every(tile => quickTileState(tile).onOff));
  expect(AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr)?.onOff).toBe(true);
});

test('a group renamed by another user is shown with its new name', async () => {
  const group = at.running.cloud.home(lakeside.uid)!.groups.find(({ groupId }) => groupId === 160)!;
  group.name = 'Above the table';
  at.running.cloud.changed({ resourceType: 'Group', action: 'update', homeUid: lakeside.uid, writer: 'somebody' });
  await until(() => names()[0] === 'Above the table');
});

test('with remote logging on, the log of the phone\'s mesh stack is sent to the cloud', async () => {
  LogUtil.setMqttUpdateLog(true);
  MeshUtil.getAllDevices('test');
  await until(() => at.running.installation.log.some(({ what, details }) => what === AppGlobals.LOG_TOPIC && details === '{"data":"mesh allDevices"}\r\n'));
  LogUtil.setMqttUpdateLog(false);
});

test('a device is deleted once it has left the mesh', async () => {
  const { btAddr } = lakeside.meshes[0].devices.find(({ name }) => name === 'Spot by the shelf')!;
  const inCloud = () => at.running.cloud.home(lakeside.uid)!.devices.some(({ bdAddr }) => bdAddr === btAddr);
  removeDevice(btAddr, true);
  expect(inCloud()).toBe(true);
  await until(() => at.toasts.at(-1) === 'Successful deleted');
  expect([inCloud(), AppGlobals.ALL_DEVICES_UNITS.some(({ controlId }) => controlId === btAddr)]).toEqual([false, false]);
});

test('after switching homes, late answers for the previous home change nothing', async () => {
  const { cloud, installation } = at.running;
  installation.faults.push({ route: `GET /api-home/v5/homes/${lakeside.uid}/groups`, kind: 'slow', value: 600 });
  events.emit('push_emitter', { resourceType: 'Group', action: 'update' });
  switchTo(hillcrest);
  expect([at.page.state.dialog, AppGlobals.USING_HOME_NAME]).toEqual(['connecting', 'Hillcrest']);
  await until(() => at.page.state.isJoinMesh && names().includes('Lounge lamp'));
  arrived();
  cloud.changed({ resourceType: 'Scene', action: 'update', homeUid: lakeside.uid, writer: 'somebody' });
  await pause(2200);

  expect(at.page.state).toMatchObject({ useName: 'Hillcrest', isConnectByBt: false });
  expect(names()).toEqual(['Lounge lamp', 'Fireplace light', 'Dining table']);
  expect(readHome('homeGroup')?.groups.map(({ name }) => name)).toContain('Attic');
  // Only the delayed request may still arrive. The later change causes none.
  expect(arrived().filter(what => what.includes(lakeside.uid) && !what.includes('/groups?'))).toEqual([]);
  expect([ConfigStore.getValue('homeUid'), ConfigStore.getValue('using'), AppGlobals.MESH_PWD, AppGlobals.USING_PWD]).toEqual(['hillcrest', '1002', '2580', '2580']);
  installation.faults.length = 0;
});

test('switching to a home that can\'t be loaded keeps the current one and shows the reason', async () => {
  at.running.installation.faults.push({ route: `GET /api-home/v5/homes/${lakeside.uid}/meshs`, kind: 'error', value: 'home is closed', times: 1 });
  switchTo(lakeside);
  await until(() => at.toasts.includes('home is closed'));
  expect([at.page.state.dialog, at.page.state.useName, AppGlobals.UUID, AppGlobals.JOIN_MESH]).toEqual([undefined, 'Hillcrest', 'hillcrest', 1]);
});

test('of two homes chosen one after the other the last one opens, by Bluetooth', async () => {
  at.running.installation.faults.push({ route: `GET /api-home/v5/homes/${hillcrest.uid}/meshs`, kind: 'slow', value: 300, times: 1 });
  switchTo(hillcrest);
  switchTo(lakeside);
  await until(() => at.page.state.useName === 'Lakeside' && at.page.state.isJoinMesh && at.phone.mesh?.meshId === '1001');
  await pause(400);
  expect([AppGlobals.UUID, AppGlobals.MESH_ID, at.page.state.isConnectByBt]).toEqual(['lakeside', '1001', true]);
});

test('the user can return from the virtual home to a real one', async () => {
  MeshUtil.saveDemo();
  expect([at.page.state.useName, at.page.state.isJoinMesh]).toEqual([AppGlobals.DEMO_NET_NAME, true]);
  switchTo(lakeside);
  await until(() => at.page.state.useName === 'Lakeside' && at.page.state.isJoinMesh && names().includes('Above the table'));
  expect([AppGlobals.MESH_DEMO, AppGlobals.UUID, AppGlobals.AUTHORITY]).toEqual([0, 'lakeside', 'owner']);
});
