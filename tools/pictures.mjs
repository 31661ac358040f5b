import { spawnSync } from 'node:child_process';
import { buildWeb } from './build-web.mjs';

buildWeb();
const { status } = spawnSync('npx', ['jest', '-c', 'tools/pictures/jest.config.js'], { stdio: 'inherit', env: { ...process.env, AREA: process.argv[2] ?? '' } });
process.exit(status ?? 1);
