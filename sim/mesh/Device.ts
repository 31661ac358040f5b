import type { BridgeDevice } from '../../app/core/types/mesh';
import { hexStringToBytesInv } from '../../app/mesh/BleUtil/addresses';
import { VENDOR_OP_LUMENO, vendorOpcode } from '../../app/mesh/frames/operations';
import { MeshProfileConst } from '../../app/mesh/profile';
import type { BridgeEventName, CallName } from '../../app/mesh/QxBleApi/types';
import { models } from '../data/models';
import type { Behaviour } from './commands';
import type { FirmwareHabits } from './FirmwareReceiver';
import { playKey } from './keys';
import { behaviourOf } from './kinds';
import type { Mesh } from './Mesh';
import { type Movement, sense } from './movement';
import type { Network } from './Phone';
import type { DeviceState } from './state';
import { Unit, type Told } from './Unit';

const TOUCH_DELAY_MS = 3000;
const lookingFor: CallName[] = ['pingLowPower', 'clientControlTargetGet'];

/** One device of a simulated home. */
export class Device {
  /** No power: the device neither acts nor reports. */
  isOffline = false;
  /** Temporarily not in its mesh, because it restarts or accepts a direct link. */
  isAway = false;
  /** Executes commands but never answers. */
  isSilent = false;
  refusesDeletion = false;
  /** Calls that don't reach the device. */
  deafTo: readonly CallName[] = [];
  /** Refuses direct links from phones. */
  isUnlinkable = false;
  /** Refuses any address but its own. */
  refusesAddress = false;
  /** Keeps its settings when it leaves its mesh the next time. */
  keepsSettings = false;
  /** Reported to phones that scan for devices: it has restarted, or lost the other devices. */
  rebootFlag = 0;
  linkDownFlag = 0;
  readonly firmware: FirmwareHabits = {};
  /** A sleeping battery device receives nothing until someone touches it. */
  isAsleep = false;
  /** Distance from the phone. */
  distanceM = 3;
  /** The mesh that it belongs to; undefined until it is added to one. */
  mesh?: Mesh;
  /** The mesh that it was told to move to. */
  nextMesh?: Network;

  private touching?: NodeJS.Timeout;
  private heldKey?: number;
  private movement?: Movement;

  readonly units: Unit[];
  readonly behaviour: Behaviour;

  constructor(readonly state: DeviceState) {
    this.units = state.units.map((unit, index) => new Unit(this, index, unit));
    this.behaviour = behaviourOf(state);
  }

  get btAddr(): string {
    return this.state.btAddr;
  }

  /** The gateway that also serves the home's LAN, and runs the scenes and timers of the whole home. */
  get isHomeGateway(): boolean {
    return this.state.pid === models.gateway.pid;
  }

  /** The address in frame order (reversed). */
  get addressBytes(): number[] {
    return hexStringToBytesInv(this.btAddr)!;
  }

  /** Signal strength at the phone, in dBm. */
  get rssi(): number {
    return Math.round(-45 - 20 * Math.log10(this.distanceM));
  }

  answer<Name extends BridgeEventName>(event: Name, payload: Told<Name>): void {
    this.report(event, { srcType: MeshProfileConst.SOURCE_ADDRESS_PUBLIC, addr: this.addressBytes, ...payload });
  }

  /** `opcode`: the answer's full opcode on the mesh. */
  answerVendor(opcode: number, data: number[]): void {
    this.answer('onVendorDataReceived', { opcode: (opcode << 16) >> 16, data });
  }

  report(event: string, payload: unknown): void {
    if (!this.isOffline && !this.isAway && !this.isSilent) this.mesh?.report({ event, payload, record: this.record() }, this.addressBytes);
  }

  /** Whether the call doesn't reach the device. If a phone looks for a sleeping one, its user touches the device soon afterwards. */
  misses(call: CallName): boolean {
    if (this.deafTo.includes(call)) return true;
    if (!this.isAsleep) return false;
    if (lookingFor.includes(call)) this.touching ??= setTimeout(() => this.touch(), TOUCH_DELAY_MS).unref();
    return true;
  }

  /** Someone presses a button, or moves in front of the sensor. */
  touch(): void {
    clearTimeout(this.touching);
    this.touching = undefined;
    this.isAsleep = false;
    this.mesh?.perform(['pingLowPower', this.addressBytes]);
  }

  /** Key down. Keys are counted from 0. */
  press(key: number): void {
    if (this.isOffline) return;
    if (this.state.lowPower) this.touch();
    this.heldKey = undefined;
    playKey(this, key, 'press');
  }

  hold(key: number): void {
    if (!this.isOffline && playKey(this, key, 'hold')) this.heldKey = key;
  }

  /** Key up. After a long press, the action of a short press doesn't run. */
  release(key: number): void {
    if (!this.isOffline && this.heldKey !== key) playKey(this, key, 'release');
    this.heldKey = undefined;
  }

  /** Someone walks past the sensor. Its later actions are timed from the last movement. */
  walkPast(): void {
    if (this.isOffline) return;
    if (this.state.lowPower) this.touch();
    this.movement?.goesOn();
    this.movement = sense(this);
  }

  shortCircuit(): void {
    this.answerVendor(vendorOpcode(VENDOR_OP_LUMENO), [MeshProfileConst.HARD_FAULT]);
  }

  /** The device as the mesh bridge knows it. */
  record(): BridgeDevice {
    const { btAddr, vAddr, name, appId, pid, cid, version, profileVersion } = this.state;
    return {
      btAddrStr: btAddr,
      vAddr,
      deviceName: name,
      appId,
      productId: pid,
      companyId: cid,
      versionMajor: version.major,
      versionMinor: version.minor,
      ver: `${appId} ${version.major}.${version.minor}`,
      profileVer: profileVersion,
      rssi: this.rssi,
      child_rssi_list: [-55, -60],
      vendorList: [{ data: this.mesh?.meshId ?? '' }],
      unitInfoList: this.units.map(unit => unit.info()),
    };
  }
}
