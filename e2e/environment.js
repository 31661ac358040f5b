const { TestEnvironment } = require('jest-environment-node');
const beforeLeaving = require('../tools/jest/leave');
const { closeBrowser, openBrowser } = require('./browser');

beforeLeaving(closeBrowser);

/** What is loaded here outlives the test file. */
module.exports = class extends TestEnvironment {
  constructor(...options) {
    super(...options);
    this.global.openBrowser = openBrowser;
  }
};
