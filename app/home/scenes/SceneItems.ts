import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { awaited } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import type { SceneItem } from '../../core/types/cloud';
import { SaveLocalUtil } from '../data/SaveLocalUtil';

/** The items of a scene while a person edits it: as the server has them, less what its devices have forgotten since. */
export class SceneItems {
  private readonly homeUid = AppGlobals.UUID;
  private isChanged = false;

  constructor(private readonly sceneId: number, public all: readonly SceneItem[]) {}

  /** The device has forgotten its part. The server is told at the end. */
  remove(isGone: (item: SceneItem) => boolean): void {
    const count = this.all.length;
    this.drop(isGone);
    this.isChanged ||= this.all.length < count;
  }

  /** The server knows already. */
  drop(isGone: (item: SceneItem) => boolean): void {
    this.all = this.all.filter(item => !isGone(item));
  }

  /** The scene has these and no others from now on. Answers why not, if it was refused; then all stays as it was. */
  async save(items: readonly SceneItem[]): Promise<string | undefined> {
    const { homeUid, sceneId } = this;
    const { error } = await awaited(HomeApiV5Table.sceneItemUpdate({ homeUid, sceneId }, { items: [...items] }));
    if (error) return error;
    this.all = items;
    this.isChanged = false;
    if (AppGlobals.UUID === homeUid) {
      SaveLocalUtil.saveSceneItems({ sceneId, items: [...items] });
      events.emit('create', HomeChange.SCENES);
    }
    return undefined;
  }

  /** The person leaves. What was only removed is saved by itself. */
  close(): void {
    if (this.isChanged) void this.save(this.all);
  }
}
