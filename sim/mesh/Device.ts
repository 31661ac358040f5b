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
import { sense } from './movement';
import type { Network } from './Phone';
import type { DeviceState } from './state';
import { Unit, type Told } from './Unit';

const TOUCH_DELAY_MS = 3000;
const lookingFor: CallName[] = ['pingLowPower', 'clientControlTargetGet'];

/** One device of a simulated home. */
export class Device {
  /** Without power: it does and says nothing. */
  isOffline = false;
  /** For a while it has no part in its mesh: it restarts, or makes way for a direct link. */
  isAway = false;
  /** Does what it is told and never says so. */
  isSilent = false;
  refusesDeletion = false;
  /** Calls that do not get through to it. */
  deafTo: readonly CallName[] = [];
  /** No phone gets a direct link to it. */
  isUnlinkable = false;
  /** It takes no address but its own. */
  refusesAddress = false;
  /** It stays as it is when it leaves its mesh the next time. */
  keepsSettings = false;
  /** What it tells of itself to whoever scans for devices: it has restarted, or lost the others. */
  rebootFlag = 0;
  linkDownFlag = 0;
  readonly firmware: FirmwareHabits = {};
  /** A battery device hears nothing until somebody touches it. */
  isAsleep = false;
  /** From the phone. */
  distanceM = 3;
  /** The mesh that it belongs to; none while it waits to be added. */
  mesh?: Mesh;
  /** The mesh that it has been told to go over to. */
  nextMesh?: Network;

  private touching?: NodeJS.Timeout;
  private heldKey?: number;
  private forgetMovement?: () => void;

  readonly units: Unit[];
  readonly behaviour: Behaviour;

  constructor(readonly state: DeviceState) {
    this.units = state.units.map((unit, index) => new Unit(this, index, unit));
    this.behaviour = behaviourOf(state);
  }

  get btAddr(): string {
    return this.state.btAddr;
  }

  /** Its other end is the home's LAN, with the scenes and timers of the whole home. */
  get isHomeGateway(): boolean {
    return this.state.pid === models.gateway.pid;
  }

  /** The address as frames hold it: last byte first. */
  get addressBytes(): number[] {
    return hexStringToBytesInv(this.btAddr)!;
  }

  /** How strong a phone hears it, in dBm. */
  get rssi(): number {
    return Math.round(-45 - 20 * Math.log10(this.distanceM));
  }

  answer<Name extends BridgeEventName>(event: Name, payload: Told<Name>): void {
    this.report(event, { srcType: MeshProfileConst.SOURCE_ADDRESS_PUBLIC, addr: this.addressBytes, ...payload });
  }

  /** `opcode` is what the answer carries on the mesh. */
  answerVendor(opcode: number, data: number[]): void {
    this.answer('onVendorDataReceived', { opcode: (opcode << 16) >> 16, data });
  }

  report(event: string, payload: unknown): void {
    if (!this.isOffline && !this.isAway && !this.isSilent) this.mesh?.report({ event, payload, record: this.record() }, this.addressBytes);
  }

  /** People go and touch a sleeping device when their phone looks for it. */
  misses(call: CallName): boolean {
    if (this.deafTo.includes(call)) return true;
    if (!this.isAsleep) return false;
    if (lookingFor.includes(call)) this.touching ??= setTimeout(() => this.touch(), TOUCH_DELAY_MS).unref();
    return true;
  }

  /** Somebody presses a button, or moves in front of the sensor. */
  touch(): void {
    clearTimeout(this.touching);
    this.touching = undefined;
    this.isAsleep = false;
    this.mesh?.perform(['pingLowPower', this.addressBytes]);
  }

  /** A finger goes down on a key, counted from 0. */
  press(key: number): void {
    if (this.isOffline) return;
    if (this.state.lowPower) this.touch();
    this.heldKey = undefined;
    playKey(this, key, 'press');
  }

  /** It stays there. */
  hold(key: number): void {
    if (!this.isOffline && playKey(this, key, 'hold')) this.heldKey = key;
  }

  /** It leaves the key: what a held key did is not followed by what a short press does. */
  release(key: number): void {
    if (!this.isOffline && this.heldKey !== key) playKey(this, key, 'release');
    this.heldKey = undefined;
  }

  /** Somebody walks past the sensor; what it does later counts from the last time. */
  walkPast(): void {
    if (this.isOffline) return;
    if (this.state.lowPower) this.touch();
    this.forgetMovement?.();
    this.forgetMovement = sense(this);
  }

  /** The device's load is shorted, and it says so. */
  shortCircuit(): void {
    this.answerVendor(vendorOpcode(VENDOR_OP_LUMENO), [MeshProfileConst.HARD_FAULT]);
  }

  /** What the mesh bridge knows of the device. */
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
