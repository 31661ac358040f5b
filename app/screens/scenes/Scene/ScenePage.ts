import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { sortPlainScenes, type PlainScene } from '../../../home/scenes/plainScenes';
import { SceneBoard } from './SceneBoard';

interface State {
  /** In the order under the person's fingers. */
  sorted?: PlainScene[];
}

/** All scenes of the home. */
export class ScenePage extends Screen<State, { callback?: () => void }> {
  override state: State = {};
  readonly board = new SceneBoard(this);
  private isSaving = false;

  protected override mounted(): void {
    this.board.listen();
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }

  startSorting(): void {
    this.board.ask();
    this.setState({ sorted: [...(this.board.state.get().plain ?? [])] });
  }

  move(from: number, to: number): void {
    const sorted = [...(this.state.sorted ?? [])];
    sorted.splice(to, 0, ...sorted.splice(from, 1));
    this.setState({ sorted });
  }

  /** "Done". When the server refuses, the person reads why and goes on sorting. */
  async saveOrder(): Promise<void> {
    const { sorted } = this.state;
    if (!sorted || this.isSaving) return;
    this.isSaving = true;
    const refusal = await sortPlainScenes(sorted.map(({ sceneId }) => sceneId));
    this.isSaving = false;
    toastShort(refusal ?? MessageCatalog.t('toast28'));
    if (!refusal) this.setState({ sorted: undefined });
  }

  /** Back from sorting are the tiles, in their old order. */
  override onBack(): boolean {
    if (!this.state.sorted) return false;
    this.setState({ sorted: undefined });
    return true;
  }
}
