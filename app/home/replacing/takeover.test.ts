import { hillcrest, lakeside, type SimDevice, type SimHome } from '../../../sim/data/homes';
import type { ModelName } from '../../../sim/data/models';
import type { Device } from '../../../sim/mesh/Device';
import { playKey } from '../../../sim/mesh/keys';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceKind } from '../../core/deviceKinds';
import type { DeviceSensor } from '../../core/types/cloud';
import { onOff } from '../../mesh/control/control';
import { removeUnits } from '../../mesh/devices/units';
import { AreaUtil } from '../../mesh/transport/AreaUtil';
import { isOnLan } from '../../mesh/transport/transport';
import { files } from '../../platform/files';
import { withOwnClock } from '../hub/clock.fixture';
import { openHome, until, type OpenedHome } from '../hub/home.fixture';
import { onLightsTab, onPanelPage, onRoomPage, onSensorPage, type ReplacementRules } from './replacementRules';
import { replacing } from './Replacing';

withOwnClock();

let home: OpenedHome;
afterEach(() => home.close());

const known = (btAddr: string) => AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);

/** Opens a home where this device is broken, and a new one of this product is nearby. */
async function openWithDead(name: string, pid: number, simHome: SimHome = lakeside) {
  const { uid, meshes } = simHome;
  home = await openHome({ homeUid: uid, using: meshes[0].meshId }, { homes: [simHome] });
  const { btAddr, groups } = meshes.flatMap(({ devices }) => devices).find(device => device.name === name)!;
  await until(() => !!known(btAddr), 10_000);
  const { world, cloud } = home.running;
  const old = world.device(btAddr);
  old.isOffline = true;
  removeUnits(btAddr);
  const found = [...world.nearby.values()].find(({ state }) => state.pid === pid)!;
  const { cid } = found.state;
  const physicalBdAddr = found.btAddr;
  return {
    btAddr, groups, old, found, physicalBdAddr,
    /** The home's records in the cloud, without the fields that a replacement changes. */
    records: () => JSON.parse(JSON.stringify(cloud.home(uid), (key, value) => (['pid', 'physicalBdAddr'].includes(key) ? undefined : value))) as unknown,
    deviceRecord: () => cloud.home(uid)!.devices.find(({ bdAddr }) => bdAddr === btAddr),
    replace: (way: ReplacementRules = onLightsTab, apperanceType: DeviceKind = 'light') =>
      way.start({ btAddr, pid: old.state.pid, cid, apperanceType }, { btAddr: found.btAddr, pid, cid, level: 1 }),
    /** Resets the old device by hand, so that the scan finds it. */
    bringBack() {
      old.isOffline = false;
      old.mesh!.dismiss(old);
      onLightsTab.start({ btAddr, pid: old.state.pid, cid, apperanceType: 'light' }, { btAddr, pid: old.state.pid, cid, level: 1 });
    },
  };
}

const succeeds = (withinMs = 10_000) => until(() => !replacing.isRunning && home.toasts.at(-1) === 'Successful operation', withinMs);

async function answers(btAddr: string, device: Device): Promise<void> {
  await until(() => !!known(btAddr));
  onOff(btAddr, 0, true);
  await until(() => device.units[0].isOn);
}

test.each<[name: string, kind: DeviceKind, pid: number, way: ReplacementRules]>([
  ['Ceiling lamp', 'light', 37, onLightsTab],
  ['Light strip', 'light', 37, onLightsTab],
  ['Curtain', 'curtain', 118, onRoomPage],
])('%s: the new device takes over the name, groups and scenes of the old one', async (name, kind, pid, way) => {
  const { btAddr, groups, old, found, physicalBdAddr, records, deviceRecord, replace } = await openWithDead(name, pid);
  const before = records();
  replace(way, kind);
  await succeeds();
  await answers(btAddr, found);

  expect(home.running.world.device(btAddr)).toBe(found);
  expect(found.state.name).toBe(name);
  expect(found.units[0].state.groups).toEqual(old.units[0].state.groups);
  expect(found.units[0].state.groups).toEqual(expect.arrayContaining(groups));
  expect(Object.keys(found.units[0].state.scenes)).toEqual(Object.keys(old.units[0].state.scenes));
  expect(deviceRecord()).toMatchObject({ physicalBdAddr });
  expect(records()).toEqual(before);
});

test('channels that only the old driver had are deleted from the home', async () => {
  const { btAddr, replace } = await openWithDead('Worktop', 37);
  const channels = () => home.running.cloud.home('lakeside')!.units.filter(({ bdAddr }) => bdAddr === btAddr).map(({ name }) => name);
  expect(channels()).toHaveLength(4);
  replace();
  await succeeds();
  expect(channels()).toEqual(['Worktop 1']);
});

test('in a home that is reached through gateways, the phone adds the new lamp itself, then sees all areas again', async () => {
  const { btAddr, found, replace } = await openWithDead('Attic lamp', 37, hillcrest);
  const others = AppGlobals.ALL_DEVICES_UNITS.length;
  expect(isOnLan()).toBe(true);
  replace();
  await succeeds();
  await answers(btAddr, found);
  await until(() => AppGlobals.ALL_DEVICES_UNITS.length === others + 1);
  expect([isOnLan(), found.mesh?.meshId]).toEqual([true, '1003']);
});

test.each(['new', 'reset'])('over Bluetooth, a %s lamp joins the area of the old one, even if the phone is in another', async which => {
  const meshes = hillcrest.meshes.toReversed().map(mesh => ({ ...mesh, devices: mesh.devices.filter(({ model }) => model !== 'gateway') }));
  const { old, found, replace, bringBack } = await openWithDead('Attic lamp', 37, { ...hillcrest, meshes });
  const { meshId, password, name, uid } = meshes[1];
  AreaUtil.switchArea(meshId, password, name, uid, true);
  const joined = () => home.phone.mesh?.meshId;
  await until(() => joined() === meshId);
  const isNew = which === 'new';
  if (isNew) replace();
  else bringBack();
  await succeeds();
  expect([(isNew ? found : old).mesh?.meshId, joined()]).toEqual(['1003', meshId]);
});

test('a lamp that was reset by hand comes back into its area', async () => {
  const { old, bringBack } = await openWithDead('Attic lamp', 37, hillcrest);
  bringBack();
  await succeeds();
  expect(old.mesh?.meshId).toBe('1003');
});

test('a link that is lost while settings are written changes nothing in the home, and can be retried', async () => {
  const { btAddr, found, records, replace } = await openWithDead('Ceiling lamp', 37);
  const before = records();
  replace();
  await until(() => found.state.name === 'Ceiling lamp');
  home.phone.link.disconnect(btAddr);
  replacing.giveUp();
  await until(() => !replacing.isRunning && home.toasts.at(-1) === 'Joined successful', 6000);
  const { btAddr: other } = lakeside.meshes[0].devices.find(({ name }) => name === 'Light strip')!;
  await answers(other, home.running.world.device(other));
  expect(records()).toEqual(before);

  replace();
  await succeeds();
  await answers(btAddr, found);
  expect(records()).toEqual(before);
});

test('a new lamp that missed its groups gets them again', async () => {
  const { btAddr, old, found, records, replace } = await openWithDead('Ceiling lamp', 37);
  const before = records();
  found.deafTo = ['setGroups'];
  replace(onRoomPage);
  await until(() => home.running.installation.log.some(({ what }) => what.includes('setGroups')));
  found.deafTo = [];
  await succeeds();
  await answers(btAddr, found);
  expect(found.units[0].state.groups).toEqual(old.units[0].state.groups);
  expect(records()).toEqual(before);
});

test('a new lamp with too old firmware is upgraded first', async () => {
  const { found, replace } = await openWithDead('Ceiling lamp', 37);
  found.state.profileVersion = 2;
  home.running.catalogue.firmwares.push({ appId: found.state.appId, versionMajor: 3, versionMinor: 1, descriptions: [] });
  let image = new Uint8Array();
  jest.spyOn(files, 'read').mockImplementation(async () => image);
  jest.spyOn(files, 'download').mockImplementation(async url => {
    image = new Uint8Array(await (await fetch(url)).arrayBuffer());
  });
  replace();
  await succeeds(20_000);
  expect([found.firmware.installed?.length, found.firmware.installed]).toEqual([4096, [...image]]);
});

const lampAt = (btAddr: string) => ({ destType: 'unit' as const, bdAddr: btAddr, unit: 0, percent: 3, isHsl: false, isCtl: false, isLevel: false, level: 0, temperature: 0, hue: 0, onOff: false });

test.each<[string, ModelName, string, number[], ReplacementRules?, DeviceKind?]>([
  ['with the same keys', 'panel', 'Door panel', [0]],
  ['with one more load', 'threeLoadSwitch', 'Kitchen switch', [0, 1, 2, 3]],
  ['with fewer loads', 'twoLoadSwitch', 'Study switch', [0, 1, 2]],
  ['that replaces a load on the lights tab', 'twoLoadSwitch', 'Kitchen switch', [0, 1, 2], onLightsTab, 'light'],
  ['that replaces a load on the page of a room', 'twoLoadSwitch', 'Kitchen switch', [0, 1, 2], onRoomPage, 'light'],
])('another panel %s has the old one\'s keys, rooms and name', async (_, model, name, units, way = onPanelPage, apperanceType = 'switch') => {
  const unpacked = { btAddr: 'C8:2B:00:00:00:77', name: '', model, room: 0, groups: [] } satisfies SimDevice;
  const { btAddr, old } = await openWithDead(name, 82);
  const { cloud, world } = home.running;
  const found = world.unpack(unpacked);
  const lamp = lakeside.meshes[0].devices.find(device => device.name === 'Ceiling lamp')!.btAddr;
  const records = cloud.home('lakeside')!;
  records.buttons = [{ bdAddr: btAddr, index: 1, name: 'Reading', action: 'normal', cmds: [{ function: AppGlobals.BTN_FUNC_ON, dests: [lampAt(lamp)] }] }];
  way.start({ btAddr, pid: old.state.pid, cid: old.state.cid, apperanceType }, { btAddr: found.btAddr, pid: found.state.pid, cid: found.state.cid, level: 1 });
  await succeeds(20_000);
  // The panel confirms each key during the replacement. The user is not shown these results.
  expect(home.toasts.filter(toast => toast === 'Successful operation')).toHaveLength(1);
  const own = () => records.units.filter(({ bdAddr }) => bdAddr === btAddr).sort((a, b) => a.unit - b.unit);
  await until(() => own().length === units.length && own().every(({ unit }, at) => unit === at));
  expect(own().at(-1)).toMatchObject({ appearanceType: 'switch', name });
  expect([found.state.name, found.units[0].state.groups]).toEqual([name, old.units[0].state.groups]);

  const { units: [light] } = world.device(lamp);
  light.show({ level: 0 });
  playKey(found, 1, 'release');
  expect(light.isOn).toBe(true);
});

test.each<[string, string, ModelName, pid: number, ReplacementRules]>([
  ['panel with four keys runs with eight', 'Kitchen switch', 'twoLoadSwitch', 66, onPanelPage],
  ['colour driver runs as one for white light', 'Light strip', 'colourLamp', 81, onRoomPage],
])('a new %s, as the old one did', async (_, name, model, pid, way) => {
  const { btAddr, old, deviceRecord } = await openWithDead(name, 37);
  deviceRecord()!.pid = pid;
  const found = home.running.world.unpack({ btAddr: 'C8:2B:00:00:00:77', name: '', model, room: 0, groups: [] });
  const { cid } = old.state;
  way.start({ btAddr, pid, cid, apperanceType: 'light' }, { btAddr: found.btAddr, pid: found.state.pid, cid, level: 1 });
  await succeeds(20_000);
  await answers(btAddr, found);
  expect([found.state.pid, deviceRecord()!.pid]).toEqual([pid, pid]);
});

const strip = lakeside.meshes[0].devices.find(({ name }) => name === 'Light strip')!.btAddr;
const onStrip = { destType: 'unit', destBdAddr: strip, destUnit: 0 } as const;
const colour = { isHsl: true, isCtl: true, isLevel: true, onOff: true, level: 40, temperature: -1, hue: 40000, saturation: 65535, deltaUV: 0 };

test.each<[string, Partial<DeviceSensor>[], object]>([
  ['switches a lamp on in its colour', [{ ...onStrip, ...colour, step1Time: 60 }], { level: 40 * 655, hue: 40000 }],
  ['has one of its two actions', [
    { ...onStrip, sensorMode: 'constantIllumination', step1Time: 1, function: AppGlobals.BTN_FUNC_ON },
    { ...onStrip, sensorMode: 'constantIllumination', step1Time: 0, function: AppGlobals.BTN_FUNC_OFF },
  ], { level: 65535 }],
])('a new sensor %s, as the old one did', async (_, actions, shown) => {
  const { btAddr, old, found, records } = await openWithDead('Kitchen sensor', 6);
  const { cloud, world } = home.running;
  const known = cloud.home('lakeside')!;
  const [usual] = known.sensors.filter(({ bdAddr }) => bdAddr === btAddr);
  known.sensors = actions.map((action, i) => ({ ...usual, destGroup: undefined, uid: `action ${i}`, ...action }));
  known.units.find(({ bdAddr }) => bdAddr === btAddr)!.attr = { sensor: { sensitivity: 65535 } };
  const before = records();
  onSensorPage.start({ btAddr, pid: 6, cid: found.state.cid, apperanceType: 'sensor' }, { btAddr: found.btAddr, pid: 6, cid: found.state.cid, level: 1 });
  await succeeds(20_000);
  expect([found.state.name, found.units[0].state.groups, found.units[0].kept('sensing1', {})]).toEqual(
    ['Kitchen sensor', old.units[0].state.groups, expect.objectContaining({ sensitivity: 65535 })]);
  expect(records()).toEqual(before);

  const { units: [light] } = world.device(strip);
  light.show({ level: 0 });
  found.walkPast();
  expect(light.state).toMatchObject(shown);
});
