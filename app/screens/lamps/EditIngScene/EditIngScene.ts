import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { LoadingKind } from '../../../core/LoadingKind';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { changePlainScene, createPlainScene, type SceneHead } from '../../../home/scenes/editPlainScene';
import { deletePlainScene, isSceneGone, knownPlainScenes } from '../../../home/scenes/plainScenes';
import { SceneItems } from '../../../home/scenes/SceneItems';
import { itemOf } from '../../../home/scenes/sceneRows';
import { storeShownScene } from '../../../home/scenes/storeShownScene';
import { BleUtil } from '../../../mesh/BleUtil';
import { Segments } from './Segments';

interface Params {
  /** 0 makes a new scene, 1 changes this one. */
  router: 0 | 1;
  controlId: string;
  deviceName: string;
  sceneId?: number;
  name?: string;
  icon?: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    EditIngScene: Params;
  }
}

interface State {
  name: string;
  icon: number;
  /** The second step, which sets the light; name and picture come first. */
  isAtLight: boolean;
  isSaving: boolean;
  isLeaving: boolean;
}

const CHANGED_NAME_LENGTH = 20;

/** Creates or changes a scene of the home whose only device is the music lamp. The lamp stores the light that it shows. */
export class EditIngScene extends Screen<State, Params> {
  state: State = { name: this.params.name ?? '', icon: this.params.icon ?? 0, isAtLight: false, isSaving: false, isLeaving: false };
  readonly segments = new Segments(this, this.params.controlId);
  readonly isNew = this.params.router === 0;
  /** Undefined for a new scene until the server has assigned one. */
  private sceneId = this.params.sceneId;
  private isStored = !this.isNew;
  private mayLeave = false;
  private readonly home = AppGlobals.UUID;

  protected override mounted(): void {
    this.segments.open();
    // The next scene gets the number of a deleted one, and would be overwritten.
    if (!this.isNew) this.on('home_scene', () => isSceneGone(this.sceneId!) && this.closeAsDeleted());
  }

  /** Deletes a new scene again if it was created but not completely stored. */
  protected override unmounted(): void {
    if (!this.isStored && this.sceneId !== undefined) void deletePlainScene({ sceneId: this.sceneId, name: this.state.name.trim(), groupId: 0 }, this.home);
  }

  private get isChanged(): boolean {
    const { name = '', icon = 0 } = this.params;
    return this.segments.isSet || this.state.name !== name || this.state.icon !== icon;
  }

  /** The page can't be left while saving. */
  override onBack(): boolean {
    if (this.mayLeave) return false;
    if (this.state.isSaving) return true;
    this.setState({ isLeaving: this.isChanged });
    return this.isChanged;
  }

  leave(): void {
    this.mayLeave = true;
    this.navigation.goBack();
  }

  /** The home's record of the scene: elsewhere it may have got a room, groups and a place on the home tab, which are kept. */
  private get known() {
    return knownPlainScenes()?.find(({ sceneId }) => sceneId === this.sceneId);
  }

  async save(): Promise<void> {
    const { controlId } = this.params;
    const { icon, isSaving } = this.state;
    const name = this.state.name.trim();
    if (isSaving || !BleUtil.isName(name, this.isNew ? AppGlobals.SCENE_NAME_LENGTH : CHANGED_NAME_LENGTH)) return;
    if (!MeshUtil.authorityAdminOrUser() || !MeshUtil.requireReachable(controlId)) return;
    this.setState({ isSaving: true });
    const isOnline = await HttpUtil.hasNetwork();
    const { quick = false, groupId = 0 } = this.known ?? {};
    const refusal = isOnline && (await this.store({ name, icon, quick, groupId }));
    this.setState({ isSaving: false });
    if (!isOnline) return;
    if (refusal) toastShort(refusal);
    else if (this.isMounted) this.leave();
  }

  private async store(head: SceneHead): Promise<string | undefined> {
    if (this.isNew) {
      const { sceneId, error } = await createPlainScene(head, this.sceneId);
      this.sceneId = sceneId;
      if (error) return error;
    } else {
      const refusal = await changePlainScene(this.sceneId!, head);
      if (refusal) return refusal;
    }
    // While saving, the page only closes if the user leaves the home.
    if (!this.isMounted) return undefined;
    if (!this.isNew) MeshUtil.deleteDeviceScene(this.params.controlId, this.sceneId!, AppGlobals.UNIT_MASK_ALL);
    const sceneId = this.sceneId!;
    const rows = this.segments.rows(this.params.deviceName);
    const groups = this.known?.items.filter(({ destType }) => destType !== 'unit') ?? [];
    const { failed } = await storeShownScene(sceneId, rows, () => this.isMounted);
    events.emit('loading', LoadingKind.NONE);
    if (failed.length) return MessageCatalog.t('scene_fail_toast');
    const refusal = await new SceneItems(sceneId, []).save([...rows.map(row => itemOf(row)), ...groups]);
    this.isStored ||= !refusal;
    return refusal;
  }
}
