const Environment = require('@react-native/jest-preset/jest/react-native-env.js');

/** Keeps Node's own `fetch` at hand: the toolkit puts one in its place that reaches nothing. */
module.exports = class extends Environment {
  constructor(...options) {
    super(...options);
    this.global.nodeFetch = fetch;
  }
};
