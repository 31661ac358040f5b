const tests = require('../jest.config.js');

/** Benchmarks run one after another, with the transforms of the tests. */
module.exports = {
  ...tests,
  rootDir: require('node:path').join(__dirname, '..'),
  globalSetup: '<rootDir>/bench/prepare.ts',
  globalTeardown: '<rootDir>/e2e/clearUp.js',
  setupFilesAfterEnv: [...tests.setupFilesAfterEnv, '<rootDir>/e2e/leave.ts'],
  testMatch: ['<rootDir>/bench/**/*.bench.ts?(x)'],
  testTimeout: 300_000,
  maxWorkers: 1,
  verbose: false,
};
