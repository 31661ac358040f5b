import { HomeChange } from '../../../core/HomeChange';
import { Screen } from '../../../core/Screen';
import { sortPlainScenes, type PlainScene } from '../../../home/scenes/plainScenes';
import { ListSorting, type SortedState } from '../../ListSorting';
import { SceneBoard } from './SceneBoard';

/** All scenes of the home. */
export class ScenePage extends Screen<SortedState<PlainScene>, { callback?: () => void }> {
  override state: SortedState<PlainScene> = {};
  readonly board = new SceneBoard(this);
  readonly sorting = new ListSorting<PlainScene>(this, sorted => sortPlainScenes(sorted.map(({ sceneId }) => sceneId)));

  protected override mounted(): void {
    this.board.listen();
    // Without a home, it would wait for scenes forever.
    this.on('create', step => step === HomeChange.GONE && this.navigation.pop(1));
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }

  startSorting(): void {
    this.board.ask();
    this.sorting.start(this.board.state.get().plain ?? []);
  }

  /** While scenes are being sorted, the back key returns to the tiles. */
  override onBack(): boolean {
    return this.sorting.cancel();
  }
}
