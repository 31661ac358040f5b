const Sequencer = require('@jest/test-sequencer').default;

/** These take longest, which nobody can tell by their size: they go through all pages, or wait for an installation at work. */
const LONG = /pagesOf|adding|lights|areas|sensors|rooms|deviceSettings|finding|gatewayFirmware|replacing|gateways|homes|music|busSystems|roads|numbersUsedAgain|otherHomes/;

module.exports = class extends Sequencer {
  async sort(tests) {
    const isLong = ({ path }) => LONG.test(path);
    const sorted = await super.sort(tests);
    return [...sorted.filter(isLong), ...sorted.filter(test => !isLong(test))];
  }
};
