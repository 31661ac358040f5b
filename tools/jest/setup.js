// Keeps the toolkit from putting its own `fetch` back later.
process.env.EXPO_PUBLIC_USE_RN_FETCH = '1';
// Requests stay on this machine: whether anybody answers at a gateway's made-up address is chance.
const { nodeFetch } = globalThis;
globalThis.fetch = async (address, options) => {
  if (!/^http:\/\/(localhost|127\.)/.test(address)) throw new TypeError(`Nobody is at ${address}`);
  return nodeFetch(address, options);
};

Object.defineProperty(globalThis, 'WebSocket', { configurable: true, get: () => require('ws') });

// The toolkit's stand-in draws nothing but zeros.
jest.mock('expo-crypto', () => ({ getRandomValues: array => require('node:crypto').webcrypto.getRandomValues(array) }));

// A test that starts no installation of its own reaches nobody.
const nobody = 'localhost:9';
globalThis.LUMENO_SETTINGS = {
  baseUrl: `http://${nobody}/cloud/`,
  baseUrlNewV5: `http://${nobody}`,
  baseUrlNew: `http://${nobody}`,
  catalogueUrl: `http://${nobody}/catalogue`,
  mqttUrl: `ws://${nobody}/mqtt`,
  storageUrl: `http://${nobody}/storage`,
};

// The navigator still touches a module that React Native is about to drop, and the notice drowns the results.
jest.mock('react-native/Libraries/Utilities/warnOnce', () => ({ __esModule: true, default: jest.fn() }));
