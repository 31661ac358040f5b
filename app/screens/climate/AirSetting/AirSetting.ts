import { AirSystemConsts, type Codes, windSpeeds } from '../../../cloud/AirSystemConsts';
import { AirUtil, MODE_OFF } from '../../../commands/AirUtil';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { AirUnit } from '../../../core/types/air';
import { AirPage, type AirPageParams } from '../AirPage';

interface Params extends AirPageParams {
  /** The list from which it was opened. Some of its units may come later. */
  data?: () => readonly AirUnit[];
  /** Called once, when the page closes, with the unit's state, name and room. Changes still pending arrive as `update_air_setting`. */
  callback?: (set: AirUnit) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    AirSetting: Params;
  }
}

const { TYPE_FH, TYPE_FA } = AirUtil;
const [VENTILATION, HEATING, COOLING, DEHUMIDIFICATION] = [0, 1, 2, 7];

/** An air unit's power, mode, temperature and wind speed. */
export class AirSetting extends AirPage<Params> {
  protected override unmounted(): void {
    this.params.callback?.(this.known);
  }

  /** All modes except off. */
  get modes(): readonly number[] {
    const { airType } = this.state.unit;
    return airType === TYPE_FH ? [HEATING] : airType === TYPE_FA ? [VENTILATION] : [HEATING, COOLING, VENTILATION, DEHUMIDIFICATION];
  }

  private get namesOfSpeeds(): Codes {
    const { type, airType } = this.state.unit;
    return windSpeeds(type === 'HVAC' ? airType : type);
  }

  nameOfSpeed(speed: number): string {
    const name = this.namesOfSpeeds[speed];
    return name ? MessageCatalog.t(name) : '';
  }

  /** From the lowest; undefined for a unit without a fan. */
  get speeds(): { value: number; name: string }[] | undefined {
    if (this.state.unit.airType === TYPE_FH) return undefined;
    return Object.entries(this.namesOfSpeeds).flatMap(([speed, name]) => (name === 'auto' ? [] : { value: Number(speed), name: MessageCatalog.t(name!) }));
  }

  /** When switched on, the unit returns to its previous mode. */
  toggle(): void {
    const { mode, initMode = MODE_OFF } = this.state.unit;
    const [first, second = first] = this.modes;
    // A unit behind an air gateway may have switched to a mode that can't be chosen here.
    const isKnown = initMode !== MODE_OFF && AirSystemConsts.MODE[initMode] !== undefined;
    void this.set('mode', mode !== MODE_OFF ? MODE_OFF : isKnown ? initMode : second);
  }

  setSpeed(speed: number): void {
    if (!this.requireOnline()) return;
    if (this.state.unit.mode === MODE_OFF) refuse('air_setting_tips1');
    else void this.set('windSpeed', speed);
  }

  openTemperature(): void {
    if (!this.requireOnline()) return;
    this.navigation.navigate('AirTemperature', {
      item: this.state.unit, tag: this.params.tag, callback: settingTemperature => this.learn({ settingTemperature }),
    });
  }

  openMore(): void {
    const { data, item: { type, airType } } = this.params;
    this.navigation.navigate('AirMoreSetting', {
      item: this.known, data,
      callback: (changed: Partial<AirUnit>) => {
        this.learn(changed);
        // The panel no longer controls this type of system.
        if (type === 'HVAC' && changed.airTypeData?.includes(airType) === false) this.navigation.goBack();
      },
    });
  }
}
