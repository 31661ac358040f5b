import { spawn } from 'node:child_process';
import { randomInt } from 'node:crypto';
import { readdirSync } from 'node:fs';
import { availableParallelism } from 'node:os';

/** Plays new random days on all cores, until one fails or the user stops it. With a seed and a path, repeats the day that they name. */
const [kind, seed, path] = process.argv.slice(2);
const kinds = kind ? [kind] : readdirSync('days').flatMap(file => /(.+)\.test\.ts$/.exec(file)?.[1] ?? []);
/** Number of days after which a new process starts, as the days leave data in its memory. */
const DAYS = 40;

let played = 0;
let isOver = false;
const running = new Set();

function play() {
  if (isOver) return;
  const env = { ...process.env, DAYS_SEED: seed ?? String(randomInt(2 ** 31)), DAYS_PATH: path ?? '', DAYS_COUNT: String(DAYS) };
  const child = spawn(process.execPath, ['node_modules/jest/bin/jest.js', '--runInBand', `days/${kinds[randomInt(kinds.length)]}`], { env });
  running.add(child);
  let told = '';
  child.stderr.on('data', text => (told += text));
  child.on('exit', code => {
    running.delete(child);
    if (isOver) return;
    if (!code && !seed) {
      played += DAYS;
      console.log(`${played} days were fine`);
      return play();
    }
    end();
    console.log(told);
    process.exitCode = code;
  });
}

function end() {
  isOver = true;
  for (const child of running) child.kill();
}

process.on('SIGINT', end);

for (let cores = seed ? 1 : availableParallelism(); cores > 0; cores--) play();
