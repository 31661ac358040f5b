import { AIRCONDITION_CHANGE } from '../../app/mesh/frames/airPanels';
import { VENDOR_OP_LUMENO, vendorOpcode } from '../../app/mesh/frames/operations';
import { Clock } from '../Clock';
import { keyTargets, PROFILE_VERSION, unitsOf, unpacked, type SimDevice, type SimHome } from '../data/homes';
import { models } from '../data/models';
import type { FirmwarePart, GatewayMesh, KeyPress } from '../relay';
import { SavedFile, type SaveOptions } from '../savedFile';
import { followRhythm, runDueTimers } from './abilities/day';
import { storedScene } from './abilities/scenes';
import { BusGateway, newBusGateways, type BusState } from './BusGateway';
import { Device } from './Device';
import { sceneKey, toggleKey } from './keys';
import { Mesh, type MeshState } from './Mesh';
import { roomLink } from './movement';
import { Phone, type Network } from './Phone';
import { readCommand, reportFrame, type Command, type Report } from './relayFrames';
import { newDevice, type DeviceState } from './state';

/** Action of a key; 0 is pressed, 2 is held. */
const RELEASED = 1;
const UPGRADE_CHANNEL = 253;

interface WorldState {
  meshes: (MeshState & { devices: DeviceState[] })[];
  /** Devices that are in no mesh. */
  nearby: DeviceState[];
  busGateways?: BusState[];
}

export interface WorldOptions extends SaveOptions {
  /** Delay of joining, pinging and adding. */
  paceMs?: number;
  /** Length of one second for the sensors. */
  secondMs?: number;
  /** Called for every call that a phone makes. */
  record?: (command: Command) => void;
}

/**
 * The devices of all homes. Phones reach them over Bluetooth, and gateways forward frames to and from
 * them, so that every transport ends at the same lamp.
 */
export class MeshWorld implements GatewayMesh {
  readonly meshes = new Map<string, Mesh>();
  readonly nearby = new Map<string, Device>();
  readonly phones = new Set<Phone>();
  readonly busGateways: BusGateway[];
  sceneRunnerOf: GatewayMesh['sceneRunnerOf'] = () => undefined;
  readonly paceMs: number;
  /** Text of the code in front of the phones' cameras. If empty, they see the code on the box of the nearest new device. */
  heldCode = '';
  /** An address at which nothing answers. */
  lanHostOf: GatewayMesh['lanHostOf'] = () => '127.0.0.254';
  readonly clock: Clock;

  private readonly keyListeners: ((press: KeyPress, meshId: string) => void)[] = [];
  private readonly gatewayListeners: ((meshId: string) => void)[] = [];
  private readonly frameListeners: ((frame: number[], meshId: string) => void)[] = [];
  private readonly file: SavedFile<WorldState>;

  constructor(homes: readonly SimHome[], private readonly options: WorldOptions = {}) {
    this.paceMs = options.paceMs ?? 100;
    this.clock = new Clock(options.secondMs);
    this.file = new SavedFile(() => this.state(), options);
    const saved = this.file.read();
    this.busGateways = (saved?.busGateways ?? newBusGateways()).map(state => new BusGateway(state));
    if (saved) this.load(saved);
    else {
      for (const home of homes) this.furnish(home);
      for (const device of unpacked) this.unpack(device);
    }
  }

  /** The device with this address, in any mesh or in none. */
  device(btAddr: string): Device {
    const found = [...this.meshes.values()].map(({ devices }) => devices.get(btAddr)).find(device => device) ?? this.nearby.get(btAddr);
    if (!found) throw new Error(`no device ${btAddr}`);
    return found;
  }

  /** The device with this address that answers a phone; a dead one may have had the address before. A virtual address is the end of a Bluetooth address. */
  inReach(address: string): Device | undefined {
    const known = [...this.meshes.values(), { devices: this.nearby }].flatMap(({ devices }) => [...devices.values()]);
    return known.find(({ btAddr, isOffline }) => btAddr.endsWith(address) && !isOffline);
  }

  /** Puts a new device near the phones. `changed` makes it another product. */
  unpack(device: SimDevice, changed: Partial<DeviceState> = {}): Device {
    const unpacked = new Device({ ...newDevice(device), ...changed });
    this.lieNearby(unpacked);
    return unpacked;
  }

  private lieNearby(device: Device): void {
    this.nearby.set(device.btAddr, device);
    for (const phone of this.phones) phone.discover(device);
  }

  /** The first phone that names an unknown mesh creates it. Undefined for a wrong password or an empty id. */
  mesh({ meshId, password, name }: Network): Mesh | undefined {
    const known = this.meshes.get(meshId);
    if (known || !meshId) return known?.state.password === password ? known : undefined;
    return this.addMesh({ meshId, password, name, groupNames: {}, sceneNames: {} });
  }

  phone(deliver: (event: string, payload?: unknown) => void): Phone {
    const phone = new Phone(this, deliver);
    this.phones.add(phone);
    return phone;
  }

  record(command: Command): void {
    this.options.record?.(command);
    this.file.saveSoon();
  }

  /** Runs the devices' own timers and rhythms. */
  runTimers(now: Date): void {
    for (const mesh of this.meshes.values()) {
      const units = mesh.online.flatMap(device => device.units);
      for (const unit of units) followRhythm(unit, now);
      for (const command of units.flatMap(unit => runDueTimers(unit, now))) mesh.perform(command);
    }
  }

  // traffic through gateways

  deviceCount(meshId: string): number {
    const mesh = this.meshes.get(meshId);
    return mesh && hasGateway(mesh) ? mesh.awake.length : 0;
  }

  receiveFrame(frame: number[], meshId: string): void {
    const mesh = this.meshes.get(meshId);
    const command = readCommand(frame);
    if (mesh && command && hasGateway(mesh)) mesh.perform(command);
    this.file.saveSoon();
  }

  takeFirmware(part: FirmwarePart, meshId: string): void {
    const mesh = this.meshes.get(meshId);
    if (mesh && hasGateway(mesh)) mesh.firmware.take(part);
  }

  installFirmware(file: string, meshId: string): void {
    this.meshes.get(meshId)?.firmware.install(file);
  }

  hasHomeGateway(meshId: string): boolean {
    return [...(this.meshes.get(meshId)?.devices.values() ?? [])].some(device => device.isHomeGateway);
  }

  onHomeGateway(listener: (meshId: string) => void): void {
    this.gatewayListeners.push(listener);
  }

  tellOfScenes(meshId: string): void {
    const mesh = this.meshes.get(meshId);
    if (mesh && hasGateway(mesh)) mesh.report({ event: 'onAdvancedSceneChanged', payload: 1 });
  }

  tellOfAir(meshId: string): void {
    const gateway = [...(this.meshes.get(meshId)?.devices.values() ?? [])].find(({ isHomeGateway }) => isHomeGateway);
    gateway?.answerVendor(vendorOpcode(VENDOR_OP_LUMENO), [AIRCONDITION_CHANGE]);
  }

  tellOfUpgrade(meshId: string): void {
    this.meshes.get(meshId)?.report({ event: 'onChannelDataReceived', payload: { channel: UPGRADE_CHANNEL } });
  }

  onFrame(listener: (frame: number[], meshId: string) => void): void {
    this.frameListeners.push(listener);
  }

  onKey(listener: (press: KeyPress, meshId: string) => void): void {
    this.keyListeners.push(listener);
  }

  private hear(mesh: Mesh, report: Report, from: number[]): void {
    for (const phone of this.phones) phone.overhear(mesh, report, from);
    if (!this.frameListeners.length || !hasGateway(mesh)) return;
    const frame = reportFrame(from, report);
    for (const listener of this.frameListeners) listener(frame, mesh.meshId);
  }

  // saved state

  private addMesh(state: MeshState): Mesh {
    const mesh = new Mesh(state, {
      heard: (from, report, address) => this.hear(from, report, address),
      dismissed: device => this.lieNearby(device),
      neighbour: network => this.mesh(network),
      sceneRunner: meshId => this.sceneRunnerOf(meshId),
      lanHostOf: meshId => this.lanHostOf(meshId),
      admitted: ({ meshId }, device) => {
        if (device.isHomeGateway) for (const listener of this.gatewayListeners) listener(meshId);
      },
      keyActed: ({ btAddr }, key, action) => {
        if (action === RELEASED && hasGateway(mesh)) for (const listener of this.keyListeners) listener({ btAddr, key }, mesh.meshId);
      },
      clock: this.clock,
    });
    this.meshes.set(state.meshId, mesh);
    return mesh;
  }

  furnish(home: SimHome): void {
    const { rooms, groups, scenes, meshes } = home;
    const roomNames = rooms.flatMap(({ id, name }) => [id, id + 32, id + 64].map(face => [face, name]));
    const groupNames = Object.fromEntries([[0, ''], [32, ''], [64, ''], ...roomNames, ...groups.map(({ id, name }) => [id, name])]) as Record<string, string>;
    for (const simMesh of meshes) {
      const { meshId, password, name, devices } = simMesh;
      const mesh = this.addMesh({ meshId, password, name, groupNames: { ...groupNames }, sceneNames: {} });
      for (const device of devices) {
        const state = newDevice(device, unitsOf(device));
        keyTargets(device, simMesh).forEach((lamp, key) => (state.buttons[key] = toggleKey(key, lamp)));
        if (state.kind === 'switch' && device.scene !== undefined) state.buttons[state.buttonCount - 1] = sceneKey(state.buttonCount - 1, device.scene);
        if (state.kind === 'sensor' && device.model !== 'olderSensor') state.buttons[0] = roomLink(device);
        const admitted = new Device(state);
        // No one has walked past the sensor yet.
        admitted.isAsleep = state.kind === 'sensor' && state.lowPower;
        mesh.admit(admitted);
      }
      for (const { id, name: sceneName, items } of scenes) {
        mesh.state.sceneNames[id] = sceneName;
        for (const item of items) {
          const unit = mesh.devices.get(item.bdAddr ?? '')?.units[item.unit ?? 0];
          if (unit) unit.state.scenes[id] = storedScene(item);
        }
      }
    }
  }

  private load({ meshes, nearby }: WorldState): void {
    /** Homes saved by earlier versions have no profile versions. */
    const revived = (state: DeviceState) => new Device(Object.assign({ profileVersion: PROFILE_VERSION }, state));
    for (const { devices, ...state } of meshes) {
      const mesh = this.addMesh(state);
      for (const device of devices) mesh.admit(revived(device));
    }
    for (const device of nearby) this.lieNearby(revived(device));
  }

  private state(): WorldState {
    return {
      meshes: [...this.meshes.values()].map(mesh => ({ ...mesh.state, devices: [...mesh.devices.values()].map(device => device.state) })),
      nearby: [...this.nearby.values()].map(device => device.state),
      busGateways: this.busGateways.map(({ state }) => state),
    };
  }

  save(): void {
    this.file.save();
  }
}

/** A new bridge has no network settings yet. */
const hasGateway = (mesh: Mesh): boolean => mesh.online.some(({ state: { kind, pid, settings } }) => kind === 'gateway' && (pid !== models.bridge.pid || !!settings.wifi));
