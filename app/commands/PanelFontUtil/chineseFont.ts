import { joinAddress } from '../../cloud/HttpUtil/addresses';
import { log } from '../../core/log';
import { settings } from '../../core/settings';
import { files } from '../../platform/files';

/** The font file holds GB2312 in its own order, rows of 94 characters from byte 161 on. */

const FIRST = 161;
const PER_ROW = 94;
const CHARACTER_BYTES = 72;

/** The characters in the font's order, and their dots. Both are loaded for the first text that needs them. */
let characters = '';
let font: Uint8Array = new Uint8Array();
let loading: Promise<boolean> | undefined;

/** The two bytes of a character in GB2312; none for one that it lacks, and none before `downloadZK`. */
export function getByteCode(character: string): number[] {
  const index = characters.indexOf(character);
  return index < 0 || character === ' ' ? [] : [FIRST + Math.floor(index / PER_ROW), FIRST + (index % PER_ROW)];
}

/** The character's 24 rows of three bytes, the leftmost dot highest; nothing when the font does not have it. */
export function chineseGlyph(character: string): Uint8Array | undefined {
  const [first, second] = getByteCode(character);
  const start = CHARACTER_BYTES * (PER_ROW * (first - FIRST) + second - FIRST);
  const end = start + CHARACTER_BYTES;
  return end <= font.length ? font.subarray(start, end) : undefined;
}

const isFont = (bytes: Uint8Array) => bytes.length > 0 && bytes.length % CHARACTER_BYTES === 0;

async function download(name: string, path: string): Promise<void> {
  log('PanelFontUtildownload:', name);
  await files.download(joinAddress(settings.storageUrl, `Lumeno/${name}`), path, percent => log('PanelFontUtildownload:', name, percent));
}

async function loadFont(): Promise<boolean> {
  if (font.length) return true;
  const path = `${files.documents}/HZK16`;
  try {
    characters = (await import('./gb2312.generated')).gb2312;
    const kept = (await files.exists(path)) && (await files.read(path));
    if (kept && isFont(kept)) {
      font = kept;
    } else {
      await download('HZK24S', path);
      const bytes = await files.read(path);
      if (isFont(bytes)) font = bytes;
    }
  } catch (error) {
    log('PanelFontUtildownloadZK: failed', String(error));
  }
  return font.length > 0;
}

/** Loads the Chinese font, from the phone's own files if it was downloaded before. Resolves with true if it is ready. */
export function downloadZK(): Promise<boolean> {
  loading ??= loadFont().finally(() => (loading = undefined));
  return loading;
}

/** A font of letters for other tools; the app draws letters with its own. */
export async function downloadASCII(): Promise<void> {
  await download('ASC32.TXT', `${files.documents}/ASC16`).catch(error => log('PanelFontUtildownloadASCII: failed', String(error)));
}
