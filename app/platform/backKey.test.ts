interface FakeHistory {
  entries: unknown[];
  state: unknown;
  pushState(state: unknown): void;
  back(): void;
}

/** Simulates a browser with the page as second entry of its history, in which `back` triggers `popstate`. */
function browse() {
  const listeners = new Map<string, (event: object) => void>();
  const entries: unknown[] = ['elsewhere', null];
  const history: FakeHistory = {
    entries,
    get state() {
      return entries[entries.length - 1];
    },
    pushState: state => void entries.push(state),
    back() {
      entries.pop();
      if (entries.length > 1) listeners.get('popstate')?.({});
    },
  };
  Object.assign(globalThis, {
    history,
    window: {
      addEventListener: (name: string, listener: (event: object) => void) => listeners.set(name, listener),
      removeEventListener: (name: string) => listeners.delete(name),
    },
  });
  jest.resetModules();
  return { history, listeners, key: (event: object) => listeners.get('keydown')?.(event), ...(require('./backKey.web') as typeof import('./backKey.web')) };
}

test('the newest Back handler is called first, and the browser stays on the page if one handles it', () => {
  const { history, onBackKey } = browse();
  const asked: string[] = [];
  onBackKey(() => asked.push('stack') > 0);
  const closeDialog = onBackKey(() => asked.push('dialog') > 0);
  history.back();
  closeDialog();
  history.back();
  expect(asked).toEqual(['dialog', 'stack']);
  expect(history.entries).toHaveLength(3);
});

test.each([
  ['no handler accepts it', () => false],
  ['a screen leaves the app', (leaveApp: () => void) => {
    leaveApp();
    return true;
  }],
])('Back leaves the page when %s', (_name, handle) => {
  const { history, onBackKey, leaveApp } = browse();
  onBackKey(() => handle(leaveApp));
  history.back();
  expect(history.entries).toEqual(['elsewhere']);
});

test('Escape acts as the Back key, except while an input method composes text', () => {
  const { key, listeners, onBackKey } = browse();
  const handler = jest.fn(() => true);
  const end = onBackKey(handler);
  key({ key: 'Escape', isComposing: true });
  key({ key: 'Enter' });
  expect(handler).not.toHaveBeenCalled();
  key({ key: 'Escape' });
  expect(handler).toHaveBeenCalledTimes(1);
  end();
  expect(listeners.size).toBe(0);
});
