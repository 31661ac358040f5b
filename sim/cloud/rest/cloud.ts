import { randomBytes, randomUUID, scryptSync } from 'node:crypto';
import type { Binding2, CloudAirUnit } from '../../gateway/airSystems';
import { SavedFile, type SaveOptions } from '../../savedFile';
import type { Account, CloudData, CloudHome } from './data';

/** The device, unit or group that a change concerns. */
export interface Subject {
  bdAddr?: string;
  unit?: number;
  groupId?: number;
}

/** What the cloud tells the other clients of a home after a write. */
export interface Change extends Subject {
  resourceType: string;
  action: 'create' | 'update' | 'delete' | 'online' | 'offline';
  homeUid: string;
  /** Session token of the client that wrote; empty when the change came from elsewhere. */
  writer: string;
}

/** A request that the server turns down; its message is the `error` of the reply. */
export class Refusal extends Error {}

export function required<Item>(item: Item | undefined, what: string): Item {
  if (item === undefined) throw new Refusal(`${what} not found`);
  return item;
}

/** The state behind all cloud services. */
export class Cloud {
  readonly data: CloudData;
  private readonly listeners: ((change: Change) => void)[] = [];
  private readonly file: SavedFile<CloudData>;

  /** Sends a command to an air unit through the home's gateway, and returns the unit's new state. */
  driveAir: (homeUid: string, unit: CloudAirUnit, name: string, value: number) => object | undefined = () => undefined;

  constructor(seed: () => CloudData, lasting: SaveOptions = {}) {
    this.file = new SavedFile(() => this.data, lasting);
    this.data = this.file.read() ?? seed();
  }

  onChange(listener: (change: Change) => void): void {
    this.listeners.push(listener);
  }

  changed(change: Change): void {
    for (const listener of this.listeners) listener(change);
  }

  /** Called after every request that may have written. */
  saveSoon(): void {
    this.file.saveSoon();
  }

  save(): void {
    this.file.save();
  }

  account(name: string): Account | undefined {
    return this.data.accounts.find(account => account.name === name);
  }

  home(uid: string): CloudHome | undefined {
    return this.data.homes.find(home => home.uid === uid);
  }

  /** Sends nothing: the code can be read at `/sim/codes`. */
  sendCode(receiver: string): void {
    this.data.codes[receiver] = String(100000 + (randomBytes(4).readUInt32BE() % 900000));
  }

  /** Each code is valid once. */
  useCode(receiver: string, code: unknown): void {
    if (!code || this.data.codes[receiver] !== String(code)) throw new Refusal('captcha not found');
    delete this.data.codes[receiver];
  }

  /** The home gateway reports its LAN address, or that it went offline. */
  updateGateway(bdAddr: string, state: { ip?: string; version?: string; online: boolean }): void {
    for (const home of this.data.homes) {
      const gateway = home.gateways.find(known => known.bdAddr === bdAddr);
      if (!gateway) continue;
      Object.assign(gateway, state);
      this.changed({ resourceType: 'Gateway', action: state.online ? 'online' : 'offline', homeUid: home.uid, writer: '' });
    }
    this.saveSoon();
  }

  /** The home gateway reports the state of its air units, whoever changed it. */
  updateAirUnits(homeUid: string, stateOf: (unit: CloudAirUnit) => object | undefined): void {
    const home = this.home(homeUid);
    for (const unit of [...(home?.airSystems ?? []), ...(home?.airSystem2Devices ?? [])]) Object.assign(unit, stateOf(unit));
    this.changed({ resourceType: 'AirSystem2Device', action: 'update', homeUid, writer: '' });
    this.saveSoon();
  }

  /** The home gateway reports which panels control which air units. Apps don't write this to the cloud. */
  updateAirBindings(homeUid: string, bindings: readonly Binding2[]): void {
    const home = this.home(homeUid);
    if (!home) return;
    home.airSystem2Panels = bindings.flatMap(({ mac: bda = '', iraccs = [] }) => iraccs.flatMap(({ name: airSystemName, id }) => (
      id.map(airSystemDeviceIndex => ({ uid: newUid(), bda, airSystemName, airSystemDeviceIndex }))
    )));
    this.changed({ resourceType: 'AirSystem2DevicePanel', action: 'update', homeUid, writer: '' });
    this.saveSoon();
  }
}

export const newUid = (): string => randomUUID().replaceAll('-', '');

const hash = (password: string, salt: string): string => scryptSync(password, salt, 32, { N: 1024 }).toString('hex');

export function keepPassword(password: string): string {
  const salt = randomBytes(8).toString('hex');
  return `${salt}:${hash(password, salt)}`;
}

export function isPassword(password: string, kept: string): boolean {
  const salt = kept.split(':')[0];
  return `${salt}:${hash(password, salt)}` === kept;
}
