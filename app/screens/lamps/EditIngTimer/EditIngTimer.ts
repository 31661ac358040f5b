import type { MessageKey } from '../../../core/MessageCatalog';
import type { MeshSlots } from '../../../home/scenes/MeshSlots';
import { isSceneGone } from '../../../home/scenes/plainScenes';
import { askFreeMeshSlot, confirmMeshSlot, MeshTimerUtil, type SceneTimer } from '../../../mesh/day/MeshTimerUtil';
import { TimerSetting } from '../../timers/TimerSetting';
import { refOf, sceneIdOf, type TimedScene } from '../musicScenes';

interface SceneTime {
  hour: number;
  minute: number;
  /** -1 while none is chosen. */
  sceneId: number;
}

interface Params extends SceneTime {
  /** 0 makes a new timer, 1 changes this one. */
  router: 0 | 1;
  /** The lamp's address. The lamp is asked whether the timer was stored. */
  controlId: string;
  /** Its slot. A new timer gets one that is still free when it is saved. */
  timerId?: number;
  /** Slots in use on devices. Some devices answer only while the user chooses the time. */
  schedule: Pick<MeshSlots, 'taken' | 'keepersOf'>;
  data: readonly TimedScene[];
}

declare module '../../../core/routes' {
  interface RouteParams {
    EditIngTimer: Params;
  }
}

const EVERY_DAY = [0, 1, 2, 3, 4, 5, 6];

/** A daily timer that starts a scene of the music lamp. All devices store it. */
export class EditIngTimer extends TimerSetting<SceneTime, Params> {
  readonly isNew = this.params.router === 0;
  /** Recognises a new timer that the lamp has stored without answering, so that a retry doesn't add it twice. */
  private isSent?: (timer: SceneTimer) => boolean;

  protected async read(): Promise<SceneTime> {
    const { hour, minute, sceneId } = this.params;
    return { hour, minute, sceneId };
  }

  /** The scene of an existing timer may belong to another lamp and so not be offered here; it is still valid unless it was deleted. */
  protected override fault = ({ sceneId }: SceneTime): MessageKey | undefined => (sceneId < 0 || (!refOf(sceneId).flag && isSceneGone(sceneId)) ? 'toast9' : undefined);

  protected async write({ hour, minute, sceneId }: SceneTime): Promise<boolean | undefined> {
    const { controlId, schedule } = this.params;
    const timerId = this.params.timerId ?? await askFreeMeshSlot(controlId, schedule.taken, this.isSent);
    if (timerId === undefined) return false;
    if (!this.isMounted) return undefined;
    const isSo = (now?: SceneTimer) =>
      now?.id === timerId && now.isEnabled && now.hour === hour && now.minute === minute && sceneIdOf(now.begins) === sceneId;
    this.isSent = isSo;
    const add = () => MeshTimerUtil.addMeshTimer(timerId, true, { days: EVERY_DAY, hour, minute }, { kind: 'all', ...refOf(sceneId) }, schedule.keepersOf(timerId));
    return confirmMeshSlot(controlId, timerId, add, isSo);
  }

  protected forget(): Promise<boolean> {
    const { controlId, schedule } = this.params;
    const timerId = this.params.timerId!;
    return confirmMeshSlot(controlId, timerId, () => MeshTimerUtil.deleteMeshTimer(timerId, schedule.keepersOf(timerId)), now => !now);
  }
}
