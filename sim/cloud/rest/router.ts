import type { Method, Operation, PathName } from '../../../app/cloud/operations';
import type { Change, Subject } from './cloud';
import type { Account, CloudHome } from './data';

/** One request, as the handlers see it. */
export interface Asked<Name extends string = string, Sent = Record<string, unknown>> {
  /** Values of the path, unescaped. */
  values: Record<Name, string>;
  /** The body of a POST or PUT; the query of a GET or DELETE, whose values are texts. */
  sent: Sent;
  /** Who asks; the session's end is told before any handler runs. */
  account: Account;
  token: string;
  /** The home that the path names. Refuses who is no member. */
  readonly home: CloudHome;
  /** The homes that the account may enter. */
  readonly homes: CloudHome[];
  /** Tells the home's other clients. */
  changed(resourceType: string, action: Change['action'], home?: CloudHome, subject?: Subject): void;
  /** Headers of the reply. */
  headers: Record<string, string>;
}

type Sent<Data extends unknown[]> = Data extends [infer Body] ? Body : { [Name in keyof NonNullable<Data[0]>]?: string };

/** A handler for each operation of a table that this server keeps data for, with the table's own types. */
export type Handlers<Table> = {
  [Name in keyof Table]?: Table[Name] extends Operation<infer Path, infer Data, infer Answer>
    ? (asked: Asked<PathName<Path>, Sent<Data>>) => Answer
    : never;
};

export type Handler = (asked: Asked<string, never>) => object;

interface Route {
  method: Method;
  pattern: RegExp;
  /** "0" for a fixed segment, "1" for a value: of two routes that fit, the more fixed one sorts first. */
  order: string;
  handler: Handler;
  isOpen: boolean;
}

export interface Match {
  handler: Handler;
  /** Needs no session. */
  isOpen: boolean;
  values: Record<string, string>;
}

export class Router {
  private routes: Route[] = [];

  on(method: Method, path: string, handler: Handler, { isOpen = false } = {}): void {
    const pattern = new RegExp(`^${path.replace(/:(\w+)/g, '(?<$1>[^/]*)')}$`);
    const order = path.split('/').map(segment => (segment.startsWith(':') ? '1' : '0')).join('');
    this.routes.push({ method, pattern, order, handler, isOpen });
    this.routes.sort((one, other) => one.order.localeCompare(other.order));
  }

  find(method: string, path: string): Match | undefined {
    for (const { method: own, pattern, handler, isOpen } of this.routes) {
      const groups = own === method ? pattern.exec(path) : null;
      if (!groups) continue;
      const values = Object.entries(groups.groups ?? {}).map(([name, value]) => [name, decodeURIComponent(value)]);
      return { handler, isOpen, values: Object.fromEntries(values) as Record<string, string> };
    }
    return undefined;
  }
}

/** The records whose fields equal the texts of the query; a field that the query leaves out is not asked for. Their home stands in the path. */
export function matching<Item extends object>(items: Item[], query: Partial<Record<keyof Item, string>>): Item[] {
  const wanted = (Object.entries(query) as [keyof Item, string][]).filter(([name]) => name !== 'homeUid');
  return items.filter(item => wanted.every(([name, text]) => String(item[name]) === text));
}

export function drop<Item>(items: Item[], isGone: (item: Item) => boolean): void {
  items.splice(0, items.length, ...items.filter(item => !isGone(item)));
}
