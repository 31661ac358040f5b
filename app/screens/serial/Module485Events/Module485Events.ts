import { DeviceButtonService } from '../../../cloud/services/DeviceButtonService';
import { readSerialEvents, writeSerialEvent } from '../../../commands/serialEvents';
import { AppGlobals } from '../../../core/AppGlobals';
import { awaited, toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { saveButtonName } from '../../../home/configuration/buttonRecord';
import { closeWithHome } from '../../closeWithHome';
import { FrameLearning, type NamedEvent } from '../FrameLearning';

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
  /** In the order of their buttons. Undefined until the server and the module have told them. */
  events?: readonly NamedEvent[];
  /** The first button without an event. */
  free?: number;
  /** Why there are none; empty where the module stayed silent. */
  fault?: string;
}

const MOST_EVENTS = 64;

/** What a module takes for key presses. Its buttons are those that the server has a record of. */
export class Module485Events extends Screen<State, Params> {
  state: State = {};
  readonly learning = new FrameLearning(this, this.params.btAddr);
  private isAdding = false;

  protected override mounted(): void {
    closeWithHome(this);
  }

  /** An event may have been changed or deleted on its own page. */
  protected override focused(): void {
    void this.load();
  }

  async load(): Promise<void> {
    const { btAddr } = this.params;
    this.setState({ fault: undefined });
    const [{ error, deviceButtons = [] }, told] = await Promise.all([DeviceButtonService.getDeviceButtonList(btAddr, AppGlobals.UUID), readSerialEvents(btAddr)]);
    if (error || !told) {
      this.learning.stop();
      return this.setState({ events: undefined, fault: error ?? '' });
    }
    const buttons = deviceButtons.slice(0, MOST_EVENTS).sort((one, other) => one.index - other.index);
    const heard = new Map(told.filter(event => event.heard.length).map(event => [event.button, event.heard]));
    this.setState({
      events: buttons.flatMap(({ index: button, name }) => (heard.has(button) ? { button, name, heard: heard.get(button)! } : [])),
      free: buttons.find(({ index }) => !heard.has(index))?.index,
    });
  }

  /** What a new event is called. */
  get newName(): string {
    return `${MessageCatalog.t('sequence_events')}-${(this.state.free ?? 0) + 1}`;
  }

  /** Only into a button that is known to be free: another event would be lost. */
  add(): void {
    const { events, free } = this.state;
    if (!events || this.isAdding) return;
    if (free === undefined) refuse('ble_485_tips2');
    else this.learning.start();
  }

  async confirm(): Promise<void> {
    const { events = [], free } = this.state;
    const heard = free === undefined ? undefined : this.learning.take(events);
    if (!heard) return;
    const event = { button: free!, heard, name: this.newName };
    this.isAdding = true;
    const error = await awaited(this.save(event));
    this.isAdding = false;
    if (!this.isMounted) return;
    if (error) toastShort(error);
    else this.open(event, [...events, event]);
  }

  /** Answers what went wrong. */
  private async save({ button, heard, name }: NamedEvent): Promise<string | undefined> {
    const { btAddr } = this.params;
    const refusal = await saveButtonName(btAddr, button, name);
    return refusal || ((await writeSerialEvent(btAddr, { button, heard })) ? undefined : MessageCatalog.t('toast29'));
  }

  open(event: NamedEvent, events = this.state.events!): void {
    const { btAddr, pid, cid } = this.params;
    this.navigation.navigate('Module485EventSetting', { btAddr, event, events, pid, cid });
  }
}
