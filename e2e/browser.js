const { chromium } = require('playwright-core');

/** For those whom no package brings a browser (`findBrowser.ts`). */
const channel = process.platform === 'win32' ? 'msedge' : 'chrome';

/** Without emulated graphics, which take longer. Beside them a page has hung on a busy machine, with none of the app's code running. */
const launch = () => chromium.launch({ executablePath: process.env.CHROMIUM, channel, args: ['--disable-gpu'] });

let launched;

/** One for all journeys of a process: starting it takes as long as a short journey. On a busy machine it breaks down now and then while it starts. */
exports.openBrowser = async () => {
  if (!(await launched)?.isConnected()) launched = launch().catch(launch);
  return launched;
};

exports.closeBrowser = async () => (await launched)?.close();
