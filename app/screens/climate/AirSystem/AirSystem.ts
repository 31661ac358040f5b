import { AirUtil } from '../../../commands/AirUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import type { MessageKey } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { AirUnit } from '../../../core/types/air';
import { AirList } from '../../../home/climate/AirList';

interface Params {
  /** "air", "HVAC" or "newAir". */
  systemType: string;
  /** 1 air conditioner, 2 floor heating, 3 fresh air. */
  airType?: number;
  /** With the tag `AirGateWaySetting`: the gateway that was just added. */
  name?: string;
  tag: 'AllSystem' | 'AirGateWaySetting';
}

declare module '../../../core/routes' {
  interface RouteParams {
    AirSystem: Params;
  }
}

interface State {
  units: readonly AirUnit[];
  /** More units may still arrive. */
  isWaiting: boolean;
  /** The server doesn't answer, and no unit is known. */
  hasLoadFailed: boolean;
  /** An air gateway that was just added, and does not answer. */
  silentGateway?: string;
}

const { SYSTEM_AIR, SYSTEM_ORVANE } = AppGlobals;
const titles: Partial<Record<number, MessageKey>> = { [AirUtil.TYPE_FH]: 'underfloor_heating_system', [AirUtil.TYPE_FA]: 'new_wind_system' };

/** The home's air units of one kind. */
export class AirSystem extends Screen<State, Params> {
  state: State = { units: [], isWaiting: true, hasLoadFailed: false };
  private readonly list = new AirList(this, () => this.follow());

  protected override mounted(): void {
    const { systemType, airType, name, tag } = this.params;
    this.list.open({ systemType, airType, awaited: tag === 'AirGateWaySetting' ? name : undefined });
  }

  private follow(): void {
    const { units, isWaiting, hasLoadFailed, silentGateway } = this.list;
    this.setState({ units, isWaiting, hasLoadFailed, silentGateway });
  }

  /** A downloaded theme has no pictures to tell floor heating and fresh air apart. */
  get title(): MessageKey {
    const { systemType, airType = 0 } = this.params;
    if (systemType === SYSTEM_AIR || systemType === SYSTEM_ORVANE) return 'air_system';
    return (AppGlobals.IS_THEME_IMAGE_LOCAL && titles[airType]) || 'new_air_system';
  }

  retry(): void {
    this.list.refresh();
    this.follow();
  }

  readonly open = (item: AirUnit): void => {
    const { systemType } = this.params;
    if (systemType === AppGlobals.SYSTEM_NEW_AIR) return this.navigation.navigate('NewAirSetting', { item, systemType });
    this.navigation.navigate('AirSetting', { item, tag: 'AirSystem', data: () => this.state.units, callback: left => this.list.take(left) });
  };
}
