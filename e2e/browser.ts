import { execFileSync } from 'node:child_process';
import { chromium, type Browser } from 'playwright-core';

function onPath(): string | undefined {
  for (const name of ['chromium', 'chromium-browser', 'google-chrome']) {
    try {
      return execFileSync('which', [name], { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim();
    } catch {
      // the next name
    }
  }
  return undefined;
}

/** Chromium from the path, or the one that an npm package brings. */
export async function launchBrowser(): Promise<Browser> {
  const installed = process.env.CHROMIUM || onPath();
  if (installed) return chromium.launch({ executablePath: installed });
  const { default: packaged } = await import('@sparticuz/chromium');
  return chromium.launch({ executablePath: await packaged.executablePath(), args: packaged.args });
}
