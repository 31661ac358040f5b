import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import findBrowser from '../e2e/findBrowser';

/** Some measures are taken in a browser, on the app as it is now. */
export default async function prepare(): Promise<void> {
  execFileSync('node', [join(__dirname, '..', 'tools', 'build-web.mjs')], { stdio: 'inherit' });
  await findBrowser();
}
