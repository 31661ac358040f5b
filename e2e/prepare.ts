import { execFileSync } from 'node:child_process';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { newPerson } from './app';
import { closeBrowser, openBrowser } from './browser';
import { leave } from './endings';
import findBrowser from './findBrowser';
import { allKept } from './store';

/** Runs once before all journeys: builds the app if it has changed, starts the browser, and logs in, as most journeys begin after that. */
export default async function prepare(): Promise<void> {
  execFileSync('node', [join(__dirname, '..', 'tools', 'build-web.mjs')], { stdio: 'inherit' });
  await findBrowser();
  process.env.BROWSER_FILES = process.env.TMPDIR = mkdtempSync(join(tmpdir(), 'journeys-'));
  Object.assign(globalThis, { openBrowser });
  const person = await newPerson({ paceMs: 1 });
  await person.comeHome();
  const [token] = Object.keys(person.running.cloud.data.sessions);
  process.env.LOGGED_IN = gzipSync(JSON.stringify({ token, kept: await allKept(person.page) })).toString('base64');
  await leave();
  await closeBrowser();
}
