const v8 = require('node:v8');
const vm = require('node:vm');
const Environment = require('@react-native/jest-preset/jest/react-native-env.js');
require('./leave');

v8.setFlagsFromString('--expose-gc');
const clearMemory = vm.runInNewContext('gc');
const MUCH_MEMORY = 300e6;

/** Keeps Node's own `fetch` at hand: the toolkit puts one in its place that reaches nothing. */
module.exports = class extends Environment {
  constructor(...options) {
    super(...options);
    this.global.nodeFetch = fetch;
    // What the app would still try later, such as a request that found nobody, ends with the tests and keeps no process alive.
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
    // The system needs too long to end a worker that still holds what a hundred test files have left.
    if (process.memoryUsage().heapUsed > MUCH_MEMORY) clearMemory();
  }
};
