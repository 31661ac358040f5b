import { startInstallation, type RunningInstallation } from '../../../sim/start';
import { settings } from '../../core/settings';
import { files } from '../../platform/files';
import { PanelFontUtil } from './index';

let running: RunningInstallation;
const kept = new Map<string, Uint8Array>();

beforeAll(async () => {
  running = await startInstallation();
  Object.assign(settings, running.settings);
  jest.spyOn(files, 'exists').mockImplementation(async path => kept.has(path));
  jest.spyOn(files, 'read').mockImplementation(async path => kept.get(path)!);
  jest.spyOn(files, 'download').mockImplementation(async (url, path) => {
    const answer = await fetch(url);
    if (!answer.ok) throw new Error(String(answer.status));
    kept.set(path, new Uint8Array(await answer.arrayBuffer()));
  });
});

afterAll(() => running.installation.stop());

/** The dots as the panel shows them. */
function drawn(glyph: number[]): string[] {
  const isLit = (row: number, column: number) => (glyph[3 * column + 2 - (row >> 3)] >> (7 - (row % 8))) & 1;
  return Array.from({ length: 24 }, (_, row) => Array.from({ length: 24 }, (__, column) => (isLit(row, column) ? '#' : '.')).join(''));
}

const blank = new Array<number>(72).fill(0);

test('letters and digits need no font', async () => {
  expect(drawn(PanelFontUtil.resolveString('L')).slice(2, 22)).toEqual([
    '..####..................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##...................',
    '...##.......#...........',
    '...##......#............',
    '...##.....##............',
    '..##########............',
    '........................',
  ]);
  expect(PanelFontUtil.resolveString('A 1').slice(72, 144)).toEqual(blank);
  expect(PanelFontUtil.resolveString('')).toEqual([]);
  expect(await PanelFontUtil.isReadyFor('Sofa 1')).toBe(true);
  expect(files.download).not.toHaveBeenCalled();
});

test('the Chinese font is fetched when a text first needs it, and then kept', async () => {
  running.installation.faults.push({ route: '/storage', kind: 'status', value: 503, times: 1 });
  expect(await PanelFontUtil.isReadyFor('灯')).toBe(false);
  expect(PanelFontUtil.resolveString('灯')).toEqual(blank);

  expect(await Promise.all([PanelFontUtil.isReadyFor('灯'), PanelFontUtil.isReadyFor('书')])).toEqual([true, true]);
  expect(files.download).toHaveBeenCalledTimes(2);
  expect(drawn(PanelFontUtil.resolveString('灯'))).toEqual([
    '.....#..................',
    '.....###................',
    '.....##.................',
    '.....##.............##..',
    '.....##...#############.',
    '.....##.........##......',
    '..#..##..#......##......',
    '..#..##.###.....##......',
    '..#..###........##......',
    '..#..##.........##......',
    '.##..##.........##......',
    '.##..##.........##......',
    '.#...##.........##......',
    '.....##.........##......',
    '.....##.........##......',
    '.....##.........##......',
    '....##.#........##......',
    '....##.##.......##......',
    '....#...##......##......',
    '...##...#.......##......',
    '...#............##......',
    '..#.........######......',
    '.#............###.......',
    '#..............#........',
  ]);
  expect(PanelFontUtil.resolveString('燈é')).toHaveLength(144);
  await PanelFontUtil.downloadZK();
  expect(files.download).toHaveBeenCalledTimes(2);
});

test.each([
  ['啊', [176, 161]], ['灯', [181, 198]], ['、', [161, 162]], ['齄', [247, 254]], ['燈', []], ['é', [168, 166]], ['\ud83d', []],
])('GB2312 has %s at %j', (character, code) => expect(PanelFontUtil.getByteCode(character)).toEqual(code));
