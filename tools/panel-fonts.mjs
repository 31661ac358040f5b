/**
 * Writes the glyphs of panels with a screen out of two free bitmap fonts:
 * letters and digits and the GB2312 characters' codes for the app, and the Chinese font file that
 * the simulated installation serves. Needs Debian's `xfonts-base` and `pcf2bdf`.
 *
 *   node tools/panel-fonts.mjs [folder of the fonts]
 */
import { execFileSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { brotliCompressSync, gunzipSync } from 'node:zlib';

const folder = process.argv[2] ?? '/usr/share/fonts/X11/misc';
const ROWS = 87;
const PER_ROW = 94;
const CHINESE_BYTES = 72;
const HEIGHT = 24;

/** Each character's rows of dots, as numbers, by its code. */
function glyphsOf(name) {
  const bdf = execFileSync('pcf2bdf', { input: gunzipSync(readFileSync(`${folder}/${name}.pcf.gz`)), maxBuffer: 1 << 26 }).toString('latin1');
  return new Map([...bdf.matchAll(/ENCODING (\d+)[\s\S]*?BITMAP\n([\s\S]*?)ENDCHAR/g)].map(([, code, rows]) => [
    Number(code), rows.trim().split('\n').map(row => parseInt(row, 16)),
  ]));
}

const header = licence => `// Written by tools/panel-fonts.mjs${licence}.\n`;
const out = path => new URL(`../${path}`, import.meta.url);

// Letters and digits, 12 dots wide in the middle of 16; the leftmost dot is the lowest bit.
const latin = glyphsOf('12x24');
const letters = [...'0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz'];
const mirrored = row => Array.from({ length: 16 }, (_, dot) => ((row >> 2 >> (15 - dot)) & 1) << dot).reduce((sum, bit) => sum + bit, 0);
const rowsOf = letter => latin.get(letter.charCodeAt(0)).slice(0, HEIGHT).map(mirrored);
writeFileSync(out('app/commands/PanelFontUtil/letters.generated.ts'), `${header('; the licence stands in fonts.LICENSE')}
/** The 24 rows of each letter, 16 dots wide; the leftmost dot is the lowest bit. */
export const letters: Record<string, readonly number[]> = {
${letters.map(letter => `  '${letter}': [${rowsOf(letter).join(', ')}],`).join('\n')}
};
`);

// Chinese: the font file and the characters in its order.
const chinese = glyphsOf('gb24st');
const file = Buffer.alloc(ROWS * PER_ROW * CHINESE_BYTES);
const decoder = new TextDecoder('gb18030');
const rows = Array.from({ length: ROWS }, (_, row) => Array.from({ length: PER_ROW }, (__, place) => {
  const glyph = chinese.get(((row + 33) << 8) + place + 33);
  if (!glyph) return ' ';
  glyph.forEach((dots, y) => file.writeUIntBE(dots, (row * PER_ROW + place) * CHINESE_BYTES + 3 * y, 3));
  return decoder.decode(Uint8Array.of(row + 161, place + 161));
}).join(''));
writeFileSync(out('sim/data/fonts/HZK24S.br'), brotliCompressSync(file));
writeFileSync(out('app/commands/PanelFontUtil/gb2312.generated.ts'), `${header('')}
/** Every character of GB2312 at its place: 94 a row, a blank where the standard has none. */
export const gb2312 = [
${rows.map(row => `  '${row.replace('　', '\\u3000')}',`).join('\n')}
].join('');
`);
console.log(`${letters.length} letters and digits, ${chinese.size} Chinese characters`);
