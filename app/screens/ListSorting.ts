import { sameHomeCheck } from '../core/conditions';
import { toastShort } from '../core/feedback';
import { MessageCatalog } from '../core/MessageCatalog';
import type { Screen } from '../core/Screen';
import { mayChangeHome } from './mayChangeHome';

export interface SortedState<Item> {
  /** The items in their new order; undefined while the user isn't sorting. */
  sorted?: Item[];
}

export function moved<Item>(items: readonly Item[], from: number, to: number): Item[] {
  const sorted = [...items];
  sorted.splice(to, 0, ...sorted.splice(from, 1));
  return sorted;
}

/** Lets the user sort the list of a page. */
export class ListSorting<Item> {
  private isSaving = false;

  /** `write` resolves with the reason if the new order was rejected. */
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

  /** For the back key: keeps the old order. Returns false if the user wasn't sorting. */
  cancel(): boolean {
    const isSorting = !!this.list.state.sorted;
    this.stop();
    return isSorting;
  }

  move(from: number, to: number): void {
    this.list.setState({ sorted: moved(this.list.state.sorted ?? [], from, to) });
  }

  /** For "Done". If the new order is rejected, the user reads why and can go on sorting. Resolves with true if it was accepted. */
  async save(): Promise<boolean> {
    const { sorted } = this.list.state;
    if (!sorted || this.isSaving) return false;
    this.isSaving = true;
    const isSameHome = sameHomeCheck();
    const isAllowed = (await this.mayWrite()) && isSameHome();
    const refusal = isAllowed ? await this.write(sorted) : undefined;
    this.isSaving = false;
    if (!isAllowed || !isSameHome()) return false;
    toastShort(refusal ?? MessageCatalog.t('toast28'));
    if (refusal) return false;
    this.stop();
    return true;
  }
}
