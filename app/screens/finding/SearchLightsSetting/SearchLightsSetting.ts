import { isJoined, refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { PingUtil } from '../../../mesh/road/PingUtil';
import { colourPage, settingOf } from '../../lights/tiles/opened';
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
  /** Still to be dealt with. */
  lamps: readonly LightTile[];
  /** By their `uid`, while lamps are chosen for a room. */
  ticked?: ReadonlySet<string>;
  isLeaving: boolean;
}

/** Works through the lamps that a search has found: which is which, what it is called, where it stands. */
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

  /** Whoever has looked at a lamp's settings is done with it. */
  async openMenu(lamp: LightTile): Promise<void> {
    if (!isJoined() || !MeshUtil.authorityAdminOrUser()) return;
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

  /** The way back is not to the search, which would have to begin anew. */
  override onBack(): boolean {
    this.setState({ isLeaving: true });
    return true;
  }

  leave(): void {
    this.navigation.navigate('Main');
  }
}
