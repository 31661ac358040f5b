import { Screen } from '../../../core/Screen';
import type { Target } from '../../choice/targets';

interface Time {
  title: string;
  /** Milliseconds, also for `callback`: 0 is the lamp's own time, and 1 stands for 0. */
  transitionTime: number;
  callback(ms: number): void;
}

/** A time of one part of a scene. */
interface SceneTime extends Time {
  tag: 'ColorControl' | 'SwitchLoadDelayTime' | 'CurtainControl';
  type: 'transitionTime' | 'delayTime';
  /** The other parts of the scene, which may take over the time. */
  chooseData: readonly Target[];
}

/** The fade time that is stored in a lamp, or in each lamp of a group. */
interface OwnTime extends Time {
  tag: 'DeviceSetting';
  isGroup: boolean;
  /** A device's address, or a group's id. */
  controlId: string | number;
  index: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    EditTime: SceneTime | OwnTime;
  }
}

interface State {
  ms: number;
  /** Asks whether other parts should get the same time. */
  isAsking: boolean;
}

/** When a part of a scene begins, or how long it takes. */
export class EditTime extends Screen<State, SceneTime> {
  state: State = { ms: this.params.transitionTime, isAsking: false };

  done(): void {
    if (this.params.chooseData.length) this.setState({ isAsking: true });
    else this.close();
  }

  close(): void {
    this.params.callback(this.state.ms);
    this.navigation.goBack();
  }

  copy(): void {
    const { chooseData, type } = this.params;
    this.navigation.navigate('SyncSceneTime', { chooseData, type, time: this.state.ms });
  }
}
