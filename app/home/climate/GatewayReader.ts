import { AirSystemConsts } from '../../cloud/AirSystemConsts';
import { AirSystemService } from '../../cloud/services/AirSystemService';
import { climateGateway } from '../../commands/climateGateway';
import { AppGlobals } from '../../core/AppGlobals';
import { hasGateway, stillHere } from '../../core/conditions';
import { readHome } from '../../core/homeDocuments';
import type { Screen } from '../../core/Screen';
import type { AirUnit } from '../../core/types/air';
import { mayEdit } from '../../mesh/devices/lookups';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { loadHomeAirSystems } from '../data/ServerUtil/airSystems';
import { isSameAirUnit } from './airUnits';
import type { DrivenUnits } from './DrivenUnits';
import { asListed, firstGeneration, type ReportingGateway, secondGeneration, withRecords } from './gatewayUnits';

const { IRACC_SYSTEM1, IRACC_SYSTEM2 } = AirSystemConsts;

const ASK_AGAIN_MS = 1000;
/** A gateway that has told nothing by then may have been given a wrong address. */
const SILENT_MS = 20_000;
/** Most gateways answer sooner. A silent one keeps nobody from what the phone has stored. */
const STORED_MS = 500;

const storedRecords = () => readHome('homeAirSystemDevices')?.airSystems;

/** The air units behind the home gateway, as long as a page shows them: as it tells, or as the server has them where the LAN is closed. */
export class GatewayReader {
  units: readonly AirUnit[] = [];
  /** The server could not be asked. */
  isUnread = false;
  /** A gateway that was just added. Its units come some seconds later. */
  awaited?: string;
  /** It is still asked, but nobody should wait for it. */
  isSilent = false;
  /** The server may not know them yet, so the home gateway is asked by any road. */
  private hasNewUnits = false;
  isReading = false;
  /** The units stand as the gateway has told, and not only as they were stored. */
  private isTold = false;
  private isOutdated = false;
  private sets = 0;
  /** The phone's copy may be older than the page. From then on the server tells of changes. */
  private areRecordsNew = false;
  private isRegistered = { first: false, second: false };

  constructor(private readonly page: Screen<object>, private readonly driven: DrivenUnits, private readonly onChange: () => void) {}

  expect(gateway: string | undefined): void {
    this.awaited = gateway;
    this.hasNewUnits = gateway !== undefined;
    if (gateway !== undefined) this.page.after('silent air gateway', SILENT_MS, () => {
      this.isSilent = true;
      this.onChange();
    });
  }

  change(changed: readonly AirUnit[]): void {
    this.units = changed;
    this.onChange();
  }

  /** Changed here: what is being read may be older. */
  take(changed: AirUnit, taken: Partial<AirUnit>): void {
    this.sets++;
    if (this.isReading) this.isOutdated = true;
    this.change(this.units.map(unit => (isSameAirUnit(unit, changed) ? { ...unit, ...taken } : unit)));
  }

  /** Asked for while it reads, it reads once more: the newest answers decide. */
  async read(): Promise<void> {
    this.isOutdated = true;
    if (this.isReading) return;
    this.isReading = true;
    while (this.isOutdated && this.page.isMounted) {
      this.isOutdated = false;
      await this.readOnce();
    }
    this.isReading = false;
    this.onChange();
    if (this.awaited !== undefined) this.page.after('air gateway', ASK_AGAIN_MS, () => void this.read());
  }

  private async readOnce(): Promise<void> {
    const isHere = stillHere();
    const { sets } = this;
    const isAsked = hasGateway() && (RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY || this.hasNewUnits);
    if (isAsked && !this.units.length) this.page.after('stored air units', STORED_MS, () => this.showStored());
    const [first, second, firstNames, secondNames] = isAsked
      ? await Promise.all([climateGateway.units(), climateGateway.units2(), climateGateway.names.read(), climateGateway.names2.read()]) : [];
    if (!isHere() || sets !== this.sets) return;
    this.isTold &&= isAsked;
    // What the gateway has not told stands as it did.
    const before = (versionType: string) => (this.isTold ? this.units.filter(unit => unit.versionType === versionType) : []);
    const ofFirst = first ? firstGeneration(first, firstNames) : before(IRACC_SYSTEM1);
    const ofSecond = second ? secondGeneration(second, secondNames) : before(IRACC_SYSTEM2);
    if (second) this.hearBindings(second);
    if (first?.some(({ type }) => type === 'iracc') && this.isOfFirst(this.awaited)) this.heard();

    const told = [...ofFirst, ...ofSecond];
    const isTold = !!first || !!second;
    this.isTold ||= isTold;
    const records = storedRecords();
    if (isTold || records) this.change(withRecords(told, records ?? []));
    this.readDriven();
    if (!records || !(isTold || this.areRecordsNew)) {
      const reading = this.readRecords(isHere, () => (this.isTold ? this.units : []));
      if (!isTold) await reading;
    }

    if (first?.length) this.register('first', () => AirSystemService.syncDevices(ofFirst.map(asListed), AppGlobals.SYSTEM_AIR, climateGateway.knownUnits));
    if (second?.length && second.every(({ iraccDeviceStatus }) => iraccDeviceStatus)) this.register('second', () => AirSystemService.syncDevicesNew(ofSecond.map(asListed), 0));
  }

  private showStored(): void {
    const records = storedRecords();
    if (!records || this.units.length) return;
    this.change(withRecords([], records));
    this.readDriven();
  }

  /** What the gateway tells waits for no server. */
  private readDriven(): void {
    void this.driven.read().then(this.onChange);
  }

  private async readRecords(isHere: () => boolean, unitsNow: () => readonly AirUnit[]): Promise<void> {
    const { units: records } = await loadHomeAirSystems();
    if (!isHere()) return;
    this.areRecordsNew = !!records;
    this.isUnread = !records;
    if (records) this.change(withRecords(unitsNow(), records));
  }

  /** Its units have no name of their gateway: there is only one. */
  private isOfFirst(gateway: string | undefined): boolean {
    return !!readHome('homeAirSystem')?.airSystems.some(({ name, systemType, type }) => name === gateway && systemType === AppGlobals.SYSTEM_AIR && type === IRACC_SYSTEM1);
  }

  /** The awaited gateway has told its units. */
  private heard(): void {
    this.awaited = undefined;
    this.isSilent = false;
    this.page.cancel('silent air gateway');
  }

  private hearBindings(gateways: readonly ReportingGateway[]): void {
    if (gateways.some(({ name, iraccDeviceStatus }) => name === this.awaited && iraccDeviceStatus)) this.heard();
    this.driven.put('gateway', gateways.flatMap(({ name, iraccDeviceStatus = [] }) => iraccDeviceStatus.filter(({ bind }) => bind).map(({ id }) => ({ behind: name, number: id }))));
  }

  /** The server learns of units that only the gateway knows, once for each opening of the page. */
  private register(generation: 'first' | 'second', send: () => Promise<void>): void {
    if (this.isRegistered[generation] || !mayEdit()) return;
    this.isRegistered[generation] = true;
    void send();
  }
}
