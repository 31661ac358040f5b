import { AppGlobals } from '../core/AppGlobals';
import { awaited } from '../core/feedback';
import { logError } from '../core/log';
import { oneByOne } from '../core/oneByOne';
import { list, type Shape } from '../core/shape';

/**
 * An empty list comes as null, as an empty text or not at all. Anything else that is none leaves the whole unread:
 * what would be taken for empty here would be written back so.
 */
export function wholeList<Item>(item: Shape<Item>): Shape<Item[]> {
  const { read, parts } = list(item);
  return { read: value => read(value || []), isKey: true, parts };
}

interface DocumentAccess<Content> {
  /** Undefined when it could not be read. */
  read(): Promise<Content | undefined>;
  /** What of it is sent back, where the gateway tells more than that. */
  kept?(content: Content): Content;
  /** Sends it whole. True once the gateway has accepted it. */
  write(content: Content): Promise<boolean>;
  /** The gateway has it now: for copies that are kept elsewhere. */
  written?(content: Content, homeUid: string): void;
  /** What the gateway has, as a change found or left it: for pages that show it. */
  shown?(content: Content): void;
}

/** Whether all that was written is there. A gateway may order it anew, add to it and leave out what is empty. */
function holds(now: unknown, written: unknown): boolean {
  if (typeof written !== 'object' || !written) return written === undefined || (now ?? null) === written;
  const there = (now ?? []) as Record<string, unknown>;
  return (!Array.isArray(written) || there.length === written.length) && Object.entries(written).every(([key, value]) => holds(there[key], value));
}

type Lists = Readonly<Record<string, unknown>>;

const itemsIn = (content: object, name: string): unknown[] => {
  const found = Array.isArray(content) ? content : (content as Lists)[name] ?? [];
  return Array.isArray(found) ? found : [found];
};

/** By these the gateway's lists tell one thing from another. */
const identity = ['id', 'uuid', 'mac', 'key', 'index'] as const;

function isSameThing(one: unknown, other: unknown): boolean {
  const [known, asked] = [one, other].map(item => (typeof item === 'object' && item ? (item as Lists) : {}));
  // Two people who make something at once give it the same number, and names of their own.
  return identity.some(key => key in asked) && [...identity, 'name'].every(key => known[key] === asked[key]);
}

/**
 * Another phone had read the lists before a change, and has written them since: what was new is missing, and what was gone is
 * back. What somebody has changed since then is neither.
 */
function isUndone(now: object, before: object, sent: object): boolean {
  const names = Array.isArray(sent) ? [''] : Object.keys({ ...before, ...sent });
  const signs = names.flatMap(name => {
    const [there, old, own] = [now, before, sent].map(content => itemsIn(content, name));
    const isIn = (list: readonly unknown[]) => (item: unknown) => list.some(other => holds(other, item));
    return [
      ...own.filter(item => !isIn(old)(item)).map(added => !there.some(item => holds(item, added) || (isSameThing(item, added) && !isIn(old)(item)))),
      ...old.filter(item => !isIn(own)(item)).map(isIn(there)),
    ];
  });
  return signs.length > 0 && signs.every(Boolean);
}

/** What the home gateway gives and takes only whole, while other phones change it too. */
export function gatewayDocument<Content extends object>({ read, kept = content => content, write, written, shown }: DocumentAccess<Content>) {
  /** By home: a silent gateway keeps no other one waiting. */
  const turns: Record<string, ReturnType<typeof oneByOne>> = {};
  const turnOf = (home: string) => (turns[home] ??= oneByOne());

  async function readIn(home: string): Promise<Content | undefined> {
    const content = AppGlobals.UUID === home ? await read() : undefined;
    return AppGlobals.UUID === home ? content : undefined;
  }

  const textOf = (content: Content | undefined) => JSON.stringify(content && kept(content));

  /** Two people may press "Done" at once, and the gateway keeps what came last: makes the latest change once more, if it is lost. */
  let prove: (() => Promise<unknown>) | undefined;

  async function proveLatest(): Promise<void> {
    const due = prove;
    prove = undefined;
    await due?.().catch(error => logError('gatewayDocument', error));
  }

  async function attempt(home: string, edit: (content: Content) => Content | undefined, isFirst: boolean): Promise<Content | undefined> {
    const content = await readIn(home);
    const before = textOf(content);
    const changed = content && edit(content);
    if (!changed || textOf(changed) === before) {
      // What asked for it was older.
      if (before) shown?.(JSON.parse(before) as Content);
      return changed;
    }
    const sent = kept(changed);
    const text = JSON.stringify(sent);
    if (!(await write(sent))) {
      // A slow gateway may have taken what it has not answered in time.
      const now = await readIn(home);
      if (!now || textOf(now) === before || !holds(now, sent)) return undefined;
    }
    written?.(sent, home);
    if (AppGlobals.UUID !== home) return undefined;
    shown?.(sent);
    if (isFirst) {
      prove = async () => {
        const now = await readIn(home);
        if (now && isUndone(kept(now), JSON.parse(before!) as Content, JSON.parse(text) as Content)) await attempt(home, edit, false);
      };
      void turnOf(home)(proveLatest);
    }
    return changed;
  }

  return {
    /** After the changes that are under way. */
    async read(): Promise<Content | undefined> {
      const home = AppGlobals.UUID;
      await turnOf(home)(async () => {});
      return readIn(home);
    },

    /**
     * Gives `edit` what the gateway has now, and writes what comes back; undefined gives up. Resolves with
     * what the gateway then keeps, or with undefined: refused, unanswered, or meant for a home that the person has left.
     * `isQuiet`: nobody waits for it, and nothing shows that it is under way.
     */
    change(edit: (content: Content) => Content | undefined, { isQuiet = false } = {}): Promise<Content | undefined> {
      const home = AppGlobals.UUID;
      const changed = turnOf(home)(async () => {
        await proveLatest();
        return attempt(home, edit, true);
      });
      return isQuiet ? changed : awaited(changed);
    },
  };
}
