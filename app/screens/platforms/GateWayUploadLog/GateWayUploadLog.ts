import { gatewayLogs, type LogEntry } from '../../../commands/gatewayLogs';
import type { TickItem, TickRoom } from '../../../components/RoomTicks';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';

declare module '../../../core/routes' {
  interface RouteParams {
    GateWayUploadLog: object;
  }
}

interface State {
  /** Undefined while loading, or if no folder could be read. */
  folders?: TickRoom<TickItem>[];
  /** Why some folders could not be read. */
  refusal: string;
  isReading: boolean;
  isSending: boolean;
  ticked: ReadonlySet<string>;
}

const FOLDERS = ['/root/golang/logs', '/root/apps/config/java'];

/** The same name may lie in several folders, so each is known by its path. */
const itemsOf = (folder: string, entries: readonly LogEntry[] = []) => entries.map(({ name }) => ({ key: `${folder}/${name}`, name }));

/** Has the home gateway send some of its log files to the cloud. */
export class GateWayUploadLog extends Screen<State> {
  state: State = { refusal: '', isReading: true, isSending: false, ticked: new Set() };

  protected override mounted(): void {
    void this.read();
  }

  async read(): Promise<void> {
    this.setState({ isReading: true });
    const folders: TickRoom<TickItem>[] = [];
    const unread: string[] = [];
    let refusal = '';
    const entriesOf = async (path: string) => {
      const entries = await gatewayLogs.entriesOf(path);
      if (typeof entries !== 'string') return entries;
      unread.push(path);
      refusal = entries;
      return undefined;
    };
    for (const key of FOLDERS) {
      const entries = await entriesOf(key);
      if (!entries) continue;
      const items: TickItem[] = [];
      for (const [place, item] of itemsOf(key, entries).entries()) {
        if (!this.isMounted) return;
        items.push(entries[place].dir ? { ...item, members: itemsOf(item.key, await entriesOf(item.key)) } : item);
      }
      folders.push({ key, name: key, isHeading: true, items });
    }
    this.setState({ isReading: false, folders: folders.length ? folders : undefined, refusal });
    // If there are none, the page itself shows the error.
    if (folders.length && unread.length && this.isMounted) toastShort(`${refusal} ${unread.join(', ')}`);
  }

  tick({ key }: TickItem): void {
    const ticked = new Set(this.state.ticked);
    if (!ticked.delete(key)) ticked.add(key);
    this.setState({ ticked });
  }

  /** A ticked folder is sent as one path, with all that is in it. */
  private get paths(): string[] {
    const { folders = [], ticked } = this.state;
    return folders.flatMap(({ items }) => items)
      .flatMap(item => (ticked.has(item.key) ? [item] : item.members ?? []))
      .flatMap(({ key }) => (ticked.has(key) ? [key] : []));
  }

  async send(): Promise<void> {
    const { paths } = this;
    this.setState({ isSending: true });
    const isTold = !paths.length || (await gatewayLogs.upload(paths));
    if (!this.isMounted) return;
    this.setState({ isSending: false });
    if (isTold) this.navigation.goBack();
    else refuse('toast29');
  }
}
