import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { moveDynamicScenes, moveScenes, readSceneRooms, type PlacedScene, type SceneRoom } from '../../../home/scenes/roomScenes';

interface ChangeRoomSceneParams {
  /** Where the chosen scenes go. */
  roomId: number;
  /** "scene" for the scenes that devices store, anything else for the gateway's. */
  type: string;
  /** The page has closed. */
  callback?: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ChangeRoomScene: ChangeRoomSceneParams;
  }
}

interface State {
  /** Undefined until loaded. */
  rooms?: SceneRoom[];
  hasLoadFailed: boolean;
  chosen: ReadonlySet<PlacedScene>;
  isBusy: boolean;
}

/** Brings scenes of other rooms into this one. */
export class ChangeRoomScene extends Screen<State, ChangeRoomSceneParams> {
  state: State = { hasLoadFailed: false, chosen: new Set(), isBusy: false };

  private get isDynamic(): boolean {
    return this.params.type !== AppGlobals.SCENE_TYPE;
  }

  protected override mounted(): void {
    void this.load();
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }

  async load(): Promise<void> {
    this.setState({ hasLoadFailed: false });
    const rooms = await readSceneRooms(this.isDynamic ? 'dynamic' : 'plain');
    this.setState({ rooms, hasLoadFailed: !rooms });
  }

  /** The scene is already in this room. It can only be moved away from the page of another room. */
  isOwn({ roomId }: PlacedScene): boolean {
    return roomId === this.params.roomId;
  }

  tick(scene: PlacedScene): void {
    const chosen = new Set(this.state.chosen);
    if (!chosen.delete(scene)) chosen.add(scene);
    this.setState({ chosen });
  }

  async confirm(): Promise<void> {
    const { isBusy } = this.state;
    const chosen = [...this.state.chosen];
    if (!chosen.length) return this.navigation.goBack();
    if (isBusy || !MeshUtil.authorityAdminOrUser()) return;
    if (!this.isDynamic) {
      moveScenes(chosen, this.params.roomId);
      return this.navigation.goBack();
    }
    this.setState({ isBusy: true });
    const isMoved = (await HttpUtil.hasNetwork()) && ((await moveDynamicScenes(chosen, this.params.roomId)) || refuse('toast29'));
    this.setState({ isBusy: false });
    if (!isMoved) return;
    toastShort(MessageCatalog.t('toast28'));
    events.emit('update_dynamic_scene', 0);
    this.navigation.goBack();
  }
}
