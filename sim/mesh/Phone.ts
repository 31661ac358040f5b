import type { BridgeDevice } from '../../app/core/types/mesh';
import { byte2BtAddr } from '../../app/mesh/BleUtil/addresses';
import { MeshState } from '../../app/mesh/QxBleApi/meshState';
import { phoneCalls } from '../../app/mesh/QxBleApi/phoneCalls';
import type { BridgeEventName, BridgeEvents, CallName } from '../../app/mesh/QxBleApi/types';
import { showToAppleHome } from './appleHome';
import { BusLinks } from './BusGateway';
import type { Device } from './Device';
import { DirectLink } from './DirectLink';
import type { Mesh } from './Mesh';
import type { MeshWorld } from './MeshWorld';
import { operationsOf } from './phoneOperations';
import { commandFrame, type Command, type Report } from './relayFrames';

export interface Network {
  meshId: string;
  password: string;
  name: string;
}

/** How many times slower answers are through a gateway. A ping must not end before the first answer can arrive. */
const SLOWER_BY_GATEWAY = 10;

const NEXT_ATTEMPT_MS = 5000;

/** One phone with its mesh stack: the other end of the app's bridge. */
export class Phone {
  isBluetoothOn = true;
  /** Within range of a device of the mesh. */
  isInRange = true;
  /** If false, frames are passed to the app, which sends them another way. */
  sendsByBluetooth = true;
  isScanning = false;
  /** Sends log messages to the app, for debugging. */
  tellsLog = false;
  /** The mesh that was joined or selected last. */
  network?: Network;
  /** The mesh for the next frames that the app sends. */
  targetMeshId = '';
  /** The devices of its mesh, as far as the phone knows them. */
  readonly devices = new Map<string, BridgeDevice>();
  readonly link = new DirectLink(this);
  readonly bus = new BusLinks(this);
  /** Stored in the NFC tag of the driver that the phone is held to. */
  dutyCycle = 72;
  letGo = () => {};

  private joined?: Mesh;
  /** True from the first join until the app leaves the mesh: meanwhile, the phone reconnects by itself. */
  private isWanted = false;
  /** The count that was last reported to the app. */
  private deviceCount = 0;
  private stopJoining?: () => void;
  /** The devices that have answered this phone's latest ping. Undefined before its first one. */
  private pinged?: Set<string>;
  private stopPinging?: () => void;
  private readonly pending = new Set<() => void>();
  private readonly operations = operationsOf(this);

  constructor(readonly world: MeshWorld, private readonly deliver: (event: string, payload?: unknown) => void) {}

  get mesh(): Mesh | undefined {
    return this.joined;
  }

  call(name: CallName, values: unknown[]): void {
    this.world.record([name, ...values]);
    if (this.tellsLog) this.tell('onQxLogData', `mesh ${name}`);
    const operation = this.operations[name] as ((...values: unknown[]) => void) | undefined;
    if (operation) operation(...values);
    else if (!(name in phoneCalls)) this.send([name, ...values]);
  }

  /** Schedules a step. The returned function cancels it, and so does switching off the phone. */
  after(delayMs: number, step: () => void): () => void {
    const callOff = () => {
      clearTimeout(timer);
      this.pending.delete(callOff);
    };
    const timer = setTimeout(() => {
      callOff();
      step();
    }, delayMs);
    this.pending.add(callOff);
    return callOff;
  }

  tell<Name extends BridgeEventName>(event: Name, payload: BridgeEvents[Name]): void {
    this.deliver(event, payload);
  }

  send(command: Command, targetMeshId = this.targetMeshId): void {
    if (this.sendsByBluetooth) return this.joined?.perform(command);
    // Frames are encrypted with the mesh's password, so without the right one no device would understand them.
    if (this.selected()) this.tell('onDataGenerated', { uuid: this.meshOf(command, targetMeshId), data: commandFrame(command) });
  }

  /** The mesh whose id and password the app has set last. */
  private selected(): Mesh | undefined {
    return this.network && this.world.mesh(this.network);
  }

  /** The addressed device's own mesh, else the selected one. Frames without a mesh id reach all meshes of the home. */
  private meshOf([, to]: Command, targetMeshId: string): string {
    if (targetMeshId || !Array.isArray(to) || to.length !== 6) return targetMeshId;
    return this.devices.get(byte2BtAddr(to as number[]))?.vendorList[0].data ?? this.network?.meshId ?? '';
  }

  // joining

  join(network: Network): void {
    this.network = network;
    this.isWanted = true;
    this.joined = undefined;
    this.pinged = undefined;
    this.stopJoining?.();
    if (!this.isBluetoothOn) return;
    this.tell('onMeshStatus', MeshState.JOINING);
    this.stopJoining = this.after(this.world.paceMs, () => {
      if (!this.isInRange) return this.failAgain();
      this.joined = this.world.mesh(network);
      if (!this.joined) return this.tell('onMeshStatus', MeshState.WRONG_PASSWORD);
      if (!this.joined.online.length) {
        this.joined = undefined;
        return this.tell('onMeshStatus', MeshState.JOIN_FAILED);
      }
      this.tell('onMeshStatus', MeshState.JOINED);
      this.countDevices(this.joined.awake.length);
    });
  }

  private failAgain(): void {
    this.tell('onMeshStatus', MeshState.JOIN_FAILED);
    this.stopJoining = this.after(NEXT_ATTEMPT_MS, () => this.failAgain());
  }

  leave(): void {
    this.isWanted = false;
    this.lose();
  }

  private lose(): void {
    this.stopJoining?.();
    if (this.joined) this.tell('onMeshStatus', MeshState.LOST);
    this.joined = undefined;
  }

  setBluetooth(isOn: boolean): void {
    this.isBluetoothOn = isOn;
    this.tell('bluetoothState', isOn ? 'on' : 'off');
    this.moved();
  }

  setInRange(isInRange: boolean): void {
    this.isInRange = isInRange;
    this.moved();
  }

  private moved(): void {
    if (!this.isBluetoothOn || !this.isInRange) this.lose();
    if (!this.isWanted || !this.isBluetoothOn) return;
    if (!this.isInRange) this.stopJoining = this.after(NEXT_ATTEMPT_MS, () => this.failAgain());
    else if (!this.joined) this.join(this.network!);
  }

  // receiving

  /** Over Bluetooth, the phone hears the mesh that it is in, and the device that it is directly linked to. */
  overhear(mesh: Mesh, report: Report, from: readonly number[]): void {
    if ((mesh !== this.joined || !this.sendsByBluetooth) && !this.link.leadsTo(from)) return;
    this.hear(report);
    if (this.devices.size > this.deviceCount) this.countDevices(this.devices.size);
  }

  private countDevices(count: number): void {
    this.deviceCount = count;
    this.tell('deviceNum', count);
  }

  private recount(): void {
    if (!this.joined) return;
    const { online, awake } = this.joined;
    for (const btAddr of this.devices.keys()) if (!online.some(device => device.btAddr === btAddr)) this.devices.delete(btAddr);
    this.countDevices(awake.length);
  }

  hear({ event, payload, record }: Report): void {
    if (record) this.devices.set(record.btAddrStr, record);
    if (event === 'count') return this.recount();
    if (event === 'pong') return this.countPong(record!.btAddrStr);
    const hasLeft = event === 'onDeviceExited' || (event === 'onDeviceDeleted' && (payload as { status: number }).status === 0);
    if (hasLeft) this.devices.delete(record!.btAddrStr);
    if (event) this.deliver(event, payload);
  }

  /** The ping ends when no more devices answer. Pings of several meshes may run at the same time. */
  startPing(): void {
    if (!this.stopPinging) this.pinged = new Set();
    this.finishPingSoon();
  }

  private countPong(btAddr: string): void {
    // Otherwise the answer is to another phone's ping.
    if (!this.pinged || this.pinged.has(btAddr)) return;
    this.pinged.add(btAddr);
    this.tell('pingNum', this.pinged.size);
    this.finishPingSoon();
  }

  private finishPingSoon(): void {
    this.stopPinging?.();
    const quietMs = this.world.paceMs * (this.sendsByBluetooth ? 1 : SLOWER_BY_GATEWAY);
    this.stopPinging = this.after(quietMs, () => {
      this.stopPinging = undefined;
      this.tell('load', 0);
      this.tell('load', 1);
      this.tell('allDevices', [...this.devices.values()]);
    });
  }

  // devices that are in no mesh

  discover({ btAddr, state }: Device): void {
    if (this.isScanning && this.isBluetoothOn) {
      this.tell('onDiscoverableDeviceFound', { productId: state.pid, companyId: state.cid, btAddr, level: 1, rssi: -50 });
    }
  }

  /** Adds a new device to the mesh that the phone is in, or else to the selected one. */
  add(btAddr: string): void {
    const device = this.world.nearby.get(btAddr);
    this.after(this.world.paceMs, () => {
      const mesh = this.joined ?? this.selected();
      const isAdded = !!device && !!mesh && this.isBluetoothOn && !device.isOffline && this.world.nearby.delete(btAddr);
      if (!isAdded) return this.tell('onDeviceAddStatus', { status: 1, addr: btAddr });
      mesh.admit(device);
      this.devices.set(btAddr, device.record());
      // The phone is linked to the new device, and through it connected to the mesh.
      const isWayIn = !this.joined;
      this.joined = mesh;
      this.tell('onDeviceAddStatus', { status: 0, addr: btAddr });
      // The app may already have left the mesh.
      if (isWayIn && this.joined) this.tell('onMeshStatus', MeshState.JOINED);
      this.countDevices(mesh.awake.length);
      showToAppleHome(this, device);
    });
  }

  switchOff(): void {
    for (const callOff of this.pending) callOff();
    this.bus.close();
    this.joined = undefined;
    this.world.phones.delete(this);
  }
}
