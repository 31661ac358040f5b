import { AppGlobals } from '../../../core/AppGlobals';
import type { MessageKey } from '../../../core/MessageCatalog';
import type { MeshSlots } from '../../../home/scenes/MeshSlots';
import { askFreeSlot, confirmMeshSlot, MeshTimerUtil, type SceneTimer } from '../../../mesh/day/MeshTimerUtil';
import { TimerSetting } from '../../timers/TimerSetting';
import { numberOf, sceneOf, type TimedScene } from '../musicScenes';

interface SceneTime {
  hour: number;
  minute: number;
  /** -1 while none is chosen. */
  sceneId: number;
}

interface Params extends SceneTime {
  /** 0 makes a new timer, 1 changes this one. */
  router: 0 | 1;
  /** The lamp, which is asked whether the mesh has it. */
  controlId: string;
  /** Its slot. A new timer gets one that is still free when it is saved. */
  timerId?: number;
  /** The slots that devices use: some answer only while the person chooses the time. */
  schedule: Pick<MeshSlots, 'taken' | 'keepersOf'>;
  data: readonly TimedScene[];
}

declare module '../../../core/routes' {
  interface RouteParams {
    EditIngTimer: Params;
  }
}

const EVERY_DAY = [0, 1, 2, 3, 4, 5, 6];

/** When the music lamp begins a scene, every day. All devices keep the timer. */
export class EditIngTimer extends TimerSetting<SceneTime, Params> {
  readonly isNew = this.params.router === 0;
  /** Of the next attempt too: the devices may have the timer already. */
  private slot = this.params.timerId;

  protected async read(): Promise<SceneTime> {
    const { hour, minute, sceneId } = this.params;
    return { hour, minute, sceneId };
  }

  /** One that the timer has already may be another lamp's, which is not offered here. */
  protected override fault = ({ sceneId }: SceneTime): MessageKey | undefined => (sceneId < 0 ? 'toast9' : undefined);

  protected async write({ hour, minute, sceneId }: SceneTime): Promise<boolean | undefined> {
    const { controlId, schedule } = this.params;
    const timerId = (this.slot ??= await askFreeSlot(controlId, AppGlobals.UNIT0, schedule.taken));
    if (timerId === undefined) return false;
    if (!this.isMounted) return undefined;
    const isSo = (now?: SceneTimer) => !!now?.isEnabled && now.hour === hour && now.minute === minute && sceneOf(now.begins) === sceneId;
    const add = () => MeshTimerUtil.addMeshTimer(timerId, true, { days: EVERY_DAY, hour, minute }, { kind: 'all', ...numberOf(sceneId) }, schedule.keepersOf(timerId));
    return confirmMeshSlot(controlId, timerId, add, isSo);
  }

  protected forget(): Promise<boolean> {
    const { controlId, schedule } = this.params;
    const timerId = this.slot!;
    return confirmMeshSlot(controlId, timerId, () => MeshTimerUtil.deleteMeshTimer(timerId, schedule.keepersOf(timerId)), now => !now);
  }
}
