import { spawn } from 'node:child_process';
import { join } from 'node:path';
import type { Settings } from '../app/core/settings';
import { demoLogin } from './cloud/rest/seed';
import { startInstallation } from './start';

const root = join(__dirname, '..');
const port = Number(process.env.PORT ?? 8080);

/** Starts Expo's own server, whose app finds the installation through its settings. This process and the server end together. */
function serveWithFastRefresh(settings: Partial<Settings>): void {
  const expo = spawn(process.execPath, ['node_modules/expo/bin/cli', 'start', '--web'], {
    cwd: root, stdio: 'inherit', env: { ...process.env, EXPO_PUBLIC_LUMENO_SETTINGS: JSON.stringify(settings) },
  });
  process.once('exit', () => expo.kill());
  expo.once('exit', code => process.exit(code ?? 0));
}

/** `npm start`: the built app and everything that it communicates with, on one port. `npm run dev` adds Expo's development server. */
async function main(): Promise<void> {
  const { installation, settings } = await startInstallation({ port, folder: root, fresh: process.argv.includes('--fresh') });
  for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => void installation.stop().then(() => process.exit()));

  const isDev = process.argv.includes('--dev');
  if (isDev) serveWithFastRefresh(settings);
  else console.log(`Open ${installation.url}`);
  console.log(`Press keys and walk past sensors at ${installation.url}/sim/rooms`);
  console.log(`Log in as ${demoLogin.account} with the password ${demoLogin.password}`);
}

main().catch((error: NodeJS.ErrnoException) => {
  console.error(error.code === 'EADDRINUSE' ? `Port ${port} is in use. Set another one, such as PORT=${port + 1}.` : error);
  process.exit(1);
});
