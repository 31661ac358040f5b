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

/** What a module takes for one of its buttons, by the name that the person gave it. */
export interface NamedEvent extends SerialEvent {
  name: string;
}

const textOf = BleUtil.decimalArrayToHexArrayStr;

/** Why the module cannot take the frame for one more event. `known` are those that it has. */
export function faultOf(frame: number[], known: readonly NamedEvent[]): string | undefined {
  const same = known.find(({ heard }) => textOf(heard) === textOf(frame));
  return same && `${MessageCatalog.t('ble_485_tips5')}${same.name}`;
}

interface Heard {
  /** What is said on the line, each once, as the person reads it. */
  frames: ReadonlyMap<string, number[]>;
  chosen?: string;
}

/** The module tells what it hears on its line until the person has chosen a frame, gives up, leaves or puts the phone away. */
export class FrameLearning {
  /** Undefined while nothing is learned. */
  readonly state = observable<Heard | undefined>(undefined);
  private endings: (() => void)[] = [];

  constructor(private readonly page: Pick<Screen<object>, 'endWith'>, private readonly btAddr: string) {}

  start(): void {
    if (this.endings.length || !MeshUtil.authorityAdminOrUser() || !MeshUtil.isReachable(this.btAddr)) return;
    this.state.set({ frames: new Map() });
    const stopListening = events.on('ble_module_485', reply => {
      const frame = senderAddress(reply) === this.btAddr ? readLearned(reply.data) : undefined;
      const heard = this.state.get();
      // On a busy line the same is said again and again.
      if (frame && heard && !heard.frames.has(textOf(frame))) this.state.set({ ...heard, frames: new Map(heard.frames).set(textOf(frame), frame) });
    });
    // Otherwise all that is said on the line would go on into the mesh.
    const phone = AppState.addEventListener('change', state => state === 'background' && this.stop());
    this.endings = [stopListening, () => phone.remove(), atEndOf('mesh', () => this.stop())];
    this.page.endWith(() => this.stop());
    setLearning(this.btAddr, true);
  }

  choose(text: string): void {
    const heard = this.state.get();
    if (heard) this.state.set({ ...heard, chosen: heard.chosen === text ? undefined : text });
  }

  /** Ends with the chosen frame, unless the person reads why it cannot be taken: `known` are the module's events. */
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
