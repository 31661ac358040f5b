import { mkdirSync, writeFileSync } from 'node:fs';
import { tmpdir, userInfo } from 'node:os';
import { join } from 'node:path';

async function fromPackage(): Promise<string> {
  // Nobody else may run what a user has unpacked.
  const folder = process.env.TMPDIR = join(tmpdir(), `chromium-${userInfo().uid}`);
  mkdirSync(folder, { recursive: true });
  // Lets the package bring the system libraries along that a bare machine lacks. It does so for some versions of Node.js only.
  process.env.AWS_EXECUTION_ENV ??= 'AWS_Lambda_nodejs24.x';
  const packaged = require('@sparticuz/chromium') as typeof import('@sparticuz/chromium').default;
  const path = await packaged.executablePath();
  // The package looks for its letters in /tmp alone.
  writeFileSync(join(folder, 'fonts', 'fonts.conf'), `<fontconfig><dir>${folder}/fonts</dir></fontconfig>`);
  return path;
}

/** Once for all journeys, which run side by side: the Chromium that an npm package brings for Linux. Elsewhere an installed browser is taken. */
export default async function findBrowser(): Promise<void> {
  if (process.platform === 'linux') process.env.CHROMIUM ||= process.arch === 'x64' ? await fromPackage() : '/usr/bin/chromium';
}
