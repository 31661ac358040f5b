import { spawn } from 'node:child_process';

const run = (...args) =>
  new Promise(resolve => {
    const started = Date.now();
    const child = spawn(process.execPath, args, { stdio: 'inherit', env: { ...process.env, FORCE_COLOR: process.env.CI ? '0' : '1' } });
    child.on('exit', code => {
      if (code) console.error(`${args.join(' ')} failed after ${Math.round((Date.now() - started) / 1000)} s`);
      resolve(code ?? 1);
    });
  });

const jest = 'node_modules/jest/bin/jest.js';
// The journeys need the built app; it is built while the other tests run.
const [units, build] = await Promise.all([run(jest), run('tools/build-web.mjs')]);
const journeys = build ? 1 : await run(jest, '-c', 'e2e/jest.config.js');
process.exit(units || build || journeys ? 1 : 0);
