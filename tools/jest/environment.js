const Environment = require('@react-native/jest-preset/jest/react-native-env.js');
require('./leave');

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
  }
};
