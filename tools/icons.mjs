/**
 * Writes the shapes of the icon set that the app's pictures use into `app/images/icons.generated.ts`.
 * Run it with `npm run icons` after naming a further icon of the set in `app/images`.
 */
import { createRequire } from 'node:module';
import { writeFileSync } from 'node:fs';

const require = createRequire(import.meta.url);
const { icons, aliases } = require('@iconify-json/lucide/icons.json');
const { pictures } = require('../app/images/pictures.ts');

const used = new Set(Object.values(pictures).flatMap(({ layers }) => layers.flatMap(layer => layer.icon ?? [])));
const unknown = [...used].filter(name => !shape(name));
if (unknown.length) {
  console.error(`The icon set has no ${unknown.join(', ')}`);
  process.exit(1);
}

const lines = [...used].sort().map(name => `  '${name}': '${shape(name)}',`);
writeFileSync(new URL('../app/images/icons.generated.ts', import.meta.url), `// Written by tools/icons.mjs out of the Lucide icons; their licence stands in icons.LICENSE.
export const setIcons = {
${lines.join('\n')}
} as const;

export type SetIcon = keyof typeof setIcons;
`);
console.log(`${used.size} icons`);

function shape(name) {
  const { body } = icons[name] ?? icons[aliases[name]?.parent] ?? {};
  return body && [...body.matchAll(/<(path|circle|ellipse|rect)\b([^>]*)>/g)].map(([, tag, text]) => {
    const attributes = Object.fromEntries([...text.matchAll(/([\w-]+)="([^"]*)"/g)].map(([, key, value]) => [key, value]));
    return tag === 'path' ? absoluteStart(attributes.d) : outline(tag, attributes);
  }).join('');
}

/** Makes the first "m" absolute. It counts from the corner, but after another path it would count from that path's end. */
function absoluteStart(d) {
  return d.replace(/^m\s*(-?\d*\.?\d+)[ ,]?(-?\d*\.?\d+)\s*(.?)/, (_, x, y, next) => `M${x} ${y}${/[-.\d]/.test(next) ? 'l' : ''}${next}`);
}

/** Every shape becomes path data, so that an icon is drawn as one path. */
function outline(tag, attributes) {
  const number = (key, otherwise = 0) => Number(attributes[key] ?? otherwise);
  if (tag === 'rect') {
    const [x, y, width, height] = ['x', 'y', 'width', 'height'].map(key => number(key));
    const rx = number('rx', attributes.ry);
    const corner = (dx, dy) => (rx ? `a${rx} ${rx} 0 0 1 ${dx} ${dy}` : '');
    return `M${x + rx} ${y}h${width - 2 * rx}${corner(rx, rx)}v${height - 2 * rx}${corner(-rx, rx)}h${2 * rx - width}${corner(-rx, -rx)}v${2 * rx - height}${corner(rx, -rx)}z`;
  }
  const rx = number('rx', attributes.r);
  const ry = number('ry', attributes.r);
  return `M${number('cx') - rx} ${number('cy')}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0z`;
}
