/** Measures run one after another, on the same transforms as the tests. */
module.exports = {
  ...require('../jest.config.js'),
  rootDir: require('node:path').join(__dirname, '..'),
  globalSetup: '<rootDir>/bench/prepare.ts',
  testMatch: ['<rootDir>/bench/**/*.bench.ts?(x)'],
  testTimeout: 300_000,
  maxWorkers: 1,
  verbose: false,
};
