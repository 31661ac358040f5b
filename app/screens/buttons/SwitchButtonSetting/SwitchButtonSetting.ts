import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore } from '../../../core/ConfigStore';
import { hasGateway, isDemo, isProvider, stillHere } from '../../../core/conditions';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { readButtonNames, recordIndex } from '../../../home/configuration/buttonRecord';
import { MeshUtil } from '../../../home/MeshUtil';
import { answerOf } from '../../../mesh/control/ask';
import { sendSetting } from '../../../mesh/control/sendSetting';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { kestovaKeys } from '../../../mesh/frames/partnerDevices';
import { screenText } from '../../../mesh/frames/touchPanels';
import { keptBy, LiveSettings } from '../../LiveSettings';
import type { TakeTargets, TargetKind } from '../pickers';
import {
  changeFunction, changeTo, controllerOf, faultOf, isGatewayScene, NO_LOOP, NO_SCENE, noJob, ofKind, pressOn, takeScene, takeTargets, type ButtonJob,
} from './button';
import { KeyTypes } from './KeyTypes';
import { followHome } from './knownHome';
import { loopsOf } from './loops';
import { program, saveName } from './saving';
import { hasScenesToChoose, jobOf, sceneName, scenesOf, type Home, type Panel } from './stored';
import { StoredButtons } from './StoredButtons';

interface SwitchButtonSettingParams extends Panel {
  /** The button that is opened first, counted from 1. */
  buttonChoose: number;
  appId?: number;
  /** The panel's room. */
  roomId?: number;
  name?: string;
  tag?: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SwitchButtonSetting: SwitchButtonSettingParams;
  }
}

interface State {
  /** Counted from 1, as on the panel. */
  button: number;
  /** By the places of their records. Undefined until they were read. */
  names?: readonly string[];
  /** A new name for this button. */
  typed?: string;
  /** What the panel has for it. */
  stored: ButtonJob;
  /** What the person has made of that; no later answer changes it. */
  changed?: ButtonJob;
  home: Home;
  /** The panel sleeps; what a word means; the button has devices of the other kind. */
  dialog?: 'press' | 'help' | TargetKind;
  isSaving: boolean;
}

const { BTN_FUNC_SCENE, BTN_FUNC_KEY_ACTION, BTN_FUNC_CUSTOM, LIGHT_TYPE, CURTAIN_TYPE } = AppGlobals;
const { SWITCH6_LAYOUT1, SWITCH4_LAYOUT3, SWITCH4_LAYOUT3V2 } = SwitchLayoutConst;

/** What one button of a wall panel does. */
export class SwitchButtonSetting extends Screen<State, SwitchButtonSettingParams> {
  state: State = { button: this.params.buttonChoose, stored: noJob, home: {}, isSaving: false };

  private readonly panel: Panel = { btAddr: this.params.btAddr, pid: Number(this.params.pid), cid: Number(this.params.cid) };
  private readonly layout = SwitchLayoutConst.getSwitchLayout(this.panel.pid, this.panel.cid);
  readonly isKestova = DeviceFunctionByPidCidUtil.isKestova(this.panel.pid, this.panel.cid);
  readonly hasTypes = DeviceFunctionByPidCidUtil.isSwitchBtnType(this.panel.pid, this.panel.cid);

  readonly keyTypes = new KeyTypes(this, this.panel.btAddr);
  private readonly told = new StoredButtons(this, this.panel, () => this.read());
  /** Which buttons follow automatic control, where the panel knows that. */
  readonly automatic = new LiveSettings(this, this.panel.btAddr, { kept: keptBy(this.panel.btAddr, kestovaKeys) });
  /** The panel shows a text beside each button. */
  private hasScreenText = false;

  protected override mounted(): void {
    const { btAddr } = this.panel;
    const home = AppGlobals.UUID;
    this.on('create', () => void (AppGlobals.UUID === home || this.navigation.goBack()));
    this.told.listen();
    this.open(this.state.button);
    if (this.told.isAsleep && !this.told.hasAnswered) this.setState({ dialog: 'press' });
    followHome(this, part => this.know(part));
    void this.loadNames();
    if (this.isKestova) this.automatic.load();
    if (this.hasTypes) void this.keyTypes.load();
    const askText = () => sendSetting(MeshUtil.controlAddress(btAddr), screenText.get());
    void answerOf(btAddr, 'onVendorDataReceived', askText, ({ data }) => screenText.answer.read(data)).then(answer => (this.hasScreenText = !!answer));
  }

  // what the panel and the home know

  private know(part: Home): void {
    this.setState({ home: { ...this.state.home, ...part } });
    this.read();
  }

  private read(): void {
    if (this.told.hasAnswered && this.state.dialog === 'press') this.close();
    const { answer } = this.told;
    const stored = answer && jobOf(this.panel, this.place, answer.stored, this.state.home);
    if (stored) this.setState({ stored });
  }

  private async loadNames(): Promise<void> {
    const names = await readButtonNames(this.panel.btAddr);
    if (names) this.setState({ names });
  }

  // the button

  /** Counted from 0. */
  get place(): number {
    return this.state.button - 1;
  }

  get job(): ButtonJob {
    return this.state.changed ?? this.state.stored;
  }

  get loops() {
    return loopsOf(this.job, this.state.home.targets);
  }

  get name(): string {
    const { typed, names } = this.state;
    return typed ?? names?.[recordIndex(this.place, this.panel.pid, this.panel.cid)] ?? '';
  }

  /** Some remotes have keys whose name and function are printed on them. */
  get isPrinted(): boolean {
    return this.layout === SWITCH6_LAYOUT1 && this.state.button > 4;
  }

  /** Or a key that is left as it came. */
  private get isFixed(): boolean {
    return (this.layout === SWITCH4_LAYOUT3 || this.layout === SWITCH4_LAYOUT3V2) && this.state.button === 4;
  }

  get sceneName(): string {
    const { sceneId } = this.job;
    return sceneId === NO_SCENE ? MessageCatalog.t('please_select') : sceneName(this.state.home, sceneId);
  }

  private get isPlainScene(): boolean {
    const { func, sceneId } = this.job;
    return func === BTN_FUNC_SCENE && sceneId !== NO_SCENE && !isGatewayScene(sceneId);
  }

  get hasPresses(): boolean {
    return this.isPlainScene && ConfigStore.getValue('advancedSettings') === '1';
  }

  get hasHelp(): boolean {
    return AppGlobals.IS_THEME_IMAGE_LOCAL && isProvider() && !isDemo() && (this.isPlainScene || this.loops.length > 0);
  }

  /** Shows another button of the panel; what was chosen for this one and not confirmed is dropped. */
  open(button: number): void {
    this.setState({ button, typed: undefined, stored: noJob, changed: undefined });
    this.told.open(button - 1);
    this.read();
  }

  private change(edit: (job: ButtonJob) => ButtonJob): void {
    const changed = edit(this.job);
    if (changed !== this.job) this.setState({ changed });
  }

  rename(typed: string): void {
    if (MeshUtil.authorityAdminOrUser()) this.setState({ typed });
  }

  toggleAutomatic(keys: readonly number[]): void {
    const turned = keys.map((key, at) => (at !== this.place ? key : key === 0 ? 1 : 0));
    void this.automatic.change('kept', { keys: turned });
  }

  press(press: 'isClick' | 'isLongClick'): void {
    if (MeshUtil.authorityAdminOrUser()) this.change(job => pressOn(job, press));
  }

  // pages that are opened from here

  chooseType(): void {
    const { place, keyTypes } = this;
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('SwitchBtnType', { btnType: keyTypes.types.get()?.[place] ?? AppGlobals.BTN_TYPE_CLOSED, callback: type => keyTypes.change(place, type) });
  }

  chooseFunction(): void {
    if (!MeshUtil.authorityAdminOrUser() || this.isPrinted || this.isFixed) return;
    this.navigation.navigate('SwitchBtnFunction', { btnFunc: this.job.func, tag: 'SwitchButtonSetting', callback: func => this.takeFunction(func) });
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
    if (!MeshUtil.authorityAdminOrUser() || this.isFixed) return;
    if (func === 0) return void refuse('toast23');
    const hasOthers = ofKind(this.job, kind === LIGHT_TYPE ? CURTAIN_TYPE : LIGHT_TYPE).length > 0;
    if (hasOthers && func !== BTN_FUNC_CUSTOM) this.setState({ dialog: kind });
    else this.openDevices(kind);
  }

  openDevices(apperanceType: TargetKind): void {
    const { func: buttonFun, targets: chooseData } = this.job;
    this.close();
    this.navigation.navigate('SwitchChooseDevice', { apperanceType, chooseData, buttonFun, isNew: this.told.isNew, roomId: this.params.roomId, callback: this.takeTargets });
  }

  private readonly takeTargets: TakeTargets = (chosen, kind) => this.change(job => takeTargets(job, chosen, kind));

  // dialogs

  close(): void {
    this.setState({ dialog: undefined });
  }

  askAgain(): void {
    this.told.ask();
    this.close();
  }

  // saving

  async confirm(): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser() || this.state.isSaving) return;
    const { panel, place, name } = this;
    const isHere = stillHere();
    this.setState({ isSaving: true });
    await this.keyTypes.save();
    if (isHere()) await this.saveJob();
    if (isHere() && !this.isKestova) {
      // On a panel that shows them, the others are drawn anew with it.
      if (name && !this.state.names) await this.loadNames();
      await saveName(panel, place, name, this.hasScreenText, this.state.names);
      await this.loadNames();
    }
    this.setState({ isSaving: false });
  }

  private async saveJob(): Promise<void> {
    const { panel, place: button, name, job, told, state: { home } } = this;
    const fault = faultOf(job, scenesOf(home).length > 0);
    if (fault) return void refuse(fault);
    // Only its answer tells in which form it takes a button.
    if (!told.hasAnswered) {
      told.ask();
      return told.isAsleep ? this.setState({ dialog: 'press' }) : void refuse('toast29');
    }
    const known = await program({ panel, button, name, job, home, isNew: told.isNew });
    if (!known) return;
    told.written(button);
    this.know({ gateway: known.gateway });
  }
}
