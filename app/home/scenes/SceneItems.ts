import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { awaited, toastShort } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import type { SceneItem } from '../../core/types/cloud';
import { SaveLocalUtil } from '../data/SaveLocalUtil';

/** The items of a scene while a person edits it: as the server has them, less what its devices have forgotten since. */
export class SceneItems {
  private readonly homeUid = AppGlobals.UUID;
  private isChanged = false;
  private saving: Promise<unknown> = Promise.resolve();
  /** Taken out since the last saving began: the server hears of it with the next one. */
  private gone: ((item: SceneItem) => boolean)[] = [];
  /** What the server has, as the phone has heard it last. */
  recorded: readonly SceneItem[];

  constructor(private readonly sceneId: number, public all: readonly SceneItem[]) {
    this.recorded = all;
  }

  /** The device has forgotten its part. The server is told at the end. */
  remove(isGone: (item: SceneItem) => boolean): void {
    const count = this.all.length;
    this.drop(isGone);
    this.isChanged ||= this.all.length < count;
  }

  /** The server knows already. */
  drop(isGone: (item: SceneItem) => boolean): void {
    this.all = this.all.filter(item => !isGone(item));
    this.gone.push(isGone);
  }

  /**
   * The scene has these and no others from now on. Answers why not, if it was refused; then all stays as it was.
   * `silent` are older parts, whose devices have not said that they keep the new ones: they come back if the person leaves it at that.
   */
  save(items: readonly SceneItem[], silent: readonly SceneItem[] = []): Promise<string | undefined> {
    const saving = this.write(items, silent);
    this.saving = saving;
    return saving;
  }

  private async write(items: readonly SceneItem[], silent: readonly SceneItem[]): Promise<string | undefined> {
    const { homeUid, sceneId } = this;
    const gone: typeof this.gone = (this.gone = []);
    const { error } = await awaited(HomeApiV5Table.sceneItemUpdate({ homeUid, sceneId }, { items: [...items] }));
    if (error) return error;
    this.recorded = items;
    const isLeft = (item: SceneItem) => !gone.some(isGone => isGone(item));
    this.all = [...items, ...silent].filter(isLeft);
    this.isChanged = silent.some(isLeft) || !items.every(isLeft);
    if (AppGlobals.UUID === homeUid) {
      SaveLocalUtil.saveSceneItems({ sceneId, items: [...items] });
      events.emit('create', HomeChange.SCENES);
    }
    return undefined;
  }

  /** The person leaves. What the server does not know yet is saved by itself. */
  async close(): Promise<void> {
    await this.saving;
    const refusal = this.isChanged && (await this.save(this.all));
    if (refusal && AppGlobals.UUID === this.homeUid) toastShort(refusal);
  }
}
