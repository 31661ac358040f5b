const { TestEnvironment } = require('jest-environment-node');
require('../tools/jest/leave');
const { openBrowser } = require('./browser');

/** Modules that are loaded here are shared by all test files of a process. */
module.exports = class extends TestEnvironment {
  constructor(...options) {
    super(...options);
    this.global.openBrowser = openBrowser;
  }
};
