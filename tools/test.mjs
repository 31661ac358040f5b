import { spawn } from 'node:child_process';

const run = (name, args) =>
  new Promise(resolve => {
    const started = Date.now();
    const child = spawn(name, args, { stdio: 'inherit', env: { ...process.env, FORCE_COLOR: process.env.CI ? '0' : '1' } });
    child.on('exit', code => {
      if (code) console.error(`${name} ${args[0]} failed after ${Math.round((Date.now() - started) / 1000)} s`);
      resolve(code ?? 1);
    });
  });

// The journeys need the built app; it is built while the other tests run.
const [units, build] = await Promise.all([run('npx', ['jest']), run('node', ['tools/build-web.mjs'])]);
const journeys = build ? 1 : await run('npx', ['jest', '-c', 'e2e/jest.config.js']);
process.exit(units || build || journeys ? 1 : 0);
