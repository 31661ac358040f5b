import type { Method, Operation, PathName } from '../../../app/cloud/operations';
import type { Change, Subject } from './cloud';
import type { Account, CloudHome } from './data';

/** One request, as the handlers see it. */
export interface ApiRequest<Name extends string = string, Sent = Record<string, unknown>> {
  /** Path parameters, unescaped. */
  values: Record<Name, string>;
  /** The body of a POST or PUT; the query of a GET or DELETE, whose values are texts. */
  input: Sent;
  /** The account that sent the request. Expired sessions are rejected before any handler runs. */
  account: Account;
  token: string;
  /** The home named in the path. Throws if the account isn't a member. */
  readonly home: CloudHome;
  /** The homes that the account may enter. */
  readonly homes: CloudHome[];
  /** Notifies the home's other clients. */
  notify(resourceType: string, action: Change['action'], home?: CloudHome, subject?: Subject): void;
  /** Headers of the reply. */
  headers: Record<string, string>;
}

type Sent<Data extends unknown[]> = Data extends [infer Body] ? Body : { [Name in keyof NonNullable<Data[0]>]?: string };

/** Handlers for those operations of an API table that this server implements, typed by the table. */
export type Handlers<Table> = {
  [Name in keyof Table]?: Table[Name] extends Operation<infer Path, infer Data, infer Answer>
    ? (asked: ApiRequest<PathName<Path>, Sent<Data>>) => Answer
    : never;
};

export type Handler = (asked: ApiRequest<string, never>) => object;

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

/** Returns the records whose fields equal the parameters of the query. `homeUid` is ignored, as the home is given by the path. */
export function matching<Item extends object>(items: Item[], query: Partial<Record<keyof Item, string>>): Item[] {
  const wanted = (Object.entries(query) as [keyof Item, string][]).filter(([name]) => name !== 'homeUid');
  return items.filter(item => wanted.every(([name, text]) => String(item[name]) === text));
}

export function drop<Item>(items: Item[], isGone: (item: Item) => boolean): void {
  items.splice(0, items.length, ...items.filter(item => !isGone(item)));
}
