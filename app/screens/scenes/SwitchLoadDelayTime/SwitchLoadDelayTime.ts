import { AppGlobals } from '../../../core/AppGlobals';
import type { DeviceKind } from '../../../core/deviceKinds';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { ProfileVerUtil } from '../../../mesh/devices/ProfileVerUtil';
import type { Target } from '../../choice/targets';

interface State {
  /** Milliseconds, as `delayTime`. */
  transitionTime: number;
  delayTime: number;
  rhythmValue: number;
}

interface SwitchLoadDelayTimeParams {
  name: string;
  controlId: string | number;
  isGroup: boolean;
  unitIndex: number;
  isLevel: boolean;
  apperanceType: DeviceKind;
  /** How long it fades. */
  time: number;
  delayTime: number;
  rhythmValue: number;
  /** The other items of the scene, which may take over what is set here. */
  chooseData: readonly Target[];
  /** Is called once, whichever way the page closes. */
  callback(set: State & { controlId: string | number; isGroup: boolean; unitIndex: number; hue: -1; temperature: -1; level: 0 }): void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SwitchLoadDelayTime: SwitchLoadDelayTimeParams;
  }
}

/** Sets the delay and the fade time for an item of a scene that has no colour. */
export class SwitchLoadDelayTime extends Screen<State, SwitchLoadDelayTimeParams> {
  state: State = { transitionTime: this.params.time, delayTime: this.params.delayTime, rhythmValue: this.params.rhythmValue };

  get fades(): boolean {
    const { isLevel, apperanceType } = this.params;
    return AppGlobals.IS_THEME_IMAGE_LOCAL && isLevel && apperanceType === AppGlobals.LIGHT_TYPE;
  }

  /** A group can only get a rhythm from another item of the scene; here it can be removed. */
  get hasRhythm(): boolean {
    const { controlId, rhythmValue } = this.params;
    return this.fades && (rhythmValue > 0 || ProfileVerUtil.getProfileVer(String(controlId)) > ProfileVerUtil.SET_SCENE_RHYTHM_VERSION);
  }

  protected override unmounted(): void {
    const { controlId, isGroup, unitIndex, callback } = this.params;
    callback({ controlId, isGroup, unitIndex, hue: -1, temperature: -1, level: 0, ...this.state });
  }

  openTime(type: 'transitionTime' | 'delayTime'): void {
    const title = MessageCatalog.t(type === 'delayTime' ? 'scene_delay_time' : 'switch_light_time');
    const callback = (time: number) => this.setState({ [type]: Number(time) });
    this.navigation.navigate('EditTime', { title, transitionTime: this.state[type], tag: 'SwitchLoadDelayTime', type, chooseData: this.params.chooseData, callback });
  }

  openRhythm(): void {
    const callback = (rhythmValue: number) => this.setState({ rhythmValue });
    this.navigation.navigate('SceneRhythm', {
      title: MessageCatalog.t('rhythm'), rhythmValue: this.state.rhythmValue, tag: 'SwitchLoadDelayTime', chooseData: this.params.chooseData, callback,
    });
  }
}
