// Keeps the toolkit from putting its own `fetch` back later.
process.env.EXPO_PUBLIC_USE_RN_FETCH = '1';
globalThis.fetch = globalThis.nodeFetch;

Object.defineProperty(globalThis, 'WebSocket', { configurable: true, get: () => require('ws') });
