require('../tools/jest/leave');

module.exports = require('jest-environment-node').TestEnvironment;
