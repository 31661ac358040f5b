import { AirSystemConsts, type Codes } from '../../../cloud/AirSystemConsts';
import { climateGateway } from '../../../commands/climateGateway';
import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { AirUnit } from '../../../core/types/air';

interface Params {
  item: AirUnit;
  systemType: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    NewAirSetting: Params;
  }
}

interface AirQuality {
  /** µg/m³ */
  pm25: number;
  /** % */
  humidity: number;
  /** mg/m³, also for `voc`. */
  formaldehyde: number;
  voc: number;
}

interface State {
  mode: number;
  windSpeed: number;
  environmentTemperature: number;
  quality: AirQuality;
  picking?: 'mode' | 'windSpeed';
}

const POLL_MS = 1000;
const SAMPLE_MS = 30_000;
const OFF = 8;
const FRESH_AIR = 3;

export const modeNames: Codes = { ...AirSystemConsts.MODE, [FRESH_AIR]: 'new_wind' };

/** Samples, as no system reports its air quality yet. */
const samples: readonly (AirQuality & Pick<State, 'environmentTemperature'>)[] = [
  { pm25: 20, environmentTemperature: 18, humidity: 50, formaldehyde: 0.02, voc: 0.7 },
  { pm25: 22, environmentTemperature: 19, humidity: 47, formaldehyde: 0.2, voc: 0.3 },
  { pm25: 24, environmentTemperature: 18, humidity: 55, formaldehyde: 0.02, voc: 0.8 },
  { pm25: 26, environmentTemperature: 19, humidity: 58, formaldehyde: 0.3, voc: 0.3 },
  { pm25: 28, environmentTemperature: 18, humidity: 56, formaldehyde: 0.02, voc: 0.2 },
];

/** One fresh-air unit. */
export class NewAirSetting extends Screen<State, Params> {
  state: State = {
    mode: this.params.item.mode,
    windSpeed: this.params.item.windSpeed,
    environmentTemperature: this.params.item.environmentTemperature,
    quality: { pm25: 8, humidity: 38, formaldehyde: 0.3, voc: 0.02 },
  };

  /** Other systems aren't connected yet, and only show what the user picks. */
  private readonly isConnected = this.params.systemType === AppGlobals.SYSTEM_AIR;

  readonly modes = [OFF, FRESH_AIR];
  readonly windSpeeds = [5, 4, 3, 2, 1];

  protected override mounted(): void {
    if (this.isConnected) this.pollLater();
    else this.showSample(0);
  }

  isTooHigh(name: 'formaldehyde' | 'voc'): boolean {
    return !this.isConnected && this.state.quality[name] > { formaldehyde: 0.1, voc: 0.6 }[name];
  }

  pickMode(mode: number): void {
    this.setState({ mode });
    void (mode === OFF ? this.tell('onoff', 0) : this.tell('mode', mode));
  }

  pickWindSpeed(windSpeed: number): void {
    this.setState({ windSpeed });
    void this.tell('windSpeed', windSpeed);
  }

  private async tell(action: 'onoff' | 'mode' | 'windSpeed', value: number): Promise<void> {
    if (!this.isConnected) return;
    const isAccepted = await climateGateway.controlFreshAir({ id: this.params.item.id, action, value });
    if (!this.isMounted) return;
    if (isAccepted) toastShort(MessageCatalog.t('toast28'));
    else refuse('toast29');
  }

  private pollLater(): void {
    this.after('poll', POLL_MS, () => {
      this.pollLater();
      void this.poll();
    });
  }

  private async poll(): Promise<void> {
    const before = this.state;
    const units = await climateGateway.freshAir();
    const unit = units?.find(({ id }) => String(id) === String(this.params.item.id));
    // What was picked meanwhile is newer than the answer.
    if (!unit || this.state !== before) return;
    const { onoff, mode, windSpeed, environmentTemperature } = unit;
    this.setState({ mode: onoff ? Number(mode) : OFF, windSpeed: Number(windSpeed), environmentTemperature: Number(environmentTemperature) });
  }

  private showSample(index: number): void {
    const { environmentTemperature, ...quality } = samples[index];
    this.setState({ environmentTemperature, quality });
    this.after('sample', SAMPLE_MS, () => this.showSample((index + 1) % samples.length));
  }
}
