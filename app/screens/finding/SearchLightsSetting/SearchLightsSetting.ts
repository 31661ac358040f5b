import { refuse, requireMesh } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { colourPage, settingOf } from '../../lights/tiles/tilePages';
import type { LightTile, UnitTile } from '../../lights/tiles/types';

interface SearchLightsSettingParams {
  /** The lamps found, the nearest first. */
  data: readonly UnitTile[];
}

declare module '../../../core/routes' {
  interface RouteParams {
    SearchLightsSetting: SearchLightsSettingParams;
  }
}

interface SearchLightsSettingState {
  /** The lamps that the user still has to set up. */
  lamps: readonly LightTile[];
  /** By their `uid`, while lamps are chosen for a room. */
  ticked?: ReadonlySet<string>;
  isLeaving: boolean;
}

/** Goes through the lamps that a search has found, to identify and name them and to choose their rooms. */
export class SearchLightsSetting extends Screen<SearchLightsSettingState, SearchLightsSettingParams> {
  state: SearchLightsSettingState = { lamps: this.params.data, isLeaving: false };

  private remove(done: readonly LightTile[]): void {
    const { lamps } = this.state;
    this.setState({ lamps: lamps.filter(({ uid }) => !done.some(lamp => lamp.uid === uid)) });
  }

  openColour(lamp: LightTile): void {
    const page = colourPage(lamp, 'SearchLightsSetting');
    if (page) this.navigation.navigate(page.route, page.params);
  }

  /** Opens the lamp's settings. When they close, the lamp is removed from the list. */
  async openMenu(lamp: LightTile): Promise<void> {
    if (!requireMesh() || !MeshUtil.authorityAdminOrUser()) return;
    if (PingUtil.awaitsDevices()) return void refuse('ping_toast1');
    if (!(await HttpUtil.hasNetwork())) return;
    this.navigation.navigate('DeviceSetting', { ...settingOf(lamp, 'SearchLightsSetting'), callback: () => this.remove([lamp]) });
  }

  tick({ uid }: LightTile): void {
    const ticked = new Set(this.state.ticked);
    if (!ticked.delete(uid)) ticked.add(uid);
    this.setState({ ticked });
  }

  chooseRoom(): void {
    const devices = this.state.lamps.filter((lamp): lamp is UnitTile => !lamp.isGroup && !!this.state.ticked?.has(lamp.uid));
    if (!devices.length) return void refuse('toast9');
    this.navigation.navigate('SearchLightRoom', {
      devices,
      callback: roomId => {
        if (roomId) this.remove(devices);
        this.setState({ ticked: undefined });
      },
    });
  }

  /** Asks whether to leave. That leads to the main page, as the search below would have to start again. */
  override onBack(): boolean {
    this.setState({ isLeaving: true });
    return true;
  }

  leave(): void {
    this.navigation.navigate('Main');
  }
}
