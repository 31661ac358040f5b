import { WirelessSettingUtil } from '../../../commands/WirelessSettingUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { observable } from '../../../core/observable';
import { Screen } from '../../../core/Screen';
import type { UnitView } from '../../../core/types/mesh';
import { isSent, QxBleApi } from '../../../mesh/QxBleApi';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { installedKinds, installedUnits, withRecords } from '../installed';
import { signalsOf } from '../signals';

declare module '../../../core/routes' {
  interface RouteParams {
    DiagnosticsCenter: undefined;
  }
}

export interface DiagnosedUnit extends UnitView {
  signal: string;
}

interface State {
  /** Undefined until they are known, and while they are pinged. */
  units?: readonly DiagnosedUnit[];
  isPing: boolean;
  isGetRssi: boolean;
}

/** All answers have arrived after a pause of this length. */
const QUIET_MS = 500;
/** Timeout if no device answers. */
const SILENCE_MS = 20_000;

/** When the last ping left and how long it took to its last answer. The page shows it also when it opens again. */
const measured = { from: 0, elapsedMs: 0 };

/** All units of the mesh with what can be measured of them. */
export class DiagnosticsCenter extends Screen<State> {
  state: State = { isPing: false, isGetRssi: false };
  /** How many devices have answered, and when. Not in the page's state, so that the list isn't rendered again for each answer. */
  readonly answered = observable({ pingNum: 0, elapsedMs: measured.elapsedMs });
  /** Signals that no row shows yet, as answers may arrive while the list is hidden. */
  private readonly signals = new Map<string, string>();

  protected override mounted(): void {
    this.addCleanup(QxBleApi.on('pingNum', pingNum => {
      measured.elapsedMs = measured.from && Date.now() - measured.from;
      this.answered.set({ pingNum, elapsedMs: measured.elapsedMs });
      this.after('ping', QUIET_MS, () => this.setState({ isPing: false }));
    }));
    this.addCleanup(QxBleApi.on('onSettingRssiGot', answer => {
      this.signals.set(answer.mac, signalsOf(answer).join(','));
      this.after('rssi', QUIET_MS, () => this.showSignals());
    }));
    this.on('devices_change', change => change === 1 && this.build());
    this.build();
    if (AppGlobals.JOIN_MESH === 1) this.getRssi();
  }

  private build(): void {
    this.cancel('list');
    withRecords(() => this.setState({ units: this.withSignals(installedUnits(installedKinds).map(unit => ({ ...unit, signal: '0' }))) }));
  }

  private startClock(): void {
    Object.assign(measured, { from: Date.now(), elapsedMs: 0 });
    this.answered.set({ ...this.answered.get(), elapsedMs: 0 });
  }

  join(): void {
    if (AppGlobals.JOIN_MESH === 1) return;
    this.startClock();
    QxBleApi.joinNet();
  }

  ping(): void {
    if (this.state.isPing) return;
    this.startClock();
    this.setState({ isPing: true, units: undefined });
    this.after('ping', SILENCE_MS, () => this.setState({ isPing: false }));
    // Usually the mesh's new list shows the units earlier.
    this.after('list', SILENCE_MS, () => this.build());
    if (isSent(() => PingUtil.pingDataDelay(AppGlobals.ALL_DEVICES_NUM))) return;
    this.setState({ isPing: false });
    this.build();
  }

  getRssi(): void {
    if (this.state.isGetRssi) return;
    this.setState({ isGetRssi: true });
    this.after('rssi', SILENCE_MS, () => this.showSignals());
    if (!isSent(() => WirelessSettingUtil.getRssi(AppGlobals.BROADCAST_ADDR))) this.showSignals();
  }

  private showSignals(): void {
    const { units } = this.state;
    this.setState({ units: units && this.withSignals(units), isGetRssi: false });
  }

  /** Adds each signal to the first unit of its device. */
  private withSignals(units: readonly DiagnosedUnit[]): DiagnosedUnit[] {
    return units.map(unit => {
      const signal = this.signals.get(unit.controlId);
      return this.signals.delete(unit.controlId) ? { ...unit, signal: signal! } : unit;
    });
  }
}
