const { availableParallelism } = require('node:os');

/** Journeys in a real browser; the simulated installation runs in the test's own process. */
module.exports = {
  rootDir: __dirname,
  testEnvironment: require.resolve('./environment'),
  testSequencer: require.resolve('./order'),
  globalSetup: '<rootDir>/prepare.ts',
  globalTeardown: require.resolve('./clearUp'),
  setupFilesAfterEnv: [require.resolve('./leave.ts')],
  testMatch: ['<rootDir>/**/*.test.ts'],
  transform: { '\\.[jt]sx?$': ['babel-jest', { configFile: require.resolve('../babel.config.js') }] },
  transformIgnorePatterns: ['node_modules/(?!aedes/)'],
  testTimeout: 120_000,
  // More workers than cores, as a journey mostly waits: for animations, responses and lamps.
  maxWorkers: Math.ceil(1.5 * availableParallelism()),
};
