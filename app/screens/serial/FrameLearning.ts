import { AppState } from 'react-native';
import { setLearning } from '../../commands/serialEvents';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { atEndOf } from '../../core/lifetimes';
import { MessageCatalog } from '../../core/MessageCatalog';
import { observable } from '../../core/observable';
import type { Screen } from '../../core/Screen';
import { MeshUtil } from '../../home/MeshUtil';
import { BleUtil } from '../../mesh/BleUtil';
import { senderAddress } from '../../mesh/control/sender';
import { readLearned, type SerialEvent } from '../../mesh/frames/serialModules';

/** A frame on the wired line that counts as a press of one of the module's buttons, with the name that the user gave it. */
export interface NamedEvent extends SerialEvent {
  name: string;
}

const textOf = BleUtil.decimalArrayToHexArrayStr;

/** The reason why the frame can't be used for one more event. `known`: the module's events. */
export function faultOf(frame: number[], known: readonly NamedEvent[]): string | undefined {
  const same = known.find(({ heard }) => textOf(heard) === textOf(frame));
  return same && `${MessageCatalog.t('ble_485_tips5')}${same.name}`;
}

interface Heard {
  /** The frames received on the line, without repetitions, by their text. */
  frames: ReadonlyMap<string, number[]>;
  chosen?: string;
}

/** The module reports the frames on its line until the user has chosen one, cancels, or leaves the page or the app. */
export class FrameLearning {
  /** Undefined while the module isn't learning. */
  readonly state = observable<Heard | undefined>(undefined);
  private endings: (() => void)[] = [];

  constructor(private readonly page: Pick<Screen<object>, 'addCleanup'>, private readonly btAddr: string) {}

  start(): void {
    if (this.endings.length || !MeshUtil.authorityAdminOrUser() || !MeshUtil.requireReachable(this.btAddr)) return;
    this.state.set({ frames: new Map() });
    const stopListening = events.on('ble_module_485', reply => {
      const frame = senderAddress(reply) === this.btAddr ? readLearned(reply.data) : undefined;
      const heard = this.state.get();
      // On a busy line, the same frames are repeated again and again.
      if (frame && heard && !heard.frames.has(textOf(frame))) this.state.set({ ...heard, frames: new Map(heard.frames).set(textOf(frame), frame) });
    });
    // Otherwise the module would keep sending all frames of its line into the mesh.
    const phone = AppState.addEventListener('change', state => state === 'background' && this.stop());
    this.endings = [stopListening, () => phone.remove(), atEndOf('mesh', () => this.stop())];
    this.page.addCleanup(() => this.stop());
    setLearning(this.btAddr, true);
  }

  choose(text: string): void {
    const heard = this.state.get();
    if (heard) this.state.set({ ...heard, chosen: heard.chosen === text ? undefined : text });
  }

  /** Ends learning and returns the chosen frame, or shows why it can't be used. `known`: the module's events. */
  take(known: readonly NamedEvent[]): number[] | undefined {
    const heard = this.state.get();
    // The second tap of a double one.
    if (!heard) return undefined;
    const frame = heard.frames.get(heard.chosen ?? '');
    if (!frame) return void refuse('toast9');
    const fault = faultOf(frame, known);
    if (fault) return void toastShort(fault);
    this.stop();
    return frame;
  }

  stop(): void {
    if (!this.endings.length) return;
    for (const end of this.endings.splice(0)) end();
    setLearning(this.btAddr, false);
    this.state.set(undefined);
  }
}
