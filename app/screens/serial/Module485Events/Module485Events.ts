import { DeviceButtonService } from '../../../cloud/services/DeviceButtonService';
import { readSerialEvents, writeSerialEvent } from '../../../commands/serialEvents';
import { AppGlobals } from '../../../core/AppGlobals';
import { sameMeshCheck } from '../../../core/conditions';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { saveButtonName } from '../../../home/configuration/buttonRecord';
import { faultOf, FrameLearning, type NamedEvent } from '../FrameLearning';

interface Params {
  btAddr: string;
  pid: number;
  cid: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    Module485Events: Params;
  }
}

interface State {
  /** In the order of their buttons; undefined until loaded from both the server and the module. */
  events?: readonly NamedEvent[];
  /** The first button without an event. */
  free?: number;
  /** Why loading failed; empty if the module didn't answer. */
  fault?: string;
}

const MOST_EVENTS = 64;

/** What a new event is called. */
const firstName = (button: number): string => `${MessageCatalog.t('sequence_events')}-${button + 1}`;

/** The frames that a module treats as key presses. Its buttons are those of which the server has a record. */
export class Module485Events extends Screen<State, Params> {
  state: State = {};
  readonly learning = new FrameLearning(this, this.params.btAddr);
  private reading?: Promise<State>;
  private isAdding = false;

  protected override mounted(): void {
    this.closeWithDevice(this.params.btAddr);
  }

  /** An event may have been changed or deleted on its own page. */
  protected override focused(): void {
    void this.load();
  }

  /** Resolves with the present data of the server and the module. */
  async load(): Promise<State> {
    this.setState({ fault: undefined });
    const reading = (this.reading = this.read());
    const known = await reading;
    // An older answer does not know what has changed since.
    if (reading !== this.reading) return known;
    if (!known.events) this.learning.stop();
    this.setState(known);
    return known;
  }

  private async read(): Promise<State> {
    const { btAddr } = this.params;
    const [{ error, deviceButtons = [] }, told] = await Promise.all([DeviceButtonService.getDeviceButtonList(btAddr, AppGlobals.UUID), readSerialEvents(btAddr)]);
    if (error || !told) return { events: undefined, free: undefined, fault: error ?? '' };
    const buttons = deviceButtons.sort((one, other) => one.index - other.index).slice(0, MOST_EVENTS);
    const used = new Map(told.filter(({ heard, isCut }) => isCut || heard.length).map(event => [event.button, event]));
    return {
      events: buttons.flatMap(({ index: button, name }) => {
        const { heard, isCut } = used.get(button) ?? {};
        return heard && !isCut ? { button, name, heard } : [];
      }),
      free: buttons.find(({ index }) => !used.has(index))?.index,
    };
  }

  get newName(): string {
    return firstName(this.state.free ?? 0);
  }

  get canAdd(): boolean {
    const { events } = this.state;
    return !!events && events.length < MOST_EVENTS;
  }

  /** Needs a button that is known to be free, or another event would be lost. */
  add(): void {
    const { events, free } = this.state;
    if (!events || this.isAdding) return;
    if (free === undefined) refuse('ble_485_tips2');
    else this.learning.start();
  }

  async confirm(): Promise<void> {
    const heard = this.learning.take(this.state.events ?? []);
    if (!heard) return;
    this.isAdding = true;
    const error = await withProgress(this.save(heard));
    this.isAdding = false;
    if (error && this.isMounted) toastShort(error);
  }

  /** Resolves with an error message, if any. */
  private async save(heard: number[]): Promise<string | undefined> {
    const { btAddr } = this.params;
    const isSameMesh = sameMeshCheck();
    // Another phone may have taken the button, or the frame, since the page was read.
    const { events, free: button, fault } = await this.load();
    if (!events) return fault || MessageCatalog.t('toast29');
    if (button === undefined) return MessageCatalog.t('ble_485_tips2');
    const event = { button, heard, name: firstName(button) };
    const refusal = faultOf(heard, events) ?? (await saveButtonName(btAddr, button, event.name));
    if (refusal || !isSameMesh()) return refusal;
    if (!(await writeSerialEvent(btAddr, event))) {
      // The module may have stored it all the same.
      void this.load();
      return MessageCatalog.t('toast29');
    }
    // The user may have opened another one meanwhile.
    if (this.isFocused) this.open(event, [...events, event]);
    return undefined;
  }

  open(event: NamedEvent, events = this.state.events!): void {
    const { btAddr, pid, cid } = this.params;
    this.navigation.navigate('Module485EventSetting', { btAddr, event, events, pid, cid });
  }
}
