import { AirSystemConsts } from '../../cloud/AirSystemConsts';
import { AirSystemService } from '../../cloud/services/AirSystemService';
import { climateGateway } from '../../commands/climateGateway';
import { AppGlobals } from '../../core/AppGlobals';
import { hasGateway, stillHere } from '../../core/conditions';
import { readHome } from '../../core/homeDocuments';
import type { Screen } from '../../core/Screen';
import type { AirUnit } from '../../core/types/air';
import type { HomeAirDevice } from '../../core/types/home';
import { mayEdit } from '../../mesh/devices/lookups';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { loadHomeAirSystems } from '../data/ServerUtil/airSystems';
import { isSameAirUnit } from './airUnits';
import type { DrivenUnits } from './DrivenUnits';
import { asListed, firstGeneration, type ReportingGateway, secondGeneration, withRecords } from './gatewayUnits';

const { IRACC_SYSTEM1 } = AirSystemConsts;

const ASK_AGAIN_MS = 1000;
/** A gateway that has told nothing by then may have been given a wrong address. */
const SILENT_MS = 20_000;
/** Most gateways answer sooner. A silent one keeps nobody from what the phone has stored. */
const STORED_MS = 500;

const storedRecords = () => readHome('homeAirSystemDevices')?.airSystems;

/** The air units behind the home gateway, as long as a page shows them: as it tells them, or as the server has them where it tells nothing. */
export class GatewayReader {
  units: readonly AirUnit[] = [];
  /** The gateway has told them, and not only the server. */
  private areTold = false;
  /** Until it is heard, the phone's copy of its records may be older than the page. From then on it tells of changes. */
  server: 'unasked' | 'silent' | 'heard' = 'unasked';
  /** An outdated answer is shown until the next one. A void one is not: something was changed here since it was asked for. */
  reading?: 'newest' | 'outdated' | 'void';
  /** A gateway that was just added. Its units come some seconds later. A silent one is still asked, but nobody should wait for it. */
  added?: { name: string; state: 'awaited' | 'silent' | 'heard' };
  private isRegistered = { first: false, second: false };

  constructor(private readonly page: Screen<object>, private readonly driven: DrivenUnits, private readonly onChange: () => void) {}

  expect(name: string): void {
    this.added = { name, state: 'awaited' };
    this.page.after('silent air gateway', SILENT_MS, () => {
      this.added = { name, state: 'silent' };
      this.onChange();
    });
  }

  private change(changed: readonly AirUnit[]): void {
    this.units = changed;
    this.onChange();
  }

  /** Changed here: what is being read may be older. */
  take(changed: AirUnit, taken: Partial<AirUnit>): void {
    if (this.reading) this.reading = 'void';
    this.change(this.units.map(unit => (isSameAirUnit(unit, changed) ? { ...unit, ...taken } : unit)));
  }

  /** Asked for while it reads, it reads once more: the newest answers decide. */
  async read(): Promise<void> {
    if (this.reading === 'newest') this.reading = 'outdated';
    if (this.reading) return;
    while (this.reading !== 'newest' && this.page.isMounted) {
      this.reading = 'newest';
      await this.readOnce();
    }
    this.reading = undefined;
    this.onChange();
    if (this.added && this.added.state !== 'heard') this.page.after('air gateway', ASK_AGAIN_MS, () => void this.read());
  }

  private async readOnce(): Promise<void> {
    const isHere = stillHere();
    // The server may not know the units of a new gateway yet, so the home gateway is asked by any road.
    const isAsked = hasGateway() && (RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY || !!this.added);
    if (isAsked && !this.units.length) this.page.after('stored air units', STORED_MS, () => {
      if (!this.units.length && storedRecords()) this.showStored();
    });
    const [first, second, firstNames, secondNames] = isAsked
      ? await Promise.all([climateGateway.units(), climateGateway.units2(), climateGateway.names.read(), climateGateway.names2.read()]) : [];
    if (!isHere() || this.reading === 'void') return;

    if (!isAsked) this.areTold = false;
    if (!first && !second) {
      if (!this.showStored() || this.server !== 'heard') await this.readRecords(isHere);
      return;
    }
    const told = [...firstGeneration(first ?? [], firstNames), ...secondGeneration(second ?? [], secondNames)];
    // What the gateway has not told stands as it did.
    const untold = this.areTold ? this.units.filter(({ versionType }) => !(versionType === IRACC_SYSTEM1 ? first : second)) : [];
    this.areTold = true;
    this.change([...told, ...untold]);
    // What it tells waits for no server.
    if (!this.showStored()) void this.readRecords(isHere);

    if (second) this.hearBindings(second);
    if (first?.some(({ type }) => type === 'iracc') && this.isOfFirst(this.added?.name)) this.heard();
    if (first?.length) this.register('first', () => AirSystemService.syncDevices(told.map(asListed), AppGlobals.SYSTEM_AIR, climateGateway.knownUnits));
    if (second?.length && second.every(({ iraccDeviceStatus }) => iraccDeviceStatus)) this.register('second', () => AirSystemService.syncDevicesNew(told.map(asListed), 0));
  }

  /** The gateway's word on a unit stands. The server's records add its name and room, and the units that only the server knows. */
  private show(records: readonly HomeAirDevice[]): void {
    this.change(withRecords(this.areTold ? this.units : [], records));
  }

  /** Whether there are any. Those that panels drive are marked later. */
  private showStored(): boolean {
    const records = storedRecords();
    if (records) this.show(records);
    void this.driven.read().then(this.onChange);
    return !!records;
  }

  private async readRecords(isHere: () => boolean): Promise<void> {
    const { units: records } = await loadHomeAirSystems();
    if (!isHere()) return;
    this.server = records ? 'heard' : 'silent';
    if (records) this.show(records);
  }

  /** Its units have no name of their gateway: there is only one. */
  private isOfFirst(gateway: string | undefined): boolean {
    return !!readHome('homeAirSystem')?.airSystems.some(({ name, systemType, type }) => name === gateway && systemType === AppGlobals.SYSTEM_AIR && type === IRACC_SYSTEM1);
  }

  /** The awaited gateway has told its units. */
  private heard(): void {
    if (this.added) this.added.state = 'heard';
    this.page.cancel('silent air gateway');
  }

  private hearBindings(gateways: readonly ReportingGateway[]): void {
    if (gateways.some(({ name, iraccDeviceStatus }) => name === this.added?.name && iraccDeviceStatus)) this.heard();
    this.driven.put('gateway', gateways.flatMap(({ name, iraccDeviceStatus = [] }) => iraccDeviceStatus.filter(({ bind }) => bind).map(({ id }) => ({ behind: name, number: id }))));
  }

  /** The server learns of units that only the gateway knows, once for each opening of the page. */
  private register(generation: 'first' | 'second', send: () => Promise<void>): void {
    if (this.isRegistered[generation] || !mayEdit()) return;
    this.isRegistered[generation] = true;
    void send();
  }
}
