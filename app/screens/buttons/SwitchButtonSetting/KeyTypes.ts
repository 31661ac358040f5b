import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { ask, write } from '../../../mesh/control/ask';
import { keyTypes } from '../../../mesh/frames/panels';

const RETRY_MS = 1000;

/** Whether each key of a panel stays down or springs back. The panel reports and accepts this for all keys at once. */
export class KeyTypes {
  /** `BTN_TYPE_…` numbers. Undefined until the panel has reported them. */
  readonly types = observable<readonly number[] | undefined>(undefined);
  private stored?: readonly number[];

  constructor(private readonly page: Pick<Screen<object>, 'after'>, private readonly btAddr: string) {}

  async load(): Promise<void> {
    const reported = await ask(this.btAddr, keyTypes);
    if (!reported) return this.page.after('types', RETRY_MS, () => void this.load());
    this.stored = reported.types;
    this.types.set(reported.types);
  }

  change(key: number, type: number): void {
    const types = this.types.get();
    if (types && types[key] !== type) this.types.set(types.map((other, at) => (at === key ? type : other)));
  }

  /** Sends the types if the user has changed them. Resolves with false if the panel hasn't accepted them, which the user is told. */
  async save(): Promise<boolean> {
    const types = this.types.get();
    if (!types || types === this.stored) return true;
    if (!(await write(this.btAddr, keyTypes, { types: [...types] }))) return refuse('toast29');
    this.stored = types;
    toastShort(MessageCatalog.t('toast28'));
    return true;
  }
}
