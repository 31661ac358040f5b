import { execFileSync } from 'node:child_process';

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

function fromPackage(): Promise<string> {
  // Lets the package bring the system libraries along that a bare machine lacks.
  process.env.AWS_EXECUTION_ENV ??= `AWS_Lambda_nodejs${process.versions.node.split('.')[0]}.x`;
  const packaged = require('@sparticuz/chromium') as typeof import('@sparticuz/chromium').default;
  return packaged.executablePath();
}

/** Once for all journeys, which run side by side: Chromium from the path, or the one that an npm package brings. */
export default async function findBrowser(): Promise<void> {
  process.env.CHROMIUM ||= onPath() ?? (await fromPackage());
}
