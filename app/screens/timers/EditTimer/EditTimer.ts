import { newTimerId, putTimer, removeTimer, timerIn } from '../../../commands/sceneDocument';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { GatewayScenes, ScheduleEntry, SceneDocument } from '../../../core/types/gateway';
import { MeshUtil } from '../../../home/MeshUtil';
import { followScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { isSceneGone } from '../../../home/scenes/plainScenes';
import { readSceneRooms } from '../../../home/scenes/roomScenes';
import { nextAtHome } from '../../../mesh/day/rhythmNow';
import { changeTimers } from '../../automations/changeTimers';
import type { TimerScene } from '../../automations/rows';
import { timerAction, type TimerTarget } from '../../automations/targets';
import { kindsFor } from '../../buttons/SwitchChooseScene/SwitchChooseScene';
import type { TimerTime } from '../repeat';

interface Timer extends TimerTime {
  name: string;
  /** The scene that the timer starts; it then has no targets. */
  scene?: TimerScene;
  targets: readonly TimerTarget[];
}

type EditTimerParams = (Timer & { timerId: number }) | (TimerTime & { timerId?: undefined });

declare module '../../../core/routes' {
  interface RouteParams {
    /** Of a new timer only the time is known. */
    EditTimer: EditTimerParams;
    TimerChangeScene: { sceneId: number; callback: (sceneId: number, name?: string) => void };
  }
}

interface State extends Timer {
  /** The request that is being sent to the gateway. */
  sending?: 'save' | 'delete';
  /** "Delete timer" waits to be confirmed. */
  isDeleting: boolean;
}

const actionsOf = ({ scene, targets }: Timer) => scene?.sceneId ?? targets.map(timerAction);

function entryOf({ name, days, hour, minute }: Timer, id: number): Omit<ScheduleEntry, 'sceneID'> {
  const isOnce = days?.length === 0;
  return { onoff: true, id, name: name.trim(), dateType: isOnce ? 'once' : 'week', date: isOnce ? [nextAtHome(hour, minute)] : [...days ?? []], hour, minute };
}

/** What a timer of the home gateway does, and when. */
export class EditTimer extends Screen<State, EditTimerParams> {
  state: State = { name: '', targets: [], ...this.params, isDeleting: false };
  /** Read only once, like the state: a second quick tap in the list would replace the parameters of the open page. */
  private readonly timerId = this.params.timerId;
  private readonly opened: Timer = this.state;
  readonly isNew = this.timerId === undefined;
  private hasNoScenes = false;
  /** A new timer that the gateway may have stored without answering. */
  private sent?: { id: number; name: string };
  /** The timer was deleted elsewhere. */
  private isGone = false;

  protected override mounted(): void {
    this.on('delete_device', address => {
      const { targets } = this.state;
      const left = targets.filter(({ controlId }) => controlId !== address);
      if (left.length < targets.length) this.setState({ targets: left });
    });
    if (!this.isNew) {
      followScenes(this, ({ schedule }) => {
        this.isGone = !schedule.some(({ id }) => id === this.timerId);
        this.leaveIfGone();
      });
    }
    void readSceneRooms(...kindsFor()).then(rooms => void (this.hasNoScenes = rooms?.length === 0));
  }

  private leaveIfGone(): void {
    if (this.isGone && !this.state.sending) this.closeAsDeleted();
  }

  rename(name: string): void {
    if (MeshUtil.authorityAdminOrUser()) this.setState({ name });
  }

  openTime(): void {
    // The time of a new timer is set on the page below.
    if (this.isNew) return this.navigation.goBack();
    if (!MeshUtil.authorityAdminOrUser()) return;
    const { days, hour, minute } = this.state;
    this.navigation.navigate('AddTimer', { days, hour, minute, callback: time => this.setState(time) });
  }

  openTargets(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    const { targets } = this.state;
    const callback = (chosen: readonly TimerTarget[]) => this.setState({ targets: chosen, ...(chosen.length && { scene: undefined }) });
    if (targets.length) this.navigation.navigate('TimerDetails', { devices: targets, tag: 'EditTimer', callback });
    else this.navigation.navigate('TimerChangeDevice', { data: [], tag: 'EditTimer', callback });
  }

  openScenes(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    if (this.hasNoScenes) return void refuse('toast22');
    const before = this.state.scene?.sceneId ?? -1;
    this.navigation.navigate('TimerChangeScene', {
      sceneId: before,
      callback: (sceneId, sceneName = '') => sceneId !== before && this.setState({ scene: { sceneId, sceneName }, targets: [] }),
    });
  }

  /** Undefined when it was deleted elsewhere. */
  private idIn({ schedule }: SceneDocument): number | undefined {
    const { sent, timerId } = this;
    if (timerId !== undefined) return schedule.find(({ id }) => id === timerId)?.id;
    return schedule.find(({ id, name }) => id === sent?.id && name === sent.name)?.id ?? newTimerId({ schedule });
  }

  /** Values that weren't changed here are taken from the gateway, as another user may have changed them. */
  private merged(document: SceneDocument, id: number): [Timer, does: ReturnType<typeof actionsOf>] {
    const { state, opened } = this;
    const now = this.isNew ? undefined : timerIn(document, id);
    const isLeft = (...names: (keyof Timer)[]) => now && names.every(name => state[name] === opened[name]);
    const timer = { ...state, ...(isLeft('name') && { name: now!.name }), ...(isLeft('days', 'hour', 'minute') && now!.time) };
    return [timer, isLeft('scene', 'targets') ? now!.does : actionsOf(state)];
  }

  async save(): Promise<void> {
    const { scene, targets } = this.state;
    const name = this.state.name.trim();
    if (!name) return void refuse('modal_txt7');
    if (scene ? isSceneGone(scene.sceneId) : !targets.length) return void refuse('toast9');
    await this.send('save', document => {
      const id = this.idIn(document);
      if (id === undefined) return undefined;
      const [timer, does] = this.merged(document, id);
      this.sent = { id, name: timer.name.trim() };
      return putTimer(document, entryOf(timer, id), does);
    });
  }

  askToDelete(): void {
    this.setState({ isDeleting: MeshUtil.authorityAdminOrUser() });
  }

  async remove(): Promise<void> {
    this.setState({ isDeleting: false });
    await this.send('delete', document => removeTimer(document, this.timerId!));
  }

  private async send(sending: State['sending'], edit: (document: GatewayScenes) => GatewayScenes | undefined): Promise<void> {
    this.setState({ sending });
    const isTaken = await changeTimers(edit);
    this.setState({ sending: undefined });
    if (!isTaken) return this.leaveIfGone();
    toastShort(MessageCatalog.t('toast28'));
    // If the user has opened another page meanwhile, this one stays open. For a new timer, the page for its time closes too.
    if (this.isFocused) this.navigation.pop(this.isNew ? 2 : 1);
  }
}
