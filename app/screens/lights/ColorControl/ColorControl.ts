import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { RouteName } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';
import { profileVersion } from '../../../mesh/devices/ProfileVerUtil';
import type { Target } from '../../choice/targets';
import { Lamp, type LampTarget, type LampUse, type Light } from '../colour/Lamp';
import { LampMode } from '../colour/LampMode';
import { Programs } from './Programs';
import { loopChoices, loopOf } from './sceneLoops';

/** The light and the times as the user left them, for openers that store them. */
interface Result extends ReturnType<Lamp['result']> {
  controlId: string | number;
  isGroup: boolean;
  /** Milliseconds, or the code of a loop. */
  transitionTime: number;
  delayTime: number;
  rhythmValue: number;
}

interface Params extends Partial<Light> {
  controlId: string | number;
  isGroup: boolean;
  name: string;
  /** The page that opened it; 0 for a whole room. */
  router: RouteName | 0;
  isHsl?: boolean;
  isCtl?: boolean;
  /** The opener's record of the lamp. */
  item?: { index: number; pid?: number; cid?: number; rhythmType?: string; memberCount?: number };
  /** Which unit of the device, without an `item`. */
  index?: number;
  /** For an item of a scene: its fade time or loop, and with `delayTime` the wait before it starts. */
  time?: number;
  delayTime?: number;
  /** The other items of the scene, which take over a time that is set for all. */
  chooseData?: readonly Target[];
  callback?: (result: Result) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ColorControl: Params;
  }
}

interface State {
  transitionTime: number;
  delayTime: number;
  /** Index of the colour loop that replaces the fade; 0 for none. */
  loop: number;
  rhythmValue: number;
}

interface Role extends LampUse {
  /** The light is set for an item of a scene. */
  isScene?: boolean;
  /** Its group's members can be seen from here. */
  showsMembers?: boolean;
}

const live: Role = { sends: true, follows: true, showsMembers: true };
const roles: { [Route in RouteName]?: Role } = {
  PowerAction: { ...live, isForLater: true },
  EditSensor: { ...live, isForLater: true },
  TimerDetails: { sends: true, follows: true, isForLater: true, isHueOnly: true },
  SwitchChooseDetails: { sends: true, follows: true, isForLater: true },
  SceneDetails: { sends: true, follows: true, isScene: true },
  DeviceConfigureSceneDetails: { sends: false, follows: false, isScene: true },
  SensorDetails: { sends: true, follows: false },
  RuverizSensor: { sends: true, follows: false, showsMembers: true },
};

/** A lamp or a group to control, or a light to choose for a scene, a timer, a sensor or a button. */
export class ColorControl extends Screen<State, Params> {
  readonly role = (this.params.router && roles[this.params.router]) || live;
  readonly lamp = new Lamp(this, this.target(), this.role);
  readonly mode = new LampMode(this, this.lamp);
  readonly programs = new Programs(this, this.lamp);
  state: State = this.given();

  private target(): LampTarget {
    const { controlId, isGroup, item, index = 0 } = this.params;
    return isGroup ? { isGroup, controlId: Number(controlId) } : { isGroup, controlId: String(controlId), index: item?.index ?? index };
  }

  private given(): State {
    const { time = 0, delayTime = 0, item } = this.params;
    return { transitionTime: time, delayTime, loop: loopOf(time), rhythmValue: BleUtil.rhythmStringToValue(item?.rhythmType) };
  }

  protected override mounted(): void {
    const { isHsl = false, isCtl = false, item, router, level } = this.params;
    const product = item?.pid !== undefined && item.cid !== undefined ? { product: { pid: item.pid, cid: item.cid } } : {};
    const begins = !this.role.follows || (this.role.isForLater && level !== undefined);
    this.lamp.open({ isHsl, isCtl, ...product }, begins ? this.chosen(router === 'RuverizSensor') : {});
    this.mode.open();
    if (this.hasPrograms) this.programs.open();
  }

  private chosen(isInPercent: boolean): Partial<Light> {
    const { onOff = true, level = 0, temperature = -1, hue = -1, saturation = 0, deltaUv = 0 } = this.params;
    return { onOff, level, temperature: isInPercent ? BleUtil.qxPercent2Level(temperature) : temperature, hue, saturation, deltaUv };
  }

  protected override unmounted(): void {
    const { controlId, isGroup, callback } = this.params;
    callback?.({ controlId, isGroup, ...this.lamp.result(), transitionTime: this.transitionTime, delayTime: this.state.delayTime, rhythmValue: this.rhythmValue });
  }

  private get transitionTime(): number {
    const { transitionTime, loop } = this.state;
    if (!loop) return transitionTime;
    // The code depends on the firmware. While that is unknown, a loop that wasn't changed keeps its code.
    return transitionTime && !profileVersion(this.lamp.target) ? transitionTime | 0 : this.loops[loop].time;
  }

  /** 0 if a colour was chosen after the rhythm, as the colour then replaces it. */
  get rhythmValue(): number {
    return this.lamp.hasNewColour ? 0 : this.state.rhythmValue;
  }

  /** Only on the lamp's own page, and not for a whole room. */
  get hasPrograms(): boolean {
    return this.params.router === 'Page2' || this.params.router === 'RoomDevice';
  }

  get loops() {
    return loopChoices(this.state.loop, profileVersion(this.lamp.target));
  }

  openLoop(): void {
    const callback = (choices: readonly { isChecked: boolean }[]) => {
      const loop = choices.findLastIndex(({ isChecked }) => isChecked);
      if (loop >= 0 && loop !== this.state.loop) this.setState({ loop, transitionTime: 0 });
    };
    this.navigation.navigate('Loop', { data: this.loops, callback });
  }

  openTime(type: 'transitionTime' | 'delayTime'): void {
    const title = MessageCatalog.t(type === 'delayTime' ? 'scene_delay_time' : 'switch_light_time');
    const callback = (time: number) => this.setState({ [type]: Number(time) });
    this.navigation.navigate('EditTime', { title, transitionTime: this.state[type], tag: 'ColorControl', type, chooseData: this.params.chooseData ?? [], callback });
  }

  openRhythm(): void {
    const { rhythmValue } = this;
    const callback = (value: number) => {
      if (value) this.lamp.followRhythm();
      this.setState({ rhythmValue: Number(value) });
    };
    this.navigation.navigate('SceneRhythm', { title: MessageCatalog.t('rhythm'), rhythmValue, tag: 'ColorControl', chooseData: this.params.chooseData ?? [], callback });
  }

  /** Chooses which of its own scenes a partner's lamp plays in this scene. */
  openSceneMode(): void {
    const callback = (mode: number) => {
      this.setState({ rhythmValue: mode });
      if (mode > 0) this.programs.preview(mode);
    };
    this.navigation.navigate('SelectSceneMode', { title: MessageCatalog.t('mode'), mode: this.state.rhythmValue, type: 'korrantSceneMode', callback });
  }

  openMembers(): void {
    const { controlId: groupId, name } = this.params;
    this.navigation.navigate('EditGroup', { tag: 'ColorControl', groupId: Number(groupId), name, roomId: 0, apperanceType: AppGlobals.LIGHT_TYPE, callback() {} });
  }
}
