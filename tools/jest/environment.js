const Environment = require('@react-native/jest-preset/jest/react-native-env.js');

/** Keeps Node's own `fetch` at hand: the toolkit puts one in its place that reaches nothing. */
module.exports = class extends Environment {
  constructor(...options) {
    super(...options);
    this.global.nodeFetch = fetch;
    // What the app would still try later, such as a request that found nobody, keeps no test process alive.
    for (const name of ['setTimeout', 'setInterval']) {
      const start = this.global[name];
      this.global[name] = (...timing) => start(...timing).unref();
    }
  }
};
