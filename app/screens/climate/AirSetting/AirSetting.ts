import { AirSystemConsts, type Codes, windSpeeds } from '../../../cloud/AirSystemConsts';
import { AirUtil, MODE_OFF } from '../../../commands/AirUtil';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { AirUnit } from '../../../core/types/air';
import { AirPage, type AirPageParams } from '../AirPage';

interface Params extends AirPageParams {
  /** The list from which it was opened. Some of its units may come later. */
  data?: () => readonly AirUnit[];
  /** Hears once, when the page closes, how the unit stands, with the name and the room that it may have got meanwhile. What is still under way comes as `update_air_setting`. */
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

  /** Besides off. */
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

  /** It goes on as it ran before. */
  toggle(): void {
    const { mode, initMode = MODE_OFF } = this.state.unit;
    const [first, second = first] = this.modes;
    // A unit behind an air gateway may have chosen its mode by itself, which nobody can pick here.
    const isKnown = initMode !== MODE_OFF && AirSystemConsts.MODE[initMode] !== undefined;
    void this.set('mode', mode !== MODE_OFF ? MODE_OFF : isKnown ? initMode : second);
  }

  setSpeed(speed: number): void {
    if (!this.isOnline()) return;
    if (this.state.unit.mode === MODE_OFF) refuse('air_setting_tips1');
    else void this.set('windSpeed', speed);
  }

  openTemperature(): void {
    if (!this.isOnline()) return;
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
        // Its panel drives no such system any more.
        if (type === 'HVAC' && changed.airTypeData?.includes(airType) === false) this.navigation.goBack();
      },
    });
  }
}
