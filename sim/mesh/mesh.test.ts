import { closingFrame } from '../../app/mesh/frames/buttonConfiguration';
import { backlightHours } from '../../app/mesh/frames/panels';
import { homeFromSeed, homes, unpacked } from '../data/homes';
import { MeshWorld } from './MeshWorld';
import type { Phone } from './Phone';

const EVERYONE = [-1, -1, -1, -1];
const OP5 = 5 - 0x8000;

interface Heard {
  [event: string]: unknown[];
}

let world: MeshWorld;
let phone: Phone;
let heard: Heard;

async function until(event: string, count = 1): Promise<void> {
  while ((heard[event]?.length ?? 0) < count) await new Promise(resolve => setTimeout(resolve, 1));
}
const found = (name: string) => [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;

function take(event: string): unknown[] {
  const payloads = heard[event] ?? [];
  delete heard[event];
  return payloads;
}

beforeEach(async () => {
  world = new MeshWorld(homes, { paceMs: 1 });
  heard = {};
  phone = world.phone((event, payload) => (heard[event] ??= []).push(payload));
  phone.call('switchNet', ['1001', '4711', 'Lakeside', true]);
  await until('deviceNum');
});

afterEach(() => phone.switchOff());

test('joining reports the number of devices, and a ping lists them', async () => {
  // One sensor sleeps.
  const length = homes[0].meshes[0].devices.length - 1;
  expect([take('onMeshStatus'), take('deviceNum')]).toEqual([[3, 1], [length]]);
  found('Desk lamp').isOffline = true;
  phone.call('pingDelay', [EVERYONE, 0, 0]);
  await until('allDevices');
  expect(take('pingNum').pop()).toBe(length - 1);
  expect(take('load')).toEqual([0, 1]);
  const [devices] = take('allDevices') as { deviceName: string; unitInfoList: unknown[] }[][];
  expect(devices).toHaveLength(length - 1);
  expect(devices.find(({ deviceName }) => deviceName === 'Worktop')?.unitInfoList).toHaveLength(4);
});

test('no lamp is reached with an empty address, a wrong password, Bluetooth off, or out of range', async () => {
  const lamp = found('Floor lamp');
  const switchOn = () => phone.call('onoffSet', [lamp.addressBytes, 0, true, 0, 0, 2]);
  phone.call('onoffSet', [[], 0, true, 0, 0, 2]);
  take('onMeshStatus');
  phone.call('switchNet', ['1001', '0000', 'Lakeside', true]);
  await until('onMeshStatus', 2);
  switchOn();
  phone.call('switchNet', ['1001', '4711', 'Lakeside', true]);
  await until('onMeshStatus', 4);
  phone.setBluetooth(false);
  switchOn();
  phone.setBluetooth(true);
  await until('onMeshStatus', 7);
  phone.setInRange(false);
  switchOn();
  expect(take('onMeshStatus')).toEqual([3, 9, 3, 1, 0, 3, 1, 0]);
  expect(take('bluetoothState')).toEqual(['off', 'on']);
  expect(lamp.units[0].isOn).toBe(false);

  phone.call('setDataTransmitByBLE', [false]);
  for (const mesh of [['', '', ''], ['1001', '0000', ''], ['1001', '4711', '']]) {
    phone.call('API_set_mesh_info', [...mesh, true]);
    switchOn();
  }
  expect(take('onDataGenerated')).toHaveLength(1);
});

test('units only apply the values that they support, alone or as a group', () => {
  phone.call('ctlSetGroup', [160, 32750, 6550, 0, 0, 0, 0]);
  phone.call('hslSet', [found('Light strip').addressBytes, 0, -1, 1000, -1, 2]);
  phone.call('levelSetGroupWithGroups', [2, 655, 0, 0, 0, []]);
  const shown = (name: string, unit = 0) => {
    const { level, temperature, hue } = found(name).units[unit].state;
    return [level, temperature, hue];
  };
  expect(shown('Ceiling lamp')).toEqual([32750, 6550, 0]);
  expect(shown('Floor lamp')).toEqual([0, 32767, 0]);
  expect(shown('Light strip')).toEqual([65535, 32767, 1000]);
  expect([shown('Worktop', 3)[0], shown('Extractor light')[0], shown('Kitchen switch', 1)[0]]).toEqual([655, 65535, 65535]);
  expect(take('onCTLStatus')).toHaveLength(3);
});

test('a scene restores its units, and is removed from them when it is deleted', () => {
  const [lamp, strip] = [found('Floor lamp'), found('Light strip')];
  phone.call('levelSet', [lamp.addressBytes, 0, 6550, 0, 0, 2]);
  phone.call('sceneAdd', [lamp.addressBytes, 0, 9, 0, 0, 1]);
  phone.call('sceneAddWithParameter', [strip.addressBytes, 0, 9, 5, [0xee, 0x7f, 200, 0, 255, 255], 0, 0, 0]);
  phone.call('onoffSetWithAutoGroup', [0, false, 0, 0, 0]);
  const levels = () => [lamp.units[0].state.level, strip.units[0].state.level, strip.units[0].state.hue];
  expect(levels()).toEqual([0, 0, 0]);
  phone.call('sceneRecallWithGroups', [EVERYONE, -2147418113, 9, 0, 0, 0, false, []]);
  expect(levels()).toEqual([6550, 0x7fee, 200]);
  phone.call('sceneDel', [EVERYONE, -2147418113, 9, 0]);
  expect(Object.keys({ ...lamp.units[0].state.scenes, ...strip.units[0].state.scenes })).not.toContain('9');
});

test('settings and buttons answer with the frames that the app declares', () => {
  const panel = found('Door panel').addressBytes;
  const hours = { startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 };
  phone.call('vendorSend', [panel, 0, 5, backlightHours.set(hours)]);
  phone.call('vendorSend', [panel, 0, 5, backlightHours.get()]);
  phone.call('vendorSend', [panel, 0, 0x7ffa, [2, 3, 7, 7]]);
  phone.call('vendorSend', [panel, 0, 0x7ffa, closingFrame()]);
  phone.call('vendorSend', [panel, 0, 0x7ff9, [2]]);
  const answers = take('onVendorDataReceived') as { opcode: number; data: number[]; addr: number[] }[];
  expect(answers.map(({ opcode }) => opcode)).toEqual([OP5, OP5, -5, -5, -5]);
  expect(backlightHours.read(answers[0].data)).toEqual({ status: 0 });
  expect(backlightHours.read(answers[1].data)?.value).toMatchObject(hours);
  expect(answers.slice(2).map(({ data }) => data)).toEqual([[0], [9], [2, 3, 7, 7]]);
  expect(answers[0].addr).toEqual(panel);
});

test('a device can be silent, reject its deletion, or be deleted and added again', async () => {
  const [lamp, desk] = [found('Floor lamp'), found('Desk lamp')];
  lamp.isSilent = true;
  phone.call('onoffSet', [lamp.addressBytes, 0, true, 0, 0, 2]);
  expect([lamp.units[0].isOn, take('onOnoffStatus')]).toEqual([true, []]);

  desk.refusesDeletion = true;
  phone.call('deleteDevice', [desk.addressBytes, 0, 2]);
  desk.refusesDeletion = false;
  phone.call('deleteDevice', [desk.addressBytes, 0, 2]);
  expect((take('onDeviceDeleted') as { status: number }[]).map(({ status }) => status)).toEqual([1, 0]);

  phone.call('API_scan_discoverable_dev', [true]);
  const scanned = (take('onDiscoverableDeviceFound') as { btAddr: string }[]).map(({ btAddr }) => btAddr);
  expect(scanned).toEqual([...unpacked.map(({ btAddr }) => btAddr), desk.btAddr]);
  phone.call('addSingleDevice', [desk.btAddr]);
  await until('onDeviceAddStatus');
  expect(take('onDeviceAddStatus')).toEqual([{ status: 0, addr: desk.btAddr }]);
  expect(desk.mesh?.meshId).toBe('1001');

  const panel = found('Door panel');
  phone.call('deleteDevice', [panel.addressBytes, 0, 2]);
  expect(panel.state.buttons).toEqual({});
});

test('a remote without groups only leaves its home until it has its new firmware', () => {
  const remote = found('Bedside panel');
  remote.units[0].state.groups = [];
  phone.call('exitDevice', [remote.addressBytes]);
  expect([remote.isAway, remote.mesh?.meshId]).toEqual([true, '1001']);
});

test('frames reach the same lamp through a gateway, and its answer comes back', async () => {
  const lamp = found('Floor lamp');
  const frames: number[][] = [];
  world.onFrame(frame => frames.push(frame));
  phone.call('exitNet', []);
  phone.call('setDataTransmitByBLE', [false]);
  phone.call('levelSet', [lamp.addressBytes, 0, 6550, 0, 0, 2]);
  const [{ data }] = take('onDataGenerated') as { data: number[] }[];
  world.receiveFrame(data.map((byte, i) => (i === 6 ? byte + 1 : byte)), '1001');
  expect(lamp.units[0].isOn).toBe(false);
  world.receiveFrame(data, '1001');
  expect(lamp.units[0].state.level).toBe(6550);
  expect(frames).toHaveLength(1);
  phone.call('appLayerRecvData', [frames[0]]);
  expect(take('onLevelStatus')).toMatchObject([{ addr: lamp.addressBytes, level: 6550 }]);

  found('Gateway').isOffline = true;
  phone.call('levelSet', [lamp.addressBytes, 0, 0, 0, 0, 2]);
  world.receiveFrame((take('onDataGenerated') as { data: number[] }[])[0].data, '1001');
  world.receiveFrame([3, 255, 255, 255, 255, 32, 1, 2, 3], '1001');
  expect(lamp.units[0].state.level).toBe(6550);
});

test('pings to two meshes through their gateways each go to the right one', async () => {
  phone.call('setDataTransmitByBLE', [false]);
  for (const meshId of ['1002', '1003', '']) {
    phone.call('setDataTransmitMeshID', [meshId]);
    if (meshId) phone.call('pingDelay', [EVERYONE, 0, 0]);
  }
  await until('onDataGenerated', 2);
  expect((take('onDataGenerated') as { uuid: string }[]).map(({ uuid }) => uuid)).toEqual(['1002', '1003']);
});

test('homes of any size are generated from a number, which always gives the same home', () => {
  const addresses = homeFromSeed(7, 1000).meshes[0].devices.map(({ btAddr }) => btAddr);
  expect(new Set(addresses).size).toBe(1000);
  expect(homeFromSeed(7, 1000)).toEqual(homeFromSeed(7, 1000));
  expect(homeFromSeed(8, 1000)).not.toEqual(homeFromSeed(7, 1000));
});
