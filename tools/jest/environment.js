const v8 = require('node:v8');
const vm = require('node:vm');
const Environment = require('@react-native/jest-preset/jest/react-native-env.js');
require('./leave');

v8.setFlagsFromString('--expose-gc');
const clearMemory = vm.runInNewContext('gc');
const MUCH_MEMORY = 300e6;

/** Keeps Node's own `fetch` available, as Expo's test setup replaces it by one that reaches nothing. */
module.exports = class extends Environment {
  constructor(...options) {
    super(...options);
    this.global.nodeFetch = fetch;
    // Timers of the app, such as for the retry of a request, end with the tests and don't keep the process alive.
    this.timers = new Set();
    for (const name of ['setTimeout', 'setInterval']) {
      const start = this.global[name];
      this.global[name] = (...timing) => {
        const timer = start(...timing).unref();
        this.timers.add(timer);
        return timer;
      };
    }
  }

  async teardown() {
    this.timers.forEach(clearTimeout);
    await super.teardown();
    // The system takes too long to end a worker that still holds the memory of a hundred test files.
    if (process.memoryUsage().heapUsed > MUCH_MEMORY) clearMemory();
  }
};
