/** Pictures are taken with the setup of the journeys. */
module.exports = { ...require('../../e2e/jest.config.js'), rootDir: __dirname, globalSetup: '<rootDir>/../../e2e/findBrowser.ts', testMatch: ['<rootDir>/{pages,components}.ts'], testTimeout: 1_800_000 };
