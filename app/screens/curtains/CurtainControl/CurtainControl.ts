import { isDemo } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { RouteName } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { SLATS } from '../../../home/scenes/sceneRows';
import { MeshUtil } from '../../../home/MeshUtil';
import { unitsNow, watchUnits } from '../../../mesh/devices/units';
import { slatsNow, unitNow } from '../../../mesh/devices/unitStates';
import { driveCurtain, moveCurtain, stopCurtain } from '../control';
import { slatRange } from '../product';

interface Values {
  /** Percent. */
  level: number;
  /** How far the slats are turned, in percent of their range. */
  angle: number;
  /** Milliseconds until a scene moves it: 0 leaves it to the motor, 1 is at once. */
  delayTime: number;
}

interface State extends Values {
  /** The angle in degrees, as one percent may be more than one degree. */
  degrees: number;
}

interface CurtainControlParams {
  item: { controlId: string; isGroup: false; index: number; name: string; pid: number; cid: number; level: number } & Partial<Values>;
  /** Who opens it. */
  tag: RouteName;
  /** Is called once, whichever way the page closes. */
  callback?: (set: Values & { controlId: string; isGroup: false; unitIndex: number }) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    CurtainControl: CurtainControlParams;
  }
}

/** One curtain or shutter with slats to turn. For a scene that is set without its devices, nothing moves. */
export class CurtainControl extends Screen<State, CurtainControlParams> {
  readonly maxDegrees = slatRange(this.params.item);
  state: State = { level: this.params.item.level, ...this.turnedTo(this.params.item.angle ?? 0), delayTime: this.params.item.delayTime ?? 0 };
  readonly isOfScene = ['SceneDetails', 'DeviceConfigureSceneDetails'].includes(this.params.tag);
  private readonly isLive = this.params.tag !== 'DeviceConfigureSceneDetails';

  protected override mounted(): void {
    if (!this.isLive) return;
    this.addCleanup(watchUnits(() => this.follow()));
    this.closeWithDevice(this.params.item.controlId);
    if (isDemo()) MeshUtil.getAllDevices('CurtainControl');
    this.follow();
  }

  protected override unmounted(): void {
    const { state: { level, angle, delayTime }, params: { item: { controlId, isGroup, index: unitIndex }, callback } } = this;
    callback?.({ controlId, isGroup, unitIndex, level, angle, delayTime });
  }

  private turnedTo(angle: number): Pick<State, 'angle' | 'degrees'> {
    return { angle, degrees: Math.trunc((angle * this.maxDegrees) / 100) };
  }

  /** A curtain that the mesh doesn't list keeps the values that the page was opened with. */
  private follow(): void {
    const unit = unitsNow().unit(this.params.item.controlId, this.params.item.index);
    if (!unit) return;
    const angle = slatsNow(unit);
    this.setState({ level: unitNow(unit).level, ...(angle !== this.state.angle && this.turnedTo(angle)) });
  }

  move(level: number): void {
    if (this.isLive) moveCurtain(this.params.item, level);
    else this.setState({ level });
  }

  drive(isOpen: boolean): void {
    if (this.isLive) driveCurtain(this.params.item, isOpen);
    else this.setState({ level: isOpen ? 100 : 0 });
  }

  stop(): void {
    if (this.isLive) stopCurtain(this.params.item);
  }

  turn(degrees: number): void {
    const angle = Math.round((100 * degrees) / this.maxDegrees);
    if (this.isLive) moveCurtain({ ...this.params.item, index: SLATS }, angle);
    else this.setState({ angle });
    if (this.state.angle === angle) this.setState({ degrees });
  }

  openDelay(): void {
    const callback = (time: number) => this.setState({ delayTime: Number(time) });
    this.navigation.navigate('EditTime', {
      title: MessageCatalog.t('scene_delay_time'), transitionTime: this.state.delayTime, tag: 'CurtainControl', chooseData: [], type: 'delayTime', callback,
    });
  }
}
