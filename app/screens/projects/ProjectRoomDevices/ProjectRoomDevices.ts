import { DeviceUnitService } from '../../../cloud/services/DeviceUnitService';
import { SceneService } from '../../../cloud/services/SceneService';
import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort } from '../../../core/feedback';
import { Screen } from '../../../core/Screen';
import { RoomCloning, type CloneStep } from '../../../home/cloning/RoomCloning';
import { chosenAmong, sourceRows, type Chosen, type CloneSourceRow } from '../../../home/cloning/sourceRows';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { Run, type RunUnit, type RunWork } from '../../run/Run';
import { scenePicture } from '../../scenes/ScenePictures';

interface RoomDevicesParams {
  /** The project's. */
  homeUid: string;
  /** The room's group for lights. */
  roomId: number;
  roomName: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ProjectRoomDevices: RoomDevicesParams;
  }
}

interface State {
  /** Undefined until loaded. */
  rows?: CloneSourceRow[];
  /** Why loading failed. */
  refusal?: string;
  /** The user is asked whether to go on although the room already has scenes. */
  isAsking: boolean;
  isBusy: boolean;
  run?: Run<CloneStep & RunUnit>;
}

/** Longer than any step takes. */
const STEP_MS = 5 * 60_000;

/** Each step begins when the one before has ended. */
function cloningWork(done: () => void): RunWork<CloneStep> {
  let told: (controlId: string, isAccepted: boolean, index: number) => void = () => {};
  return {
    send: step => void step.copy().then(isCopied => told(step.controlId, isCopied, step.index)),
    listen(take) {
      told = take;
      return () => {};
    },
    isOneByOne: true, times: 1, waitMs: STEP_MS, done,
  };
}

/** Lists the devices in a room of a project, and the devices of this home that become their copies. */
export class ProjectRoomDevices extends Screen<State, RoomDevicesParams> {
  state: State = { isAsking: false, isBusy: false };

  protected override mounted(): void {
    void this.load();
  }

  async load(): Promise<void> {
    const { homeUid, roomId } = this.params;
    this.setState({ refusal: undefined });
    const [units, links] = await Promise.all([DeviceUnitService.getDeviceUnitList({ homeUid }), DeviceUnitService.getDeviceUnitGroupList({ homeUid })]);
    const refusal = units.error || links.error;
    this.setState(refusal ? { refusal } : { rows: sourceRows(roomId, units.deviceUnits ?? [], links.deviceUnitGroups ?? []) });
  }

  choose(item: CloneSourceRow): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    const { homeUid, roomId } = this.params;
    const isIt = ({ controlId, unitIndex }: CloneSourceRow) => controlId === item.controlId && unitIndex === item.unitIndex;
    this.navigation.navigate('ProjectCloneChooseDevices', {
      homeUid, roomId, item, callback: chosen => this.setState({ rows: this.state.rows!.map(row => (isIt(row) ? chosen : row)) }),
    });
  }

  private get chosen(): Chosen {
    return chosenAmong(this.state.rows ?? []);
  }

  async confirm(): Promise<void> {
    const { lights, switches, sensors, roomId } = this.chosen;
    if (this.state.isBusy) return;
    if (!lights.length && !switches.length && !sensors.length) return this.navigation.goBack();
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.setState({ isBusy: true });
    const hasNetwork = await HttpUtil.hasNetwork();
    const { scenes = [], error } = hasNetwork && lights.length ? await SceneService.getSceneListByParams({ groupId: roomId }, AppGlobals.UUID) : {};
    this.setState({ isBusy: false });
    if (!hasNetwork || !this.isMounted) return;
    if (error) toastShort(error);
    else if (scenes.length) this.setState({ isAsking: true });
    else await this.start();
  }

  closeQuestion(): void {
    this.setState({ isAsking: false });
  }

  async start(): Promise<void> {
    this.setState({ isAsking: false, isBusy: true });
    const steps = await new RoomCloning(this.params.homeUid, this.params.roomId, this.chosen).plan();
    if (!steps || !this.isMounted) return this.setState({ isBusy: false });
    const done = () => void (this.isMounted && this.navigation.goBack());
    if (!steps.length) return done();
    // `isMounted` is always true, so that the run goes on after the user has left the page.
    const run = new Run({ isMounted: true }, steps.map(step => ({ ...step, picture: step.icon === undefined ? undefined : scenePicture(step.icon) })), cloningWork(done));
    this.setState({ run, isBusy: false });
    void run.start();
  }

  /** After a run, the back key returns to the list with its choices. */
  override onBack(): boolean {
    const { run } = this.state;
    if (!run?.progress.get().isOver || run.isClosed) return false;
    this.setState({ run: undefined });
    return true;
  }
}
