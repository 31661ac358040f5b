// Stops Expo from installing its own `fetch` later.
process.env.EXPO_PUBLIC_USE_RN_FETCH = '1';
// Requests only reach this machine. Otherwise, something on the network might answer at a gateway's made-up address.
const { nodeFetch } = globalThis;
globalThis.fetch = async (address, options) => {
  if (!/^http:\/\/(localhost|127\.)/.test(address)) throw new TypeError(`Nobody is at ${address}`);
  return nodeFetch(address, options);
};

Object.defineProperty(globalThis, 'WebSocket', { configurable: true, get: () => require('ws') });

// Expo's mock only returns zeros.
jest.mock('expo-crypto', () => ({ getRandomValues: array => require('node:crypto').webcrypto.getRandomValues(array) }));

// A test without its own installation reaches no server.
const nobody = 'localhost:9';
globalThis.LUMENO_SETTINGS = {
  baseUrl: `http://${nobody}/cloud/`,
  baseUrlNewV5: `http://${nobody}`,
  baseUrlNew: `http://${nobody}`,
  catalogueUrl: `http://${nobody}/catalogue`,
  mqttUrl: `ws://${nobody}/mqtt`,
  storageUrl: `http://${nobody}/storage`,
};

// The navigator still uses a deprecated module of React Native. The warnings would hide the results.
jest.mock('react-native/Libraries/Utilities/warnOnce', () => ({ __esModule: true, default: jest.fn() }));
