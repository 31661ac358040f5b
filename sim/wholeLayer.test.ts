import { MqttClientUtil, MqttUtil } from '../app/cloud/MqttClientUtil';
import { encrypt } from '../app/cloud/tokenCipher';
import { AppGlobals } from '../app/core/AppGlobals';
import { settings } from '../app/core/settings';
import { FreshUIUtil } from '../app/home/data/FreshUIUtil';
import { ServerUtil } from '../app/home/data/ServerUtil';
import { MeshUtil } from '../app/home/MeshUtil';
import { MultiMqttClientUtil } from '../app/home/transports/MultiMqttClientUtil';
import { loadProducts } from '../app/mesh/devices/PidCidCache';
import { QxBleApi, replaceBridge } from '../app/mesh/QxBleApi';
import { GatewayAppProtocol } from '../app/mesh/transport/GatewayAppProtocol';
import { PingUtil } from '../app/mesh/transport/PingUtil';
import { RemoteUtil } from '../app/mesh/transport/RemoteUtil';
import { lakeside } from './data/homes';
import { phoneBridge } from './mesh/inProcess';
import { startInstallation, type RunningInstallation } from './start';

/** The whole path from a tap to the lamp and back, without a screen. */

let running: RunningInstallation;

const [mesh] = lakeside.meshes;
/** One sensor sleeps. */
const awake = mesh.devices.length - 1;
const addressOf = (name: string) => mesh.devices.find(device => device.name === name)!.btAddr;
const lamp = (name: string) => running.world.device(addressOf(name)).units[0].state;
const known = (name: string) => AppGlobals.ALL_DEVICES_UNITS.find(({ controlId, index }) => controlId === addressOf(name) && index === 0);

async function until(isSo: () => boolean): Promise<void> {
  const latest = Date.now() + 4000;
  while (!isSo()) {
    if (Date.now() > latest) throw new Error(`not in time: ${isSo}`);
    await new Promise(resolve => setTimeout(resolve, 2));
  }
}

beforeAll(async () => {
  running = await startInstallation({ paceMs: 2 });
  running.cloud.data.sessions.phone = 'demo@lumeno.example';
  Object.assign(settings, running.settings);
  Object.assign(AppGlobals, { UUID: lakeside.uid, AUTHORITY: 'owner', SKYFERN_ID: encrypt('phone'), MESH_DEMO: 0, HOME_MESH_LIST: [{ ...mesh, pwd: mesh.password }] });
  loadProducts(AppGlobals.APPERANCE);
  replaceBridge(phoneBridge(running.world));

  // What the start screen and the home tab do with the bridge's events.
  QxBleApi.on('deviceNum', count => {
    AppGlobals.ALL_DEVICES_NUM = count;
    PingUtil.pingDataDelay(count);
  });
  QxBleApi.on('allDevices', devices => {
    AppGlobals.ALL_DEVICES = devices;
    MeshUtil.initAllDevicesData(devices);
  });
  QxBleApi.on('allDevicesStatus', report => FreshUIUtil.freshUIByDevicesStatus(report));
  for (const event of ['onOnoffStatus', 'onLevelStatus', 'onCTLStatus', 'onHSLStatus'] as const) QxBleApi.on(event, () => FreshUIUtil.getAllDevicesStatus());
  QxBleApi.on('onDataGenerated', ({ uuid, data }) => void (RemoteUtil.IS_CONNECT_BY_BLE
    ? MqttClientUtil.mqttPublic(data)
    : MultiMqttClientUtil.mqttPublic(uuid ? `/mesh/${uuid}/rx` : MqttUtil.MULTI_SEND_TOPIC, data)));

  await ServerUtil.loadHomeUnits();
  MeshUtil.joinMesh(mesh.meshId, mesh.password, mesh.name, true);
  await until(() => AppGlobals.ALL_DEVICES_UNITS.length > 0);
});

afterAll(async () => {
  MqttClientUtil.mqttClose();
  MultiMqttClientUtil.mqttClose();
  await running.installation.stop();
});

test('the joined mesh is listed by unit', () => {
  expect(AppGlobals.ALL_DEVICES).toHaveLength(awake);
  expect(known('Light strip')).toMatchObject({ apperanceType: 'light', isHsl: true, isCtl: true, isLevel: true, group: [0, 1], meshId: mesh.meshId });
  expect(AppGlobals.ALL_DEVICES_UNITS.filter(({ controlId }) => controlId === addressOf('Kitchen switch')).map(({ apperanceType }) => apperanceType))
    .toEqual(['light', 'light', 'switch']);
});

test('a lamp and a group are switched, dimmed and coloured, and their states come back', async () => {
  MeshUtil.onOff(addressOf('Extractor light'), 0, true);
  MeshUtil.level(addressOf('Floor lamp'), 0, 40, 1);
  MeshUtil.hSL(addressOf('Light strip'), 0, 100, 21845, -1, 1);
  await until(() => known('Light strip')?.hue === 21845);
  expect([lamp('Extractor light').level, lamp('Floor lamp').level, lamp('Light strip').hue]).toEqual([65535, 26200, 21845]);
  expect([known('Extractor light')?.onOff, known('Floor lamp')?.level, known('Light strip')?.level]).toEqual([true, 40, 100]);

  MeshUtil.temperatureGroup(160, 50, 10, 1);
  await until(() => ['Ceiling lamp', 'Spot by the window', 'Spot by the shelf'].every(name => known(name)?.temperature === 6550 && known(name)?.level === 50));
  MeshUtil.onOffGroup(1, false);
  await until(() => known('Floor lamp')?.onOff === false && known('Ceiling lamp')?.onOff === false);
  expect(lamp('Light strip').level).toBe(0);
  expect(known('Extractor light')?.onOff).toBe(true);
});

test('three devices return to a stored scene until it is deleted', () => {
  const names = ['Desk lamp', 'Reading lamp left', 'Bed light'];
  const levels = () => names.map(name => lamp(name).level);
  names.forEach((name, i) => {
    const { controlId, pid, cid, isHsl, isCtl, isLevel } = known(name)!;
    MeshUtil.sceneAddWithParameter(controlId, 0, pid, cid, 9, isHsl, isCtl, isLevel, -1, 10 * (i + 1), 6550, true, 0, 0, false);
  });
  MeshUtil.onOffGroup(0, true);
  MeshUtil.scene(9);
  expect(levels()).toEqual([6550, 13100, 19650]);
  MeshUtil.deleteScene(9);
  MeshUtil.onOffGroup(0, false);
  MeshUtil.scene(9);
  expect(levels()).toEqual([0, 0, 0]);
});

test('a lamp is controlled through the cloud', async () => {
  MqttClientUtil.mqttStart();
  RemoteUtil.setDataTransmitByBLE(false);
  MqttUtil.startRemoteTopic(lakeside.uid);
  await until(() => running.installation.log.some(({ what }) => what === `subscribe server2app/event/${lakeside.uid}`));
  // The broker must process both in this order.
  MqttUtil.closeRemoteTopic(lakeside.uid);
  MqttUtil.startRemoteTopic(lakeside.uid);
  const calls = running.installation.log.length;
  MeshUtil.level(addressOf('Floor lamp'), 0, 70, 1);
  await until(() => known('Floor lamp')?.level === 70);
  expect(lamp('Floor lamp').level).toBe(45850);
  expect(running.installation.log.slice(calls).map(({ at }) => at)).toContain('mqtt');
});

test('lamps are controlled through the gateway on the LAN', async () => {
  const { host, broker } = running.lan.gateways.get(lakeside.uid)!;
  MultiMqttClientUtil.mqttStart(`mqtt://${host}:${broker.door.port}`);
  await until(() => GatewayAppProtocol.MESH_NUMBER[0]?.meshNum === awake);
  const calls = running.installation.log.length;
  MeshUtil.onOffGroup(3, true);
  MeshUtil.level(addressOf('Floor lamp'), 0, 20, 1);
  await until(() => known('Floor lamp')?.level === 20 && known('Bed light')?.onOff === true);
  expect([lamp('Floor lamp').level, lamp('Bed light').level > 0]).toEqual([13100, true]);
  expect(running.installation.log.slice(calls).filter(({ at }) => at === 'lan').map(({ what }) => what)).toEqual(expect.arrayContaining(['/home/rx', '/mesh/1001/rx']));
});
