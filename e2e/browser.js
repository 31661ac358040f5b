const { chromium } = require('playwright-core');

let launched;

/** One for all journeys of a process: starting it takes as long as a short journey. */
exports.openBrowser = async () => {
  if (!(await launched)?.isConnected()) launched = chromium.launch({ executablePath: process.env.CHROMIUM });
  return launched;
};

exports.closeBrowser = async () => (await launched)?.close();
