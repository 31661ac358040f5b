import { stillInHome } from '../core/conditions';
import { toastShort } from '../core/feedback';
import { MessageCatalog } from '../core/MessageCatalog';
import type { Screen } from '../core/Screen';
import { mayChangeHome } from './mayChangeHome';

export interface SortedState<Item> {
  /** In the order under the person's fingers; undefined while nothing is sorted. */
  sorted?: Item[];
}

export function moved<Item>(items: readonly Item[], from: number, to: number): Item[] {
  const sorted = [...items];
  sorted.splice(to, 0, ...sorted.splice(from, 1));
  return sorted;
}

/** Puts what a page lists in another order. */
export class ListSorting<Item> {
  private isSaving = false;

  /** `write` answers why the new order was refused. */
  constructor(
    private readonly list: Screen<SortedState<Item>>,
    private readonly write: (sorted: Item[]) => Promise<string | undefined>,
    private readonly mayWrite = mayChangeHome,
  ) {}

  start(items: readonly Item[]): void {
    this.list.setState({ sorted: [...items] });
  }

  stop(): void {
    this.list.setState({ sorted: undefined });
  }

  /** The back key: the old order stays. False when nothing was sorted. */
  cancel(): boolean {
    const isSorting = !!this.list.state.sorted;
    this.stop();
    return isSorting;
  }

  move(from: number, to: number): void {
    this.list.setState({ sorted: moved(this.list.state.sorted ?? [], from, to) });
  }

  /** "Done". When it is refused, the person reads why and goes on sorting. True once it is accepted. */
  async save(): Promise<boolean> {
    const { sorted } = this.list.state;
    if (!sorted || this.isSaving) return false;
    this.isSaving = true;
    const isHere = stillInHome();
    const isAllowed = (await this.mayWrite()) && isHere();
    const refusal = isAllowed ? await this.write(sorted) : undefined;
    this.isSaving = false;
    if (!isAllowed || !isHere()) return false;
    toastShort(refusal ?? MessageCatalog.t('toast28'));
    if (refusal) return false;
    this.stop();
    return true;
  }
}
