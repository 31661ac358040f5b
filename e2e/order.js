const Sequencer = require('@jest/test-sequencer').default;

/** The files that go through all pages take longest, which nobody can tell by their size. */
module.exports = class extends Sequencer {
  async sort(tests) {
    const isLong = ({ path }) => path.includes('pagesOf');
    const sorted = await super.sort(tests);
    return [...sorted.filter(isLong), ...sorted.filter(test => !isLong(test))];
  }
};
