import { AirPage, type AirPageParams } from '../AirPage';

interface Params extends AirPageParams {
  /** Hears once, when the page closes, what the unit is set to. */
  callback: (settingTemperature: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    AirTemperature: Params;
  }
}

/** An air unit's temperature, over the whole screen. */
export class AirTemperature extends AirPage<Params> {
  protected override unmounted(): void {
    void this.inTurn(async () => this.params.callback(this.known.settingTemperature));
  }
}
