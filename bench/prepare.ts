import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import findBrowser from '../e2e/findBrowser';

/** Builds the current app, as some benchmarks run in a browser. */
export default async function prepare(): Promise<void> {
  execFileSync('node', [join(__dirname, '..', 'tools', 'build-web.mjs')], { stdio: 'inherit' });
  await findBrowser();
}
