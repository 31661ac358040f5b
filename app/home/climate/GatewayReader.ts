import { AirSystemConsts } from '../../cloud/AirSystemConsts';
import { AirSystemService } from '../../cloud/services/AirSystemService';
import { climateGateway } from '../../commands/climateGateway';
import { AppGlobals } from '../../core/AppGlobals';
import { hasGateway, sameMeshCheck } from '../../core/conditions';
import { readHome } from '../../core/homeDocuments';
import type { Screen } from '../../core/Screen';
import type { AirUnit } from '../../core/types/air';
import type { HomeAirDevice } from '../../core/types/home';
import { mayEdit } from '../../mesh/devices/lookups';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { loadHomeAirSystems } from '../data/ServerUtil/airSystems';
import { isSameAirUnit } from './airUnits';
import { asListed, firstGeneration, type ReportingGateway, secondGeneration, withRecords } from './gatewayUnits';
import type { PanelControlledUnits } from './PanelControlledUnits';

const { IRACC_SYSTEM1 } = AirSystemConsts;

const ASK_AGAIN_MS = 1000;
/** A gateway that hasn't answered by then may have been given a wrong address. */
const SILENT_MS = 20_000;
/** Most gateways answer sooner. After this time, the units stored on the phone are shown. */
const STORED_MS = 500;

const storedRecords = () => readHome('homeAirSystemDevices')?.airSystems;

/** The air units behind the home gateway while a page shows them: as the gateway reports them, else as the server has stored them. */
export class GatewayReader {
  units: readonly AirUnit[] = [];
  /** True if the gateway itself has reported the units, and not only the server. */
  private areTold = false;
  /** Until the server has answered, the phone's copy of its records may be outdated. From then on, the server reports changes. */
  server: 'unasked' | 'silent' | 'heard' = 'unasked';
  /** State of the current read. 'outdated' results are shown until the next ones; 'void' ones aren't, as a unit was changed here since. */
  reading?: 'newest' | 'outdated' | 'void';
  /** A gateway that was just added. Its units arrive some seconds later. If it is silent, polling continues, but the page stops waiting. */
  added?: { name: string; state: 'awaited' | 'silent' | 'heard' };
  private isRegistered = { first: false, second: false };

  constructor(private readonly page: Screen<object>, private readonly driven: PanelControlledUnits, private readonly onChange: () => void) {}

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

  /** Applies a change made on this phone. A read in progress is discarded, as it may be older. */
  take(changed: AirUnit, taken: Partial<AirUnit>): void {
    if (this.reading) this.reading = 'void';
    this.change(this.units.map(unit => (isSameAirUnit(unit, changed) ? { ...unit, ...taken } : unit)));
  }

  /** If a read is in progress, reads again after it, so that the latest values are shown. */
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
    const isSameMesh = sameMeshCheck();
    // The server may not know the units of a new gateway yet, so the home gateway is asked over any transport.
    const isAsked = hasGateway() && (RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY || !!this.added);
    if (isAsked && !this.units.length) this.page.after('stored air units', STORED_MS, () => {
      if (!this.units.length && storedRecords()) this.showStored();
    });
    const [first, second, firstNames, secondNames] = isAsked
      ? await Promise.all([climateGateway.units(), climateGateway.units2(), climateGateway.names.read(), climateGateway.names2.read()]) : [];
    if (!isSameMesh() || this.reading === 'void') return;

    if (!isAsked) this.areTold = false;
    if (!first && !second) {
      if (!this.showStored() || this.server !== 'heard') await this.readRecords(isSameMesh);
      return;
    }
    const told = [...firstGeneration(first ?? [], firstNames), ...secondGeneration(second ?? [], secondNames)];
    // Units of a generation that the gateway has not returned this time stay unchanged.
    const untold = this.areTold ? this.units.filter(({ versionType }) => !(versionType === IRACC_SYSTEM1 ? first : second)) : [];
    this.areTold = true;
    this.change([...told, ...untold]);
    // The gateway's units are shown without waiting for the server.
    if (!this.showStored()) void this.readRecords(isSameMesh);

    if (second) this.hearBindings(second);
    if (first?.some(({ type }) => type === 'iracc') && this.isOfFirst(this.added?.name)) this.heard();
    if (first?.length) this.register('first', () => AirSystemService.syncDevices(told.map(asListed), AppGlobals.SYSTEM_AIR, climateGateway.knownUnits));
    if (second?.length && second.every(({ iraccDeviceStatus }) => iraccDeviceStatus)) this.register('second', () => AirSystemService.syncDevicesNew(told.map(asListed), 0));
  }

  /** The gateway's values take precedence. The server's records add names and rooms, and the units that only the server knows. */
  private show(records: readonly HomeAirDevice[]): void {
    this.change(withRecords(this.areTold ? this.units : [], records));
  }

  /** True if the phone has stored records. Units that panels drive are marked later. */
  private showStored(): boolean {
    const records = storedRecords();
    if (records) this.show(records);
    void this.driven.read().then(this.onChange);
    return !!records;
  }

  private async readRecords(isSameMesh: () => boolean): Promise<void> {
    const { units: records } = await loadHomeAirSystems();
    if (!isSameMesh()) return;
    this.server = records ? 'heard' : 'silent';
    if (records) this.show(records);
  }

  /** Units of the first generation don't name their gateway, as there is only one. */
  private isOfFirst(gateway: string | undefined): boolean {
    return !!readHome('homeAirSystem')?.airSystems.some(({ name, systemType, type }) => name === gateway && systemType === AppGlobals.SYSTEM_AIR && type === IRACC_SYSTEM1);
  }

  /** Called when the awaited gateway has reported its units. */
  private heard(): void {
    if (this.added) this.added.state = 'heard';
    this.page.cancel('silent air gateway');
  }

  private hearBindings(gateways: readonly ReportingGateway[]): void {
    if (gateways.some(({ name, iraccDeviceStatus }) => name === this.added?.name && iraccDeviceStatus)) this.heard();
    this.driven.put('gateway', gateways.flatMap(({ name, iraccDeviceStatus = [] }) => iraccDeviceStatus.filter(({ bind }) => bind).map(({ id }) => ({ behind: name, number: id }))));
  }

  /** Registers units on the server that only the gateway knows, once each time the page is opened. */
  private register(generation: 'first' | 'second', send: () => Promise<void>): void {
    if (this.isRegistered[generation] || !mayEdit()) return;
    this.isRegistered[generation] = true;
    void send();
  }
}
