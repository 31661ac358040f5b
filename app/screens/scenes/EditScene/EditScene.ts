import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { followRooms, type Room } from '../../../home/lists/roomLists';
import { changePlainScene, createPlainScene, type SceneHead } from '../../../home/scenes/editPlainScene';
import { deletePlainScene, isSceneGone, knownPlainScenes } from '../../../home/scenes/plainScenes';
import { BleUtil } from '../../../mesh/BleUtil';
import { mayChangeHome } from '../../mayChangeHome';

interface Params {
  /** 0 makes a new scene, 1 changes this one. */
  router?: 0 | 1;
  /** Its room; 0 or -1 for the whole home. */
  roomId?: number;
  sceneId?: number;
  name?: string;
  icon?: number;
  isQuick?: boolean;
  callback?: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    EditScene: Params;
  }
}

interface State extends SceneHead {
  rooms: readonly Room[];
  isSaving: boolean;
}

const headOf = ({ name = '', icon = 0, isQuick = true, roomId = 0 }: Params): SceneHead => ({ name, icon, quick: isQuick, groupId: roomId });

/** Edits a scene's name, room and icon. For a new scene, the user then chooses its devices. */
export class EditScene extends Screen<State, Params> {
  override state: State = { ...headOf(this.params), rooms: [], isSaving: false };
  /** The scene as the home's records have it. */
  private known = headOf(this.params);
  /** The new scene, once the server has created it. It is deleted again if the user leaves without choosing devices. */
  private created?: SceneHead & { sceneId: number };
  /** The new scene belongs to this home, even if the user changes to another one meanwhile. */
  private readonly home = AppGlobals.UUID;

  get isNew(): boolean {
    return this.params.router !== 1;
  }

  get roomName(): string {
    return this.state.rooms.find(({ roomId }) => roomId === this.state.groupId)?.name ?? MessageCatalog.t('room0');
  }

  protected override mounted(): void {
    this.known = headOf(this.params);
    this.setState(this.known);
    this.on('home_scene', () => {
      if (!this.isNew) return isSceneGone(this.params.sceneId!) ? this.closeAsDeleted() : this.follow();
      // "Confirm" makes another one then.
      if (this.created && isSceneGone(this.created.sceneId)) this.created = undefined;
    });
    followRooms(this, 'light', rooms => this.setState({ rooms }));
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }

  private get head(): SceneHead {
    const { name, icon, quick, groupId } = this.state;
    // Older scenes stand in room -1, which no page shows.
    return { name: name.trim(), icon, quick, groupId: Math.max(groupId, 0) };
  }

  /** True if the user hasn't changed this field. */
  private isKept = (key: string): boolean => this.state[key as keyof SceneHead] === this.known[key as keyof SceneHead];

  /** The fields that the user has changed. Another user may be changing the others. */
  private get changes(): Partial<SceneHead> {
    return Object.fromEntries(Object.entries(this.head).filter(([key, value]) => value !== this.known[key as keyof SceneHead]));
  }

  private follow(): void {
    const scene = knownPlainScenes()?.find(({ sceneId }) => sceneId === this.params.sceneId);
    if (!scene) return;
    const now = headOf({ ...scene, isQuick: scene.quick, roomId: scene.groupId });
    this.setState(Object.fromEntries(Object.entries(now).filter(([key]) => this.isKept(key))));
    this.known = now;
  }

  chooseRoom(): void {
    this.navigation.navigate('RoomSelect', { roomId: this.head.groupId, apperanceType: AppGlobals.LIGHT_TYPE, callback: (groupId, rooms) => this.setState({ groupId, rooms }) });
  }

  async confirm(): Promise<void> {
    const { head } = this;
    if (isDemo() && this.isNew && !head.name) return void refuse('scene_txt4');
    if (!BleUtil.isName(head.name, AppGlobals.SCENE_NAME_LENGTH)) return;
    if (!(await mayChangeHome()) || this.state.isSaving) return;
    this.setState({ isSaving: true });
    const refusal = this.isNew ? await this.create(head) : await changePlainScene(this.params.sceneId!, head, this.changes);
    this.setState({ isSaving: false });
    if (refusal) toastShort(refusal);
    else if (!this.isNew && this.isMounted) this.navigation.goBack();
  }

  private async create(head: SceneHead): Promise<string | undefined> {
    const { sceneId, error } = await withProgress(createPlainScene(head, this.created?.sceneId));
    if (sceneId !== undefined) this.created = { ...head, sceneId };
    if (!this.isMounted) this.abandon();
    else if (!error && sceneId !== undefined) {
      const { name, icon, groupId: roomId, quick: isQuick } = head;
      this.navigation.navigate('DevicesSceneQuick', { sceneId, name, type: 1, icon, router: 1, roomId, isQuick, callback: () => {} });
    }
    return error;
  }

  private abandon(): void {
    if (this.created) void deletePlainScene(this.created, this.home);
    this.created = undefined;
  }

  /** Going back gives up a new scene. After its devices have been stored, the user doesn't return to this page. */
  override onBack(): boolean {
    this.abandon();
    return false;
  }
}
