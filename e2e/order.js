const Sequencer = require('@jest/test-sequencer').default;

/** Started first, as they take longest: they open all pages, or wait for the installation. Their file size doesn't show that. */
const LONG = /pagesOf|adding|lights|areas|sensors|rooms|deviceSettings|finding|gatewayFirmware|replacing|gateways|homes|music|busSystems|transports|numbersUsedAgain|otherHomes/;

module.exports = class extends Sequencer {
  async sort(tests) {
    const isLong = ({ path }) => LONG.test(path);
    const sorted = await super.sort(tests);
    return [...sorted.filter(isLong), ...sorted.filter(test => !isLong(test))];
  }
};
