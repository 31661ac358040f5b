const { chromium } = require('playwright-core');

const launch = () => chromium.launch({ executablePath: process.env.CHROMIUM });

let launched;

/** One for all journeys of a process: starting it takes as long as a short journey. On a busy machine it breaks down now and then while it starts. */
exports.openBrowser = async () => {
  if (!(await launched)?.isConnected()) launched = launch().catch(launch);
  return launched;
};

exports.closeBrowser = async () => (await launched)?.close();
