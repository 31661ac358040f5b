import { AppGlobals } from '../core/AppGlobals';
import { createQueue } from '../core/createQueue';
import { withProgress } from '../core/feedback';
import { logError } from '../core/log';
import { list, type Shape } from '../core/shape';

/**
 * Gateways send an empty list as null, as an empty text or not at all. Anything else that isn't a list makes the whole document
 * unreadable: taken for empty, it would be written back as empty.
 */
export function wholeList<Item>(item: Shape<Item>): Shape<Item[]> {
  const { read, parts } = list(item);
  return { read: value => read(value || []), isKey: true, parts };
}

interface DocumentAccess<Content> {
  /** Undefined when it could not be read. */
  read(): Promise<Content | undefined>;
  /** The part of the content that is written back, if the gateway sends more than that. */
  kept?(content: Content): Content;
  /** Sends it whole. True once the gateway has accepted it. */
  write(content: Content): Promise<boolean>;
  /** Called after the gateway has accepted a change, to update copies elsewhere. */
  written?(content: Content, homeUid: string): void;
  /** Called with the gateway's content after a change, or as it was if there was nothing to change. For pages that show it. */
  shown?(content: Content): void;
}

/** True if everything that was written is there. A gateway may reorder fields, add some and leave out empty ones. */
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

/** Fields that identify an item in the gateway's lists. */
const identity = ['id', 'uuid', 'mac', 'key', 'index'] as const;

function isSameThing(one: unknown, other: unknown): boolean {
  const [known, asked] = [one, other].map(item => (typeof item === 'object' && item ? (item as Lists) : {}));
  // Two users who create something at the same time give it the same number, but different names.
  return identity.some(key => key in asked) && [...identity, 'name'].every(key => known[key] === asked[key]);
}

/**
 * True if another phone has undone a change, because it read the lists before and wrote them back afterwards: new items are
 * missing, and deleted ones are back. Items that were edited since then are no sign of that.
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

/** A document that the home gateway reads and writes only as a whole, while other phones change it too. */
export function gatewayDocument<Content extends object>({ read, kept = content => content, write, written, shown }: DocumentAccess<Content>) {
  /** One queue per home, so that a gateway that doesn't answer delays no other home. */
  const queues: Record<string, ReturnType<typeof createQueue>> = {};
  const queueOf = (home: string) => (queues[home] ??= createQueue());

  async function readIn(home: string): Promise<Content | undefined> {
    const content = AppGlobals.UUID === home ? await read() : undefined;
    return AppGlobals.UUID === home ? content : undefined;
  }

  const textOf = (content: Content | undefined) => JSON.stringify(content && kept(content));

  /** If two users press "Done" at once, the gateway keeps only the last document. Repeats the latest change if it was lost that way. */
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
      // The page that requested the change showed an older state.
      if (before) shown?.(JSON.parse(before) as Content);
      return changed;
    }
    const sent = kept(changed);
    const text = JSON.stringify(sent);
    if (!(await write(sent))) {
      // A slow gateway may have accepted the document, but answered too late.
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
      void queueOf(home)(proveLatest);
    }
    return changed;
  }

  return {
    /** Waits for changes that are in progress. */
    async read(): Promise<Content | undefined> {
      const home = AppGlobals.UUID;
      await queueOf(home)(async () => {});
      return readIn(home);
    },

    /**
     * Calls `edit` with the gateway's current content and writes the result, unless that is undefined. Resolves with the new content,
     * or with undefined if the gateway rejected it, didn't answer, or the user has left the home.
     * `isQuiet`: no progress sign is shown, as the user isn't waiting for it.
     */
    change(edit: (content: Content) => Content | undefined, { isQuiet = false } = {}): Promise<Content | undefined> {
      const home = AppGlobals.UUID;
      const changed = queueOf(home)(async () => {
        await proveLatest();
        return attempt(home, edit, true);
      });
      return isQuiet ? changed : withProgress(changed);
    },
  };
}
