import { AppGlobals } from '../../../core/AppGlobals';
import { log } from '../../../core/log';
import type { RouteName } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { profileVersion, ProfileVerUtil } from '../../../mesh/devices/ProfileVerUtil';
import { MeshProfileConst as Profile } from '../../../mesh/profile';
import type { Target } from '../../choice/targets';

interface SceneRhythmParams {
  title: string;
  rhythmValue: number;
  /** The page that opened this one. From `SwitchLoadDelayTime`, there are no rhythms with a colour temperature. */
  tag: RouteName;
  /** The other items of the scene. */
  chooseData: readonly Target[];
  /** Is called once, whichever way the page closes. */
  callback(rhythmValue: number): void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SceneRhythm: SceneRhythmParams;
  }
}

const NONE = 0;

/** For a group, one lamp that supports rhythms is enough. Korrant lamps have their own scenes instead. */
const knowsRhythms = (target: Target): boolean =>
  profileVersion(target) > ProfileVerUtil.SET_SCENE_RHYTHM_VERSION && !DeviceFunctionByPidCidUtil.isKorrant(target.pid, target.cid);

interface State {
  /** Undefined while none of the offered rhythms is chosen. */
  chosen?: number;
  /** The user is asked whether other items should get the rhythm too. */
  isAsking: boolean;
}

/** Chooses how an item of a scene follows the time of day. */
export class SceneRhythm extends Screen<State, SceneRhythmParams> {
  readonly rhythms: readonly number[] = [
    NONE, Profile.QX_PROFILE_FUNCTION_ID_ASTRO_LEVEL,
    ...(this.params.tag === 'SwitchLoadDelayTime' ? [] : [Profile.QX_PROFILE_FUNCTION_ID_ASTRO_TEMPERATURE, Profile.QX_PROFILE_FUNCTION_ID_ASTRO_CTL]),
  ];
  state: State = { chosen: this.rhythms.find(value => value === this.params.rhythmValue), isAsking: false };
  private held = this.params.rhythmValue;
  /**
   * Dimmable lamps that support rhythms. A curtain would open and close with the light, and a lamp without
   * adjustable white would dim by a rhythm that is only for white.
   */
  private get others(): Target[] {
    const isOfWhites = this.held === Profile.QX_PROFILE_FUNCTION_ID_ASTRO_TEMPERATURE;
    return this.params.chooseData.filter(target => target.isLevel && target.apperanceType === AppGlobals.LIGHT_TYPE && knowsRhythms(target) && (target.isCtl || !isOfWhites));
  }

  protected override mounted(): void {
    log('SceneRhythm rhythmValue:', this.held);
  }

  protected override unmounted(): void {
    this.params.callback(this.held);
  }

  done(): void {
    this.held = this.state.chosen ?? NONE;
    if (this.others.length) this.setState({ isAsking: true });
    else this.navigation.goBack();
  }

  copy(): void {
    this.navigation.navigate('SyncSceneTime', { chooseData: this.others, type: 'sceneRhythm', time: this.held });
  }
}
