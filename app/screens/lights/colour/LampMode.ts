import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { senderAddress } from '../../../mesh/control/sender';
import { unitsNow } from '../../../mesh/devices/units';
import { ANSWER_VALUE } from '../../../mesh/frames/setting';
import type { Lamp } from './Lamp';
import { lampModes } from './lampModes';

const ACCEPTED = 0;
const RETRY_MS = 5000;

/** The programme that some lamps follow by themselves. */
export class LampMode {
  /** Index in `names`; undefined until the lamp has reported it. */
  readonly current = observable<number | undefined>(undefined);
  private isAsked = false;

  constructor(private readonly page: Pick<Screen<object>, 'on' | 'addCleanup' | 'after' | 'cancel' | 'navigation'>, private readonly lamp: Lamp) {}

  open(): void {
    this.page.on('tesmire_mode_status', reply => {
      if (!this.addresses().includes(senderAddress(reply))) return;
      const [, status, mode] = reply.data.map(byte => byte & 0xff);
      if (status === ANSWER_VALUE && mode !== undefined) {
        this.page.cancel('lamp mode');
        this.current.set(mode);
      } else if (status === ACCEPTED) toastShort(MessageCatalog.t('toast28'));
    });
    this.ask();
    // The lamp's product may only become known later.
    this.page.addCleanup(this.lamp.kind.watch(() => this.isAsked || this.ask()));
  }

  private get modes() {
    return lampModes(this.lamp.kind.get().product);
  }

  /** The modes' names; none for a lamp without modes. */
  get names(): readonly string[] {
    return this.modes?.names ?? [];
  }

  private addresses(): string[] {
    const { target } = this.lamp;
    return target.isGroup ? [...new Set(unitsNow().group(target.controlId).map(({ controlId }) => controlId))] : [target.controlId];
  }

  private ask(): void {
    const { modes } = this;
    if (!modes || !this.lamp.use.sends) return;
    this.isAsked = true;
    for (const btAddr of this.addresses()) modes.get(btAddr, 0);
    this.page.after('lamp mode', RETRY_MS, () => this.ask());
  }

  choose(): void {
    const { target: { controlId, isGroup }, kind } = this.lamp;
    const callback = (mode: number) => {
      this.current.set(mode);
      // The mode may have been ticked without being sent, or the lamp may reject it.
      this.ask();
    };
    this.page.navigation.navigate('TesmireMode', { mode: this.current.get(), controlId, index: 0, isGroup, ...kind.get().product, callback });
  }
}
