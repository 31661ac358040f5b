import { AppGlobals } from '../core/AppGlobals';
import { feedback } from '../core/feedback';
import { gatewayDocument } from './gatewayDocument';

/** What the gateway keeps; undefined while it cannot be read. */
let kept: string[] | undefined;
let accepts: boolean;
let answers: boolean;
let copies: [string, string[]][];
/** Hooks for events that happen before the gateway answers. */
let onRead = () => {};
let onWrite = () => {};

const letters = gatewayDocument<string[]>({
  async read() {
    onRead();
    return kept && [...kept];
  },
  async write(content) {
    onWrite();
    if (accepts) kept = content;
    return accepts && answers;
  },
  written: (content, home) => void copies.push([home, content]),
});

const add = (letter: string) => letters.change(list => [...list, letter]);
const goElsewhere = () => void (AppGlobals.UUID = 'hillcrest');

beforeEach(() => {
  AppGlobals.UUID = 'lakeside';
  [kept, accepts, answers, copies, onRead, onWrite] = [['a'], true, true, [], () => {}, () => {}];
});

test.each<[string, () => void, result: string[] | undefined, kept: string[] | undefined, copies: number]>([
  ['is accepted', () => {}, ['a', 'b'], ['a', 'b'], 1],
  ['is rejected', () => (accepts = false), undefined, ['a'], 0],
  ['is accepted although the answer is lost', () => (answers = false), ['a', 'b'], ['a', 'b'], 1],
  ['fails if the document can\'t be read', () => (kept = undefined), undefined, undefined, 0],
  ['is applied to what another phone has written', () => (kept = ['z']), ['z', 'b'], ['z', 'b'], 1],
  ['is dropped if the user leaves the home before it is written', () => (onRead = goElsewhere), undefined, ['a'], 0],
  ['still belongs to the old home if the user leaves it afterwards', () => (onWrite = goElsewhere), undefined, ['a', 'b'], 1],
])('a change to a gateway document %s', async (_, arrange, result, left, count) => {
  arrange();
  expect([await add('b'), kept, copies]).toEqual([result, left, Array(count).fill(['lakeside', left])]);
});

test('simultaneous changes are both written, without one that was rejected or failed', async () => {
  expect(await Promise.all([add('b'), add('c')])).toEqual([['a', 'b'], ['a', 'b', 'c']]);
  accepts = false;
  const refused = add('d');
  await refused;
  accepts = true;
  const failed = letters.change(() => {
    throw new Error('fault');
  });
  const next = add('e');
  await expect(failed).rejects.toThrow('fault');
  expect(await next).toEqual(['a', 'b', 'c', 'e']);
});

test.each([
  ['with an older version is applied again', ['a', 'z'], ['a', 'z', 'b']],
  ['with a version that contains it isn\'t repeated', ['a', 'b', 'z'], ['a', 'b', 'z']],
])('a change overwritten by another phone %s', async (_, written, left) => {
  onWrite = () => {
    onWrite = () => {};
    queueMicrotask(() => void (kept = written));
  };
  expect(await add('b')).toEqual(['a', 'b']);
  expect([await letters.read(), copies.at(-1)]).toEqual([left, ['lakeside', left.length > written.length ? left : ['a', 'b']]]);
});

test('an overwritten change is applied again even if the next change is already waiting', async () => {
  onWrite = () => {
    onWrite = () => {};
    queueMicrotask(() => void (kept = ['a', 'z']));
  };
  await Promise.all([add('b'), add('c')]);
  expect(await letters.read()).toEqual(['a', 'z', 'b', 'c']);
});

test('another phone\'s change to a newly added entry isn\'t overwritten', async () => {
  let panels = [{ id: 1, roomId: 1 }];
  const document = gatewayDocument<typeof panels>({
    read: async () => panels,
    async write(content) {
      panels = content;
      queueMicrotask(() => void (panels = content.map(panel => ({ ...panel, roomId: 2 }))));
      return true;
    },
  });
  await document.change(list => [...list, { id: 7, roomId: 0 }]);
  await document.read();
  expect(panels).toEqual([{ id: 1, roomId: 2 }, { id: 7, roomId: 2 }]);
});

test('two phones that add an entry with the same id at the same time both keep theirs', async () => {
  interface Timer { id: number; name: string }
  let timers: Timer[] = [{ id: 1, name: 'Old' }];
  const theirs = [...timers, { id: 2, name: 'Theirs' }];
  let isFirst = true;
  const document = gatewayDocument<Timer[]>({
    read: async () => timers,
    async write(content) {
      timers = content;
      if (isFirst) queueMicrotask(() => void (timers = theirs));
      isFirst = false;
      return true;
    },
  });
  await document.change(list => [...list, { id: Math.max(...list.map(({ id }) => id)) + 1, name: 'Mine' }]);
  await document.read();
  expect(timers).toEqual([...theirs, { id: 3, name: 'Mine' }]);
});

test('reading during a change returns its result, and never waits for another home', async () => {
  void add('b');
  expect(await letters.read()).toEqual(['a', 'b']);
  const silent = gatewayDocument<string[]>({ read: async () => (AppGlobals.UUID === 'lakeside' ? new Promise(() => {}) : ['z']), write: async () => true });
  void silent.change(list => list);
  goElsewhere();
  expect(await silent.read()).toEqual(['z']);
});

test.each<[string, object, boolean]>([
  ['the written content, in another order and with additions', { rules: [{ key: 2, id: 1, conn: true }] }, true],
  ['nothing', { rules: null }, false],
  ['other content', { rules: [{ id: 1, key: 3 }] }, false],
  ['the old content', { rules: [{ id: 1, key: 2 }], name: 'Hall' }, false],
])('after an unanswered write, the content read back decides about its success: %s', async (_, later, isTaken) => {
  let told: object = { rules: [{ id: 1, key: 2 }], name: 'Hall' };
  const document = gatewayDocument<{ rules?: object[]; name?: string; none?: [] }>({
    read: async () => ({ ...told }),
    async write() {
      told = later;
      return false;
    },
  });
  expect(!!(await document.change(({ rules }) => ({ rules, none: [] })))).toBe(isTaken);
});

test.each([[false, true], [true, false]])('waiting for a slow gateway shows a progress indicator unless the change is quiet (quiet: %s)', async (isQuiet, isShown) => {
  jest.useFakeTimers();
  const silent = gatewayDocument<string[]>({ read: () => new Promise(resolve => setTimeout(resolve, 5000)), write: async () => true });
  const changed = silent.change(list => list, { isQuiet });
  await jest.advanceTimersByTimeAsync(1000);
  expect(!!feedback.get().isWaiting).toBe(isShown);
  await jest.advanceTimersByTimeAsync(5000);
  await changed;
  jest.useRealTimers();
});

test('a waiting change is dropped when the user leaves its home', async () => {
  onWrite = goElsewhere;
  await Promise.all([add('b'), add('c')]);
  expect(kept).toEqual(['a', 'b']);
});

test('nothing is written when there is nothing to change, or the change gives up', async () => {
  onWrite = () => {
    throw new Error('written');
  };
  expect([await letters.change(list => list), await letters.change(() => undefined)]).toEqual([['a'], undefined]);
});
