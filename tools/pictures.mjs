import { execFileSync, spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { buildWeb } from './build-web.mjs';

const [area = ''] = process.argv.slice(2);
const root = join(import.meta.dirname, '..');
const gallery = join(root, 'pictures', 'gallery');

const take = (what, env) => spawnSync(process.execPath, ['node_modules/jest/bin/jest.js', '-c', 'tools/pictures/jest.config.js', what], { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } }).status ?? 1;

let failures = 0;
if (area !== 'components') {
  buildWeb();
  failures += take('pages', { AREA: area });
}
if (area === 'components' || !area) {
  execFileSync(process.execPath, ['node_modules/expo/bin/cli', 'export', '--platform', 'web', '--output-dir', gallery], {
    cwd: root, stdio: ['ignore', 'ignore', 'inherit'], env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', LUMENO_GALLERY: '1' },
  });
  failures += take('components', { SIM_DIST: gallery });
}
process.exit(failures ? 1 : 0);
