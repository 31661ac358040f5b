import { events } from '../../../core/events';
import { Screen } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { findTarget, keyOf, type Target } from '../../choice/targets';

interface SyncSceneTimeParams {
  /** The other items of the scene. */
  chooseData: readonly Target[];
  type: 'transitionTime' | 'delayTime' | 'sceneRhythm';
  /** Milliseconds, or the number of a rhythm. */
  time: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SyncSceneTime: SyncSceneTimeParams;
  }
}

declare module '../../../core/events' {
  interface AppEvents {
    /** Items of the scene that is being edited take over a time or a rhythm. */
    sync_scene_time: { data: readonly Target[]; type: string };
  }
}

/** Copies a time or a rhythm that was just set for one item of a scene to others. */
export class SyncSceneTime extends Screen<{ chosen: ReadonlySet<string> }, SyncSceneTimeParams> {
  state = { chosen: new Set<string>() };

  choose(target: Target): void {
    const chosen = new Set(this.state.chosen);
    if (!chosen.delete(keyOf(target))) chosen.add(keyOf(target));
    this.setState({ chosen });
  }

  /** Toggles the lamp, so that the user sees which one it is. */
  find(target: Target): void {
    findTarget(target);
  }

  async confirm(): Promise<void> {
    if (!(await HttpUtil.hasNetwork()) || !this.isMounted) return;
    const { chooseData, type, time } = this.params;
    const value = type === 'sceneRhythm' ? { rhythmType: BleUtil.rhythmValueToString(time) } : { [type]: time };
    events.emit('sync_scene_time', { data: chooseData.filter(target => this.state.chosen.has(keyOf(target))).map(target => ({ ...target, ...value })), type });
    this.navigation.goBack();
  }
}
