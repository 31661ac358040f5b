import { hexStringToBytes } from '../../app/mesh/BleUtil/addresses';
import { vendorOpcode } from '../../app/mesh/frames/operations';
import type { Address, CallName, MeshCalls } from '../../app/mesh/QxBleApi/types';
import type { Clock } from '../Clock';
import type { SceneRunner } from '../relay';
import { tell } from './abilities/light';
import { sceneCommands } from './abilities/scenes';
import type { MeshCommands } from './commands';
import type { Device } from './Device';
import { FirmwareRelay } from './meshUpgrade';
import type { Network } from './Phone';
import type { Command, Report } from './relayFrames';
import type { Unit } from './Unit';

export interface MeshState {
  meshId: string;
  password: string;
  name: string;
  groupNames: Record<string, string>;
  sceneNames: Record<string, string>;
}

const DELETE = -127;
const FROM_NOBODY: number[] = [];

const isEveryone = (address: Address) => address.length > 0 && address.every(byte => (byte & 0xff) === 0xff);
const isSame = (one: Address, other: Address) => one.length === other.length && one.every((byte, i) => (byte & 0xff) === (other[i] & 0xff));

/** Address of the device through which a phone is connected to the mesh. */
const WAY_IN: Address = [1, 0, 0, 0];

/** One mesh network: its devices, and which of them a call reaches. */
export class Mesh {
  readonly devices = new Map<string, Device>();
  readonly firmware = new FirmwareRelay(this);

  constructor(
    readonly state: MeshState,
    private readonly air: {
      heard(mesh: Mesh, report: Report, from: number[]): void;
      /** The device has left the mesh and waits to be added again. */
      dismissed(device: Device): void;
      neighbour(network: Network): Mesh | undefined;
      sceneRunner(meshId: string): SceneRunner | undefined;
      lanHostOf(meshId: string): string;
      admitted(mesh: Mesh, device: Device): void;
      /** For keys whose action is up to the gateway. */
      keyActed(device: Device, key: number, action: number): void;
      readonly clock: Clock;
    },
  ) {}

  get meshId(): string {
    return this.state.meshId;
  }

  get clock(): Clock {
    return this.air.clock;
  }

  keyActed(device: Device, key: number, action: number): void {
    this.air.keyActed(device, key, action);
  }

  get sceneRunner(): SceneRunner | undefined {
    return this.air.sceneRunner(this.meshId);
  }

  /** LAN address of the home's gateway. */
  get lanHost(): string {
    return this.air.lanHostOf(this.meshId);
  }

  get online(): Device[] {
    return [...this.devices.values()].filter(({ isOffline, isAway }) => !isOffline && !isAway);
  }

  /** Devices that answer a phone and appear in its list. */
  get awake(): Device[] {
    return this.online.filter(({ isAsleep }) => !isAsleep);
  }

  /** Another mesh within range; undefined if the password is wrong. */
  neighbour(network: Network): Mesh | undefined {
    return this.air.neighbour(network);
  }

  admit(device: Device): void {
    device.mesh?.devices.delete(device.btAddr);
    this.devices.set(device.btAddr, device);
    device.mesh = this;
    this.air.admitted(this, device);
  }

  /** The device takes over the address of one that no longer exists. */
  rename(device: Device, btAddr: string): void {
    this.devices.delete(device.btAddr);
    device.state.btAddr = btAddr;
    device.state.vAddr = hexStringToBytes(btAddr)!.slice(2);
    this.devices.set(btAddr, device);
  }

  dismiss(device: Device): void {
    this.devices.delete(device.btAddr);
    device.mesh = undefined;
    if (!device.keepsSettings) {
      Object.assign(device.state, { buttons: {}, settings: {} });
      for (const { state } of device.units) Object.assign(state, { groups: [], scenes: {}, settings: {} });
    }
    device.keepsSettings = false;
    this.air.dismissed(device);
  }

  /** Removes the devices from the mesh temporarily. */
  miss(devices: readonly Device[], seconds: number): void {
    const turn = (isAway: boolean) => {
      for (const device of devices) device.isAway = isAway;
      this.report({ event: 'count' });
    };
    turn(true);
    this.clock.after(seconds, () => turn(false));
  }

  report(report: Report, from = FROM_NOBODY): void {
    this.air.heard(this, report, from);
  }

  /** Changes with every device, every group membership, and every change of a lamp or curtain. */
  fingerprint(): string {
    let hash = 2166136261;
    const content = JSON.stringify(this.awake.map(({ btAddr, state }) => [btAddr, state.pid, state.units.map(({ groups, level }) => [groups, level])]));
    for (let i = 0; i < content.length; i++) hash = Math.imul(hash ^ content.charCodeAt(i), 16777619);
    return (hash >>> 0).toString(16).padStart(8, '0');
  }

  perform([name, ...values]: Command): void {
    const whole = meshCommands[name as keyof MeshCalls] as ((mesh: Mesh, ...values: unknown[]) => void) | undefined;
    if (whole) return whole(this, ...values);
    const [to, ...rest] = values;
    if (typeof to === 'number') this.performInGroup(name, to, rest);
    else if (Array.isArray(to)) for (const device of this.at(to as number[])) performAt(device, name, rest);
  }

  private performInGroup(name: CallName, groupId: number, values: unknown[]): void {
    const units = this.unitsIn(groupId).filter(({ device }) => !device.misses(name));
    const single = name.replace('Group', '') as CallName;
    for (const device of new Set(units.map(unit => unit.device))) {
      const command = deviceCommand(device, single);
      if (command) command(device, ...values);
    }
    for (const unit of units) (unitCommand(unit.device, name) ?? unitCommand(unit.device, single))?.(unit, ...values);
  }

  at(address: Address): Device[] {
    if (isEveryone(address)) return this.online;
    if (isSame(address, WAY_IN)) return this.online.slice(0, 1);
    return this.online.filter(({ addressBytes, state }) => isSame(address, address.length === 6 ? addressBytes : state.vAddr));
  }

  unitsAt(address: Address, unit: number): Unit[] {
    return this.at(address).flatMap(device => chosenUnits(device, unit));
  }

  unitsIn(groupId: number): Unit[] {
    return this.online.flatMap(({ units }) => units.filter(({ state }) => state.groups.includes(groupId)));
  }
}

/** Returns a unit number that stands for several units. It is negative, unlike the number of a single one. */
export const unitsOfMask = (mask: number): number => -(2 ** 31) | mask;

/** A negative number is a bit mask of units. */
export const chosenUnits = ({ units }: Device, unit: number): Unit[] =>
  units.filter(({ index }) => (unit < 0 ? (unit >> index) & 1 : index === unit));

type Runs<Who> = ((who: Who, ...values: unknown[]) => void) | undefined;

const deviceCommand = ({ behaviour }: Device, name: CallName) => behaviour.device?.[name as keyof MeshCalls] as Runs<Device>;

function unitCommand({ behaviour }: Device, name: CallName): Runs<Unit> {
  if (name === 'vendorSend') return (unit, operation, data) => vendorMessage(unit, operation as number, data as number[]);
  return behaviour.units?.[name as keyof MeshCalls] as Runs<Unit>;
}

function performAt(device: Device, name: CallName, values: unknown[]): void {
  if (device.misses(name)) return;
  const command = deviceCommand(device, name);
  if (command) return command(device, ...values);
  const [unit, ...rest] = values;
  for (const chosen of chosenUnits(device, unit as number)) unitCommand(device, name)?.(chosen, ...rest);
}

function vendorMessage(unit: Unit, operation: number, signed: number[]): void {
  const { device } = unit;
  const data = signed.map(byte => byte & 0xff);
  for (const command of device.behaviour.vendor?.[operation] ?? []) {
    const answer = command(device, data, unit);
    if (answer?.length) device.answerVendor(vendorOpcode(operation), answer);
    if (answer) return;
  }
}

function keepName(names: Record<string, string>, type: number, id: number, name: string): void {
  if (type === DELETE) delete names[id];
  else names[id] = name;
}

const GROUPS_CHANGED = 1;

const meshCommands: MeshCommands = {
  ...sceneCommands,
  apiGetFingerPrint: mesh => mesh.report({ event: 'onFingerPrintStatus', payload: mesh.fingerprint() }),
  pingGroup(mesh, groupId) {
    for (const unit of mesh.unitsIn(groupId)) tell(unit, 'onOnoffStatus');
  },
  pingLowPowerAll: mesh => mesh.online.forEach(device => performAt(device, 'pingLowPower', [])),
  delGroupsAll: (mesh, _meshId, _unit, groupId) => mesh.perform(['delGroups', [255, 255, 255, 255], -1, groupId]),
  vendorSendGroupsWithMac: (mesh, groupIds, operation, data) => groupIds.forEach(groupId => mesh.perform(['vendorSendGroup', groupId, operation, data])),
  meshNameSetAll(mesh, name) {
    mesh.state.name = name;
    mesh.report({ event: 'onMeshNameChanged', payload: { status: 0, name } });
  },
  groupNameSetAll(mesh, groupId, _version, name) {
    mesh.state.groupNames[groupId] = name;
    mesh.report({ event: 'onGroupManagementStatusChanged', payload: GROUPS_CHANGED });
  },
  setGroupName: (mesh, type, groupId, name) => keepName(mesh.state.groupNames, type, groupId, name),
  setSceneName: (mesh, type, sceneId, name) => keepName(mesh.state.sceneNames, type, sceneId, name),
};
