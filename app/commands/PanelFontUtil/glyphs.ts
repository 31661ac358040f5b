import { setBit } from '../../mesh/BleUtil/bytes';
import { chineseGlyph, downloadZK } from './chineseFont';
import { letters } from './letters.generated';

const SIZE = 24;

type IsLit = (row: number, column: number) => number;

export { setBit };

function dotsOf(character: string): IsLit {
  const letter = letters[character];
  if (letter) return (row, column) => (letter[row] >> column) & 1;
  const chinese = chineseGlyph(character);
  return (row, column) => (chinese ? (chinese[3 * row + (column >> 3)] >> (7 - (column % 8))) & 1 : 0);
}

/** 24 columns of three bytes. The lowest bit of a column's first byte is the bottom dot. */
function columnsOf(isLit: IsLit): number[] {
  return Array.from({ length: 3 * SIZE }, (_, index) => {
    const bottom = SIZE - 1 - 8 * (index % 3);
    let byte = 0;
    for (let bit = 0; bit < 8; bit++) if (isLit(bottom - bit, Math.floor(index / 3))) byte = setBit(byte, bit);
    return byte;
  });
}

/** One glyph for each UTF-16 code unit; blank for a character that no font has. */
export function resolveString(text: string): number[] {
  return text.split('').flatMap(character => columnsOf(dotsOf(character)));
}

/** Letters and digits come with the app. Resolves with false if the text needs the Chinese font and it can't be loaded. */
export async function isReadyFor(text: string): Promise<boolean> {
  return /^[\x20-\x7e]*$/.test(text) || downloadZK();
}
