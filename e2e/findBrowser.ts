import { mkdirSync, writeFileSync } from 'node:fs';
import { tmpdir, userInfo } from 'node:os';
import { join } from 'node:path';

async function fromPackage(): Promise<string> {
  // A folder for each user: others may not run the unpacked files.
  const folder = process.env.TMPDIR = join(tmpdir(), `chromium-${userInfo().uid}`);
  mkdirSync(folder, { recursive: true });
  // Makes the package unpack the system libraries that a minimal machine lacks. It only does so for certain versions of Node.js.
  process.env.AWS_EXECUTION_ENV ??= 'AWS_Lambda_nodejs24.x';
  const packaged = require('@sparticuz/chromium') as typeof import('@sparticuz/chromium').default;
  const path = await packaged.executablePath();
  // The package's own configuration only looks for fonts in /tmp.
  writeFileSync(join(folder, 'fonts', 'fonts.conf'), `<fontconfig><dir>${folder}/fonts</dir></fontconfig>`);
  return path;
}

/** Sets the browser for all journeys: on Linux, the Chromium from an npm package. On other systems, an installed browser is used. */
export default async function findBrowser(): Promise<void> {
  if (process.platform === 'linux') process.env.CHROMIUM ||= process.arch === 'x64' ? await fromPackage() : '/usr/bin/chromium';
}
