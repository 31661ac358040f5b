import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore } from '../../../core/ConfigStore';
import { isDemo, isProvider, sameMeshCheck } from '../../../core/conditions';
import { readButtonNames, recordIndex } from '../../../home/configuration/buttonRecord';
import { MeshUtil } from '../../../home/MeshUtil';
import { answerOf } from '../../../mesh/control/ask';
import { sendSetting } from '../../../mesh/control/sendSetting';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { kestovaKeys } from '../../../mesh/frames/partnerDevices';
import { screenText } from '../../../mesh/frames/touchPanels';
import { LiveSettings, writableSetting } from '../../LiveSettings';
import { needsTargets } from '../functions';
import type { TargetKind } from '../pickers';
import { noJob, pressOn } from './button';
import { ButtonScreen, type JobState, unreadJob } from './ButtonScreen';
import { KeyTypes } from './KeyTypes';
import { saveName } from './saving';
import { printedFunction, type Panel } from './stored';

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
  /** Names by the index of their records. Undefined until they are loaded. */
  names?: readonly string[];
  /** A new name for this button. */
  typed?: string;
}

const { SWITCH4_LAYOUT3, SWITCH4_LAYOUT3V2, SWITCH_LAYOUT_WITH_SCREEN } = SwitchLayoutConst;

/** What one button of a wall panel does. */
export class SwitchButtonSetting extends ButtonScreen<State, SwitchButtonSettingParams> {
  override state: JobState & State = { ...unreadJob, button: this.params.buttonChoose };

  protected readonly tag = 'SwitchButtonSetting';
  private readonly layout = SwitchLayoutConst.getSwitchLayout(this.panel.pid, this.panel.cid);
  readonly isKestova = DeviceFunctionByPidCidUtil.isKestova(this.panel.pid, this.panel.cid);
  readonly hasTypes = DeviceFunctionByPidCidUtil.isSwitchBtnType(this.panel.pid, this.panel.cid);

  readonly keyTypes = new KeyTypes(this, this.panel.btAddr);
  /** Which buttons follow automatic control, where the panel knows that. */
  readonly automatic = new LiveSettings(this, this.panel.btAddr, { kept: writableSetting(this.panel.btAddr, kestovaKeys) });
  /** The panel shows a text beside each button. */
  private hasScreenText = false;

  protected override mounted(): void {
    super.mounted();
    const { btAddr } = this.panel;
    void this.loadNames();
    if (this.isKestova) this.automatic.load();
    if (this.hasTypes) void this.keyTypes.load();
    const askText = () => sendSetting(btAddr, screenText.get());
    void answerOf(btAddr, 'onVendorDataReceived', askText, ({ data }) => screenText.answer.read(data)).then(answer => (this.hasScreenText = !!answer));
  }

  private async loadNames(): Promise<void> {
    const names = await readButtonNames(this.panel.btAddr);
    if (names) this.setState({ names });
  }

  // the button

  get place(): number {
    return this.state.button - 1;
  }

  get name(): string {
    const { typed, names } = this.state;
    return typed ?? names?.[recordIndex(this.place, this.panel.pid, this.panel.cid)] ?? '';
  }

  get isPrinted(): boolean {
    return printedFunction(this.panel, this.place) !== undefined;
  }

  /** Some panels have a key whose function can't be changed. */
  private get isFixed(): boolean {
    return (this.layout === SWITCH4_LAYOUT3 || this.layout === SWITCH4_LAYOUT3V2) && this.state.button === 4;
  }

  get hasPresses(): boolean {
    return this.isPlainScene && ConfigStore.getValue('advancedSettings') === '1';
  }

  get hasHelp(): boolean {
    return isProvider() && !isDemo() && (this.isPlainScene || this.loops.length > 0);
  }

  /** Shows another button of the panel; what was chosen for this one and not confirmed is dropped. */
  open(button: number): void {
    this.setState({ button, typed: undefined, stored: noJob, changed: undefined });
    this.ask();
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

  override chooseFunction(): void {
    if (!this.isPrinted && !this.isFixed) super.chooseFunction();
  }

  override chooseDevices(kind: TargetKind): void {
    if (!this.isFixed) super.chooseDevices(kind);
  }

  // saving

  async confirm(): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser() || this.state.isSaving) return;
    const { panel, place, name, job } = this;
    const isSameMesh = sameMeshCheck();
    this.setState({ isSaving: true });
    const areTypesSaved = await this.keyTypes.save();
    // Lamps keep reacting to their sensors, whichever scene a panel starts.
    if (areTypesSaved && isSameMesh()) await this.saveJob(needsTargets(job.func) ? job : { ...job, sceneAuto: true });
    if (isSameMesh() && !this.isKestova) {
      // A panel with a screen redraws all names at once, so the others are needed too.
      if (name && !this.state.names && this.layout === SWITCH_LAYOUT_WITH_SCREEN) await this.loadNames();
      const { names } = this.state;
      const isKept = await saveName(panel, place, name, this.hasScreenText, names);
      if (isKept && names) this.setState({ names: Object.assign([...names], { [recordIndex(place, panel.pid, panel.cid)]: name }) });
      // Not awaited, as it takes long without the internet, and the panel is done by now.
      void this.loadNames();
    }
    this.setState({ isSaving: false });
  }
}
