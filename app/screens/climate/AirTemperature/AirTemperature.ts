import type { AirValue } from '../../../commands/changePanelUnit';
import { AirPage, type AirPageParams } from '../AirPage';

interface Params extends AirPageParams {
  /** Called with each temperature that the unit has accepted. */
  callback: (settingTemperature: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    AirTemperature: Params;
  }
}

/** An air unit's temperature, over the whole screen. */
export class AirTemperature extends AirPage<Params> {
  protected override taken(name: AirValue, value: number): void {
    super.taken(name, value);
    this.params.callback(value);
  }
}
