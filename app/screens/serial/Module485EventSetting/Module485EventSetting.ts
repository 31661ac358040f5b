import { writeSerialEvent } from '../../../commands/serialEvents';
import { AppGlobals } from '../../../core/AppGlobals';
import { sameMeshCheck } from '../../../core/conditions';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { saveButtonName } from '../../../home/configuration/buttonRecord';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { quietly } from '../../../mesh/control/buttonWriting';
import { changeTo, NO_SCENE, noJob } from '../../buttons/SwitchButtonSetting/button';
import { ButtonScreen, type JobState, unreadJob } from '../../buttons/SwitchButtonSetting/ButtonScreen';
import { withRule } from '../../buttons/SwitchButtonSetting/saving';
import type { Panel } from '../../buttons/SwitchButtonSetting/stored';
import { FrameLearning, type NamedEvent } from '../FrameLearning';

interface Params extends Panel {
  event: NamedEvent;
  /** All that the module has, this one too. */
  events: readonly NamedEvent[];
}

declare module '../../../core/routes' {
  interface RouteParams {
    Module485EventSetting: Params;
  }
}

interface State {
  name: string;
  /** The frame that triggers this event. */
  heard: number[];
}

const { BTN_FUNC_NO_USE } = AppGlobals;

/** Sets what the module does at one of its events, which works like a button of a wall panel. */
export class Module485EventSetting extends ButtonScreen<State, Params> {
  override state: JobState & State = { ...unreadJob, name: this.params.event.name, heard: this.params.event.heard };

  protected readonly tag = 'Module485EventSetting';
  protected override readonly mixesScenes = true;
  readonly learning = new FrameLearning(this, this.params.btAddr);

  get place(): number {
    return this.params.event.button;
  }

  get name(): string {
    return this.state.name;
  }

  rename(name: string): void {
    if (MeshUtil.authorityAdminOrUser()) this.setState({ name });
  }

  /** In a manual scene, lamps no longer react to their sensors. */
  chooseMode(sceneAuto: boolean): void {
    if (!MeshUtil.authorityAdminOrUser() || sceneAuto === this.job.sceneAuto) return;
    this.change(job => changeTo(job, { sceneAuto }));
    if (!sceneAuto) this.show('manual');
  }

  /** Resolves with whether `step` has succeeded. Until then the page is blocked. */
  private async busy(step: () => Promise<boolean>): Promise<boolean> {
    if (!MeshUtil.authorityAdminOrUser() || this.state.isSaving) return false;
    this.setState({ isSaving: true });
    const isDone = await withProgress(step());
    this.setState({ isSaving: false });
    return isDone;
  }

  /** From now on, another frame triggers this event. */
  async learn(): Promise<void> {
    const { place: button, name, params: { btAddr, events } } = this;
    const heard = this.learning.take(events.map(event => (event.button === button ? { button, name, heard: this.state.heard } : event)));
    if (heard && (await this.busy(() => this.tell(btAddr, heard)))) this.setState({ heard });
  }

  private async tell(btAddr: string, heard: number[]): Promise<boolean> {
    const isTaken = await writeSerialEvent(btAddr, { button: this.place, heard });
    if (!isTaken) refuse('toast29');
    return isTaken;
  }

  async confirm(): Promise<void> {
    const isSameMesh = sameMeshCheck();
    const isSaved = await this.busy(async () => (await this.saveJob()) && isSameMesh() && this.saveName());
    if (isSaved && this.isMounted) this.navigation.goBack();
  }

  private async saveName(): Promise<boolean> {
    const { place, params: { btAddr, event } } = this;
    const name = this.name.trim();
    if (!name || name === event.name) return true;
    if (!(await HttpUtil.hasNetwork())) return false;
    const refusal = await saveButtonName(btAddr, place, name);
    if (refusal) toastShort(refusal);
    return !refusal;
  }

  async delete(): Promise<void> {
    if (!(await this.busy(() => this.forget()))) return;
    toastShort(MessageCatalog.t('toast28'));
    if (this.isMounted) this.navigation.goBack();
  }

  /** Otherwise the next event of this button would do what this one did. */
  private async forget(): Promise<boolean> {
    const { panel, place: button, name, panelButtons: { isNew }, state: { home } } = this;
    const { btAddr, pid } = panel;
    if (!this.isReady()) return false;
    const clear = () => quietly(btAddr, () => MeshUtil.buttonSetting(btAddr, pid, [], button, BTN_FUNC_NO_USE, NO_SCENE, name, isNew, true, true, false));
    const job = { ...noJob, func: BTN_FUNC_NO_USE };
    return !!(await withRule({ panel, button, job, home }, async () => !!(await clear()) && this.tell(btAddr, [])));
  }
}
