const { TestEnvironment } = require('jest-environment-node');
require('../tools/jest/leave');
const { openBrowser } = require('./browser');

/** What is loaded here outlives the test file. */
module.exports = class extends TestEnvironment {
  constructor(...options) {
    super(...options);
    this.global.openBrowser = openBrowser;
  }
};
