import { readdirSync } from 'node:fs';
import { SwitchUtil } from '../../commands/SwitchUtil';
import { joinSceneList } from './music';

type Decoder = (data: number[]) => unknown;

/** Every `read` and `readSet` of a module's frames, but not those of single fields, which don't take an answer. */
function decodersIn(declared: unknown, name: string): [string, Decoder][] {
  if (typeof declared !== 'object' || !declared || 'write' in declared) return [];
  return Object.entries(declared).flatMap(([key, value]) => (
    /^read(Set)?$/.test(key) ? [[`${name} ${key}`, value as Decoder]] : decodersIn(value, `${name} ${key}`)
  ));
}

const modules = readdirSync(__dirname).filter(file => file.endsWith('.ts') && !file.endsWith('.test.ts'));
const declared = modules.flatMap(file => decodersIn(require(`./${file}`), file));

let seed = 7;
function random(below: number): number {
  seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0;
  return Math.floor((seed / 2 ** 32) * below);
}

/** Every first byte, with each usual status, followed by nothing, a few bytes or more than a packet holds. */
const answers = Array.from({ length: 256 }, (_, first) => [0, 1, 2, 3, 254, random(256)].flatMap(second => [0, 3, random(60), 250].map(length => (
  [first, second, ...Array.from({ length }, () => random(256) - (first % 2 ? 0 : 128))]
)))).flat();

test.each<[string, Decoder]>([
  ...declared,
  ['a scene list in packets', data => joinSceneList(data, joinSceneList([101, 254, 0, 60, 0, 1, 0]))],
  ['the device list of a touch panel', SwitchUtil.devicesListReader()],
])('truncated, overlong and random answers never throw: %s', (_, read) => {
  for (const data of [[], ...answers]) read(data);
});
