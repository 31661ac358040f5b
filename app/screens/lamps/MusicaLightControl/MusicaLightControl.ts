import { WelmoraUtil } from '../../../commands/WelmoraUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { HomeChange } from '../../../core/HomeChange';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { deletePlainScene, readPlainScenes, type PlainScene } from '../../../home/scenes/plainScenes';
import { sceneUtil } from '../../../home/scenes/sceneUtil';
import { vendorAnswerOf } from '../../../mesh/control/ask';
import { senderAddress } from '../../../mesh/control/sender';
import type { SceneTimer } from '../../../mesh/day/MeshTimerUtil';
import { homeTime } from '../../../mesh/day/rhythmNow';
import { lampVolume } from '../../../mesh/frames/musicLamp';
import { VENDOR_OP_WELMORA } from '../../../mesh/frames/operations';
import { Lamp } from '../../lights/colour/Lamp';
import { mayChangeHome } from '../../mayChangeHome';
import { builtInScenes, refOf, sceneIdOf, scenesOfLamp, type TimedScene } from '../musicScenes';
import { LampTimers } from './LampTimers';

interface Params {
  controlId: string;
  name: string;
  callback?: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    MusicaLightControl: Params;
  }
}

interface State {
  page: number;
  /** Colour, brightness and volume take the place of the pages. */
  isAdjusting: boolean;
  scenes: readonly PlainScene[];
  /** Percent; undefined until the lamp has reported it. */
  volume?: number;
  /** The long-pressed scene, and what is asked about it. */
  chosen?: PlainScene;
  question?: 'menu' | 'delete';
}

const TIMERS = 2;
const RETRY_MS = 1000;

/** A lamp of two segments that plays music: its light, its scenes and its timers. */
export class MusicaLightControl extends Screen<State, Params> {
  state: State = { page: 0, isAdjusting: false, scenes: [] };
  readonly lamp = new Lamp(this, { isGroup: false, controlId: this.params.controlId, index: AppGlobals.UNIT_MASK_ALL });
  readonly schedule = new LampTimers(this);
  /** As last reported by the lamp. */
  private reportedVolume?: number;

  protected override mounted(): void {
    this.lamp.open();
    this.schedule.listen();
    this.on('create', step => void (step === HomeChange.SCENES && this.loadScenes()));
    this.on('ended_timers', () => this.schedule.read());
    this.on('home_scene', () => void this.loadScenes());
    this.on('welmora_setting', reply => {
      if (senderAddress(reply) !== this.params.controlId) return;
      this.hearVolume(lampVolume.read(reply.data)?.value?.volume);
      // The lamp has accepted a volume from another phone.
      if (lampVolume.verdict(reply.data) && this.state.volume === this.reportedVolume) void this.readVolume();
    });
    void this.loadScenes();
    void this.readVolume();
  }

  /** Also called after a timer was edited on the page above. */
  protected override focused(): void {
    this.schedule.read();
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }

  private async loadScenes(): Promise<void> {
    const known = await readPlainScenes();
    if (!known) return;
    const scenes = scenesOfLamp(known, this.params.controlId);
    const chosen = scenes.find(({ sceneId }) => sceneId === this.state.chosen?.sceneId);
    // Another user may delete the scene while its menu is open, and the next scene gets its number.
    this.setState({ scenes, ...(chosen ? { chosen } : { question: undefined }) });
  }

  // light and sound

  private async readVolume(): Promise<void> {
    const { controlId } = this.params;
    const volume = await vendorAnswerOf(controlId, VENDOR_OP_WELMORA, () => WelmoraUtil.getVolume(controlId), data => lampVolume.read(data)?.value?.volume);
    if (volume === undefined) this.after('volume', RETRY_MS, () => void this.readVolume());
    else this.hearVolume(volume);
  }

  /** Another phone may have changed the volume. Ignored while a volume set here awaits the lamp's answer. */
  private hearVolume(volume?: number): void {
    if (volume === undefined || this.state.volume !== this.reportedVolume) return;
    this.reportedVolume = volume;
    this.setState({ volume });
  }

  async setVolume(volume: number): Promise<void> {
    const { controlId } = this.params;
    if (!MeshUtil.requireReachable(controlId)) return;
    this.setState({ volume });
    const isTaken = await vendorAnswerOf(controlId, VENDOR_OP_WELMORA, () => WelmoraUtil.setVolume(controlId, volume), data => lampVolume.verdict(data));
    if (isTaken) this.reportedVolume = volume;
    // If the volume was changed again meanwhile, that change reports its own result.
    if (!this.isMounted || this.state.volume !== volume) return;
    if (isTaken) return toastShort(MessageCatalog.t('toast28'));
    this.setState({ volume: this.reportedVolume });
    refuse('toast29');
  }

  // scenes

  /** The lamp's built-in scenes, then those that users made for it. */
  get timed(): TimedScene[] {
    return [...builtInScenes(), ...this.state.scenes.map(({ sceneId, name }) => ({ sceneId, name }))];
  }

  play({ sceneId }: TimedScene): void {
    const { controlId } = this.params;
    if (!MeshUtil.requireReachable(controlId)) return;
    const { sceneId: number, flag } = refOf(sceneId);
    if (flag) WelmoraUtil.startIngScene(controlId, number);
    else sceneUtil.sceneByAuto(sceneId);
  }

  async openMenu(chosen: PlainScene): Promise<void> {
    if (await mayChangeHome()) this.setState({ chosen, question: 'menu' });
  }

  ask(question?: State['question']): void {
    this.setState({ question });
  }

  addScene(): void {
    const { controlId, name: deviceName } = this.params;
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('EditIngScene', { router: 0, controlId, deviceName });
  }

  /** The lamp shows the scene while it is edited. */
  editScene(): void {
    const { controlId, name: deviceName } = this.params;
    const { sceneId, name, icon } = this.state.chosen!;
    sceneUtil.sceneByAuto(sceneId);
    this.navigation.navigate('EditIngScene', { router: 1, controlId, deviceName, sceneId, name, icon });
  }

  async deleteScene(): Promise<void> {
    this.ask();
    const refusal = await deletePlainScene(this.state.chosen!);
    if (refusal) toastShort(refusal);
  }

  // timers

  show(page: number): void {
    this.setState({ page });
    if (page === TIMERS) this.schedule.read();
  }

  /** Empty if the scene was deleted or belongs to another lamp. */
  nameOf({ begins }: SceneTimer): string {
    return this.timed.find(({ sceneId }) => sceneId === sceneIdOf(begins))?.name ?? '';
  }

  addTimer(): void {
    if (!this.schedule.hasRoom) return void refuse('timer_out_toast1');
    const now = homeTime();
    this.openTimer({ hour: now.getHours(), minute: now.getMinutes() }, 0);
  }

  openTimer({ id: timerId, hour, minute, begins }: Pick<SceneTimer, 'hour' | 'minute'> & Partial<SceneTimer>, router: 0 | 1 = 1): void {
    const { schedule: { slots: schedule }, timed: data, params: { controlId } } = this;
    this.navigation.navigate('EditIngTimer', { router, controlId, timerId, schedule, hour, minute, sceneId: begins ? sceneIdOf(begins) : -1, data });
  }
}
