const { chromium } = require('playwright-core');

/** The installed browser to use where `findBrowser.ts` sets no path. */
const channel = process.platform === 'win32' ? 'msedge' : 'chrome';

/** Without emulated graphics, which are slower. With them, a page also hung on a busy machine, while none of the app's code was running. */
const launch = () => chromium.launch({ executablePath: process.env.CHROMIUM, channel, args: ['--disable-gpu'] });

let launched;

/** One browser per process, as starting it takes as long as a short journey. Tried twice, as this sometimes fails on a busy machine. */
exports.openBrowser = async () => {
  if (!(await launched)?.isConnected()) launched = launch().catch(launch);
  return launched;
};

exports.closeBrowser = async () => (await launched)?.close();
