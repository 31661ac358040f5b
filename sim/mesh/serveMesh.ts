import { WebSocketServer } from 'ws';
import type { CallName } from '../../app/mesh/QxBleApi/types';
import type { AirItem } from '../../app/mesh/frames/airPanels';
import { homes, type SimDevice, type SimHome } from '../data/homes';
import type { Installation, Reply } from '../installation';
import type { Device } from './Device';
import { changeClimate } from './kinds/airPanel';
import { hearLine } from './kinds/serialModule';
import type { KeyMoment } from './keys';
import { MeshWorld, type WorldOptions } from './MeshWorld';
import type { DeviceState } from './state';
import type { Shown } from './Unit';

/** Changes that a browser test can make to devices and phones, as JSON. */
interface DeviceChange {
  isOffline?: boolean;
  isSilent?: boolean;
  refusesDeletion?: boolean;
  deafTo?: CallName[];
  isUnlinkable?: boolean;
  distanceM?: number;
  refusesAddress?: boolean;
  isShorted?: boolean;
  rebootFlag?: number;
  linkDownFlag?: number;
  /** Wakes a battery device. */
  isTouched?: boolean;
  /** An event of a key. Keys are counted from 0. */
  key?: { button: number; moment: KeyMoment };
  /** Someone walks past the sensor. */
  isPassed?: boolean;
  /** As with other firmware. */
  profileVersion?: number;
  /** A change made at the lamp itself. */
  shown?: Shown & { unit?: number };
  /** A change made at an air panel, or at an indoor unit behind one. */
  climate?: AirItem & { airIndex?: number };
  /** A frame on the wired line of a serial module. */
  heard?: number[];
}

interface PhoneChange {
  isBluetoothOn?: boolean;
  isInRange?: boolean;
  /** Text of the code that the user holds in front of the camera. */
  scanned?: string;
}

/**
 * Serves the devices to the phones, which connect at `/bridge`. Tests change them at
 * `/sim/mesh/device`, `/sim/mesh/phone` and `/sim/mesh/unpack`.
 */
export function serveMesh(installation: Installation, options: WorldOptions & { homes?: readonly SimHome[] } = {}): MeshWorld {
  const world = new MeshWorld(options.homes ?? homes, { record: ([name, ...values]) => installation.record('bridge', name, values), ...options });
  installation.onStop(world.clock.everyMinute(now => void installation.handle('bridge', () => world.runTimers(now))));
  const links = new WebSocketServer({ noServer: true });

  installation.webSocket('/bridge', (request, socket, head) => links.handleUpgrade(request, socket, head, link => {
    const phone = world.phone((event, payload) => link.send(JSON.stringify({ event, payload })));
    link.on('message', text => void installation.handle('bridge', () => {
      const { call, values } = JSON.parse(String(text)) as { call: CallName; values: unknown[] };
      phone.call(call, values);
    }));
    link.on('close', () => phone.switchOff());
  }));

  const on = <Body>(path: string, answer: (body: Body) => unknown) =>
    installation.route('page', `/sim/mesh/${path}`, ({ body }): Reply => ({ body: answer(body as Body) ?? {} }));

  on('devices', () => [...world.meshes.values()].flatMap(({ meshId, devices }) => [...devices.values()].map(({ state }) => ({ meshId, ...state }))));
  on('device', ({ btAddr, ...change }: DeviceChange & { btAddr: string }) => changeDevice(world.device(btAddr), change));
  on('phone', ({ isBluetoothOn, isInRange, scanned }: PhoneChange) => {
    world.heldCode = scanned ?? world.heldCode;
    for (const phone of world.phones) {
      if (isBluetoothOn !== undefined) phone.setBluetooth(isBluetoothOn);
      if (isInRange !== undefined) phone.setInRange(isInRange);
      if (scanned) phone.tell('onScanData', scanned);
    }
  });
  on('clock', ({ hour, minute, lux }: { hour?: number; minute?: number; lux?: number }) => {
    if (hour !== undefined) world.clock.turnTo(hour, minute);
    world.clock.lux = lux ?? world.clock.lux;
  });
  on('unpack', ({ device, changed }: { device: SimDevice; changed?: Partial<DeviceState> }) => world.unpack(device, changed).state);

  installation.onStop(() => {
    for (const link of links.clients) link.terminate();
    links.close();
    world.save();
  });
  return world;
}

/** Sets properties of a device, and simulates what happens to it. */
function changeDevice(device: Device, { isShorted, isTouched, key, isPassed, profileVersion, shown, climate, heard, ...habits }: DeviceChange): void {
  Object.assign(device, habits);
  if (isShorted) device.shortCircuit();
  if (isTouched) device.touch();
  if (key) device[key.moment](key.button);
  if (isPassed) device.walkPast();
  device.state.profileVersion = profileVersion ?? device.state.profileVersion;
  if (shown) device.units[shown.unit ?? 0].changeByHand(shown);
  if (climate) changeClimate(device, climate);
  if (heard) hearLine(device, heard);
}
