import { setIcons } from './icons.generated';
import { pictures } from './pictures';

const number = '-?(\\d+\\.?\\d*|\\.\\d+)[ ,]*';
const times = (count: number) => `(${number}){${count}}`;
const commands = [`[ML](${times(2)})+`, `[HV](${number})+`, `C(${times(6)})+`, `[SQ](${times(4)})+`, `T(${times(2)})+`, `A(${times(3)}[01][ ,]*[01][ ,]*${times(2)})+`, 'Z\\s*'];
const command = new RegExp(`^(${commands.join('|')})$`, 'i');

/** A phone refuses a path that a browser draws as far as it understands it. */
const isPath = (path: string) => /^M/i.test(path) && path.split(/(?=[a-z])/i).every(part => command.test(part));

test('every picture has valid SVG paths', () => {
  const unsound = Object.entries(pictures).flatMap(([name, { layers, surface }]) => {
    const paths = layers.map(({ icon, path = '' }) => (icon ? setIcons[icon] : path));
    return (surface || paths.length) && paths.every(isPath) ? [] : [name];
  });
  expect(unsound).toEqual([]);
});

test('the pictures of lamps differ between on and off, and by kind', () => {
  const kinds = ['', '_BRIGHT', '_OTC', '_RGB', '_BRIGHTG', '_JIELV', '_JIELV_G'] as const;
  const drawings = kinds.flatMap(kind => [pictures[`LAMP_ON${kind}`], pictures[`LAMP_OFF${kind}`]]);
  expect(new Set(drawings.map(picture => JSON.stringify(picture))).size).toBe(2 * kinds.length);
});
