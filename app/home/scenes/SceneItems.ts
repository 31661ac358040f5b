import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { events } from '../../core/events';
import { toastShort, withProgress } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import type { SceneItem } from '../../core/types/cloud';
import { SaveLocalUtil } from '../data/SaveLocalUtil';

/** The items of a scene while the user edits it: the server's list without those that its devices have since deleted. */
export class SceneItems {
  private readonly homeUid = AppGlobals.UUID;
  private isChanged = false;
  private saving: Promise<unknown> = Promise.resolve();
  /** Removed since the last save began; the next save tells the server. */
  private gone: ((item: SceneItem) => boolean)[] = [];
  /** The server's items, as last received. */
  recorded: readonly SceneItem[];

  constructor(private readonly sceneId: number, public all: readonly SceneItem[]) {
    this.recorded = all;
  }

  /** For items that their device has deleted. The server is told when the user leaves. */
  remove(isGone: (item: SceneItem) => boolean): void {
    const count = this.all.length;
    this.drop(isGone);
    this.isChanged ||= this.all.length < count;
  }

  /** For items that the server has already deleted. */
  drop(isGone: (item: SceneItem) => boolean): void {
    this.all = this.all.filter(item => !isGone(item));
    this.gone.push(isGone);
  }

  /**
   * Call this before devices store the scene: if the server couldn't save the items afterwards, the two would differ for good.
   * Shows an error and resolves with false if the server doesn't answer.
   */
  async requireServer(): Promise<boolean> {
    if (isDemo()) return true;
    const { homeUid, sceneId } = this;
    const { error } = await withProgress(HomeApiV5Table.sceneGetByParam({ homeUid, sceneId }, { homeUid, sceneId }));
    if (error && AppGlobals.UUID === homeUid) toastShort(error);
    return !error;
  }

  /**
   * Replaces the scene's items. Resolves with the server's error message if it refuses. As the devices have changed already, the
   * items are then sent once more when the user leaves.
   * `silent` are older items whose devices have not confirmed the new ones: unless another save follows, they are saved too when
   * the user leaves.
   */
  save(items: readonly SceneItem[], silent: readonly SceneItem[] = []): Promise<string | undefined> {
    const saving = this.write(items, silent);
    this.saving = saving;
    return saving;
  }

  private async write(items: readonly SceneItem[], silent: readonly SceneItem[]): Promise<string | undefined> {
    const { homeUid, sceneId } = this;
    const gone: typeof this.gone = (this.gone = []);
    const { error } = await withProgress(HomeApiV5Table.sceneItemUpdate({ homeUid, sceneId }, { items: [...items] }));
    const isLeft = (item: SceneItem) => !gone.some(isGone => isGone(item));
    this.all = [...items, ...silent].filter(isLeft);
    this.isChanged = !!error || silent.some(isLeft) || !items.every(isLeft);
    if (error) return error;
    this.recorded = items;
    if (AppGlobals.UUID === homeUid) {
      SaveLocalUtil.saveSceneItems({ sceneId, items: [...items] });
      events.emit('create', HomeChange.SCENES);
    }
    return undefined;
  }

  /** Called when the user leaves. Saves what the server doesn't know yet. */
  async close(): Promise<void> {
    await this.saving;
    const refusal = this.isChanged && (await this.save(this.all));
    if (refusal && AppGlobals.UUID === this.homeUid) toastShort(refusal);
  }
}
