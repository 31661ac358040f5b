import { AppGlobals } from '../../../core/AppGlobals';
import { hasGateway } from '../../../core/conditions';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { onChangedByOtherPhone } from '../../onChangedByOtherPhone';
import type { TakeTargets, TargetKind } from '../pickers';
import { changeFunction, changeTo, controllerOf, faultOf, isGatewayScene, NO_LOOP, NO_SCENE, noJob, ofKind, takeScene, takeTargets, type ButtonJob } from './button';
import { followHome } from './knownHome';
import { loopsOf } from './loops';
import { program } from './saving';
import { hasScenesToChoose, jobOf, sceneName, scenesOf, type Home, type Panel } from './stored';
import { StoredButtons } from './StoredButtons';

export interface JobState {
  /** What the panel has stored for the button. */
  stored: ButtonJob;
  /** The user's changes to it. Later reports from the panel don't overwrite them. */
  changed?: ButtonJob;
  home: Home;
  /** `press`: the panel sleeps. `help` explains a term, `manual` a manual scene. A kind: the button has devices of the other kind. */
  dialog?: 'press' | 'help' | 'manual' | TargetKind;
  isSaving: boolean;
}

export const unreadJob: JobState = { stored: noJob, home: {}, isSaving: false };

const { BTN_FUNC_SCENE, BTN_FUNC_KEY_ACTION, BTN_FUNC_CUSTOM, LIGHT_TYPE, CURTAIN_TYPE } = AppGlobals;

/** A page to set what one button does, either of a wall panel or one whose presses a serial module receives. */
export abstract class ButtonScreen<Own extends object, Params extends Panel & { roomId?: number }> extends Screen<JobState & Own, Params> {
  protected readonly panel: Panel = { btAddr: this.params.btAddr, pid: Number(this.params.pid), cid: Number(this.params.cid) };
  protected readonly panelButtons = new StoredButtons(this, this.panel, () => this.read());

  /** Which functions are offered. */
  protected abstract readonly tag: ParamsOf<'SwitchBtnFunction'>['tag'];
  /** A custom function can combine scenes with lamps and curtains. */
  protected readonly mixesScenes: boolean = false;
  /** Of the button, counted from 0. */
  abstract get place(): number;
  abstract get name(): string;

  protected override mounted(): void {
    this.panelButtons.listen();
    this.closeWithDevice(this.panel.btAddr);
    onChangedByOtherPhone(this, this.panel.btAddr, () => this.panelButtons.askAnew());
    this.ask();
    if (this.panelButtons.isAsleep && !this.panelButtons.hasAnswered) this.show('press');
    followHome(this, part => this.know(part));
  }

  private set(part: Partial<JobState>): void {
    this.setState(part as Partial<JobState & Own>);
  }

  // what the panel and the home know

  protected ask(): void {
    this.panelButtons.open(this.place);
    this.read();
  }

  private know(part: Home): void {
    this.set({ home: { ...this.state.home, ...part } });
    this.read();
  }

  private read(): void {
    if (this.panelButtons.hasAnswered && this.state.dialog === 'press') this.close();
    const { answer } = this.panelButtons;
    const stored = answer && jobOf(this.panel, this.place, answer.stored, this.state.home);
    if (stored) this.set({ stored });
  }

  // the button

  get job(): ButtonJob {
    return this.state.changed ?? this.state.stored;
  }

  get loops() {
    return loopsOf(this.job, this.state.home.targets);
  }

  get sceneName(): string {
    const { sceneId } = this.job;
    return sceneId === NO_SCENE ? MessageCatalog.t('please_select') : sceneName(this.state.home, sceneId);
  }

  /** A scene that is stored in the devices, not on the gateway. */
  get isPlainScene(): boolean {
    const { func, sceneId } = this.job;
    return func === BTN_FUNC_SCENE && sceneId !== NO_SCENE && !isGatewayScene(sceneId);
  }

  protected change(edit: (job: ButtonJob) => ButtonJob): void {
    const changed = edit(this.job);
    if (changed !== this.job) this.set({ changed });
  }

  // pages that are opened from here

  chooseFunction(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('SwitchBtnFunction', { btnFunc: this.job.func, tag: this.tag, callback: func => this.takeFunction(func) });
  }

  private takeFunction(func: number): void {
    if (func === BTN_FUNC_KEY_ACTION && func !== this.job.func && !hasGateway()) return void refuse('no_homekit_tips');
    this.change(job => changeFunction(job, func));
  }

  choosePercent(): void {
    const { func: buttonFun, percent } = this.job;
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('SwitchPercent', { buttonFun, percent, callback: chosen => this.change(job => changeTo(job, { percent: chosen })) });
  }

  chooseScene(): void {
    const { func: buttonFun, sceneId, targets } = this.job;
    if (!MeshUtil.authorityAdminOrUser()) return;
    if (!hasScenesToChoose(this.state.home)) return void refuse('toast22');
    if (buttonFun === BTN_FUNC_CUSTOM) this.navigation.navigate('SwitchChooseScene', { buttonFun, chooseData: targets, callback: this.takeTargets });
    else this.navigation.navigate('SwitchChooseScene', { buttonFun, sceneId, callback: chosen => this.change(job => takeScene(job, chosen)) });
  }

  chooseLoop(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    const data = this.loops.map(loop => ({ ...loop, isChecked: loop.key === this.job.loop }));
    this.navigation.navigate('Loop', { data, callback: chosen => this.change(job => changeTo(job, { loop: Number(chosen.find(({ isChecked }) => isChecked)?.key ?? NO_LOOP) })) });
  }

  chooseTrack(): void {
    const item = controllerOf(this.job);
    if (!MeshUtil.authorityAdminOrUser() || !item) return;
    this.navigation.navigate('SwitchChooseMusicCotrollerScene', {
      item, musicIndex: this.job.track, musicSceneName: this.job.trackName,
      callback: ({ musicIndex: track, musicSceneName: trackName }) => this.change(job => changeTo(job, { track, trackName })),
    });
  }

  chooseDevices(kind: TargetKind): void {
    const { func } = this.job;
    if (!MeshUtil.authorityAdminOrUser()) return;
    if (func === 0) return void refuse('toast23');
    const hasOthers = ofKind(this.job, kind === LIGHT_TYPE ? CURTAIN_TYPE : LIGHT_TYPE).length > 0;
    if (hasOthers && func !== BTN_FUNC_CUSTOM) this.show(kind);
    else this.openDevices(kind);
  }

  openDevices(apperanceType: TargetKind): void {
    const { func: buttonFun, targets: chooseData } = this.job;
    this.close();
    this.navigation.navigate('SwitchChooseDevice', { apperanceType, chooseData, buttonFun, isNew: this.panelButtons.isNew, roomId: this.params.roomId, callback: this.takeTargets });
  }

  private readonly takeTargets: TakeTargets = (chosen, kind) => this.change(job => takeTargets(job, chosen, kind, this.mixesScenes));

  // dialogs

  show(dialog: JobState['dialog']): void {
    this.set({ dialog });
  }

  close(): void {
    this.show(undefined);
  }

  askAgain(): void {
    this.panelButtons.ask();
    this.close();
  }

  // saving

  /** Only the panel's answer shows which format it accepts. Without one, the request is repeated and the user is told. */
  protected isReady(): boolean {
    const { panelButtons } = this;
    if (panelButtons.hasAnswered) return true;
    panelButtons.ask();
    if (panelButtons.isAsleep) this.show('press');
    else refuse('toast29');
    return false;
  }

  /** Resolves with true once the panel has accepted the job. Otherwise the user has been told why not. */
  protected async saveJob(job = this.job): Promise<boolean> {
    const { panel, place: button, name, panelButtons, state: { home, changed } } = this;
    const { answer } = panelButtons;
    const isInGateway = job.func === BTN_FUNC_KEY_ACTION || isGatewayScene(job.sceneId);
    const awaitsHome = isInGateway && hasGateway() ? !home.gateway : answer && !jobOf(panel, button, answer.stored, home);
    // Nothing was changed here, and it isn't known yet what the button does now.
    if (!changed && panelButtons.hasAnswered && (!panelButtons.isKnown || awaitsHome)) return true;
    const fault = faultOf(job, scenesOf(home).length > 0);
    if (fault) refuse(fault);
    if (fault || !this.isReady()) return false;
    const known = await program({ panel, button, name, job, home, isNew: panelButtons.isNew });
    if (!known) return false;
    panelButtons.written(button);
    // From now on, changes by other phones show again.
    if (this.place === button && this.state.changed === changed) this.set({ stored: job, changed: undefined });
    this.know({ gateway: known.gateway });
    return true;
  }
}
