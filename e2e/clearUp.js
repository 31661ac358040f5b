const { rmSync } = require('node:fs');
const { closeBrowser } = require('./browser');

/** Each worker's browser ends with the worker, but leaves its files behind. */
module.exports = async () => {
  await closeBrowser();
  if (process.env.BROWSER_FILES) rmSync(process.env.BROWSER_FILES, { recursive: true, force: true, maxRetries: 10 });
};
