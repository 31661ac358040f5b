import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isWithoutAccount } from '../../../core/conditions';
import { events } from '../../../core/events';
import { refuse, requireMesh } from '../../../core/guards';
import { LoadingKind } from '../../../core/LoadingKind';
import type { QuickGroupTile, QuickUnitTile } from '../../../core/types/home';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { sceneUtil } from '../../../home/scenes/sceneUtil';
import { coloursOf } from '../../../mesh/devices/colourOf';
import { unitsNow } from '../../../mesh/devices/units';
import { groupNow, unitNow, type OnOffLevel } from '../../../mesh/devices/unitStates';
import type { HomeTab } from './HomeTab';

export type ControlTile = QuickGroupTile | QuickUnitTile;

const EVERYTHING = 0;
/** Time until a scene's effect can be seen. Its tile stays lit that long. */
const SCENE_MS = 1200;
const running = (sceneId: number) => `scene ${sceneId}`;

/** `isKnown`: a lamp may look off only because the mesh hasn't reported it yet. */
export function quickTileState({ isGroup, quickId, index }: ControlTile): OnOffLevel & { isKnown: boolean; colours: readonly string[] } {
  const unit = { controlId: String(quickId), index, group: [] };
  const state = isGroup ? groupNow(Number(quickId)) : unitNow(unit);
  const isTold = isGroup ? unitsNow().group(Number(quickId)).length > 0 : !!unitsNow().unit(String(quickId), index);
  return { ...state, isKnown: state.onOff || isTold, colours: coloursOf((isGroup ? unitsNow().group(Number(quickId)) : [unit]).filter(one => unitNow(one).onOff)) };
}

/** Actions for taps on scenes and quick operations. */
export class Tiles {
  /** The tile that the user is asked about. */
  toDelete?: ControlTile;

  constructor(private readonly page: HomeTab) {}

  openScenes(): void {
    if (this.page.hasNoHome) return this.openHomes();
    if (!requireMesh()) return;
    if (!AppGlobals.IS_THEME_IMAGE_LOCAL && !MeshUtil.authorityAdminOrUser()) return;
    this.page.openAway('Scene', { data: this.page.state.sceneData });
  }

  async addScene(): Promise<void> {
    if (this.page.hasNoHome) return this.openHomes();
    if (requireMesh() && MeshUtil.authorityAdminOrUser()) await this.editScene('EditScene', { roomId: 0, router: 0 });
  }

  async editScene(editor: 'EditScene' | 'EditDynamicScene', params: object = {}): Promise<void> {
    if (await HttpUtil.hasNetwork()) this.page.openAway(editor, params);
  }

  async addQuick(): Promise<void> {
    if (this.page.hasNoHome) return this.openHomes();
    if (!requireMesh()) return;
    if (!isDemo()) {
      if (!MeshUtil.authorityAdminOrUser()) return;
      if (!(await HttpUtil.hasNetwork())) return;
      events.emit('loading', LoadingKind.NONE);
    }
    this.page.openAway('DevicesSceneQuick', { type: 0 });
  }

  /** Without a home the user first creates or chooses one; without an account, one of the networks nearby. */
  private openHomes(): void {
    this.page.navigation.navigate(isWithoutAccount() ? 'NetManagement' : 'HomeManagement', { callback: () => {} });
  }

  /** The tile lights up under the finger, and stays so while its scene runs. */
  pressScene(sceneId: number, flag: boolean): void {
    if (flag ? !requireMesh() : this.page.isPending(running(sceneId))) return;
    const { sceneData } = this.page.state;
    const at = sceneData.findIndex(tile => tile.sceneId === sceneId);
    this.page.setState({ sceneData: sceneData.map((tile, index) => (index === at ? { ...tile, flag } : tile)) });
  }

  recall(sceneId: number): void {
    if (!requireMesh()) return;
    this.pressScene(sceneId, true);
    this.page.after(running(sceneId), SCENE_MS, () => this.pressScene(sceneId, false));
    if (sceneId === AppGlobals.SCENE_ALL_ON) MeshUtil.onOffGroup(EVERYTHING, true);
    else if (sceneId === AppGlobals.SCENE_ALL_OFF) MeshUtil.onOffGroup(EVERYTHING, false);
    else sceneUtil.sceneByAuto(sceneId);
  }

  recallByHand(sceneId: number): void {
    if (sceneId !== AppGlobals.SCENE_ALL_ON && sceneId !== AppGlobals.SCENE_ALL_OFF) sceneUtil.sceneByManual(sceneId);
  }

  toggle(tile: ControlTile): void {
    if (!requireMesh()) return;
    const { quickId, index, isGroup, isLine } = tile;
    if (!isLine) return void refuse('toast21');
    const { onOff } = quickTileState(tile);
    if (isGroup) MeshUtil.onOffGroup(quickId, !onOff);
    else MeshUtil.onOff(String(quickId), Math.trunc(index), !onOff);
  }

  askToDelete(tile: ControlTile): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.toDelete = tile;
    this.page.showModal('deleteQuick');
  }
}
