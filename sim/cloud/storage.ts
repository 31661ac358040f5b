import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import { letters } from '../../app/commands/PanelFontUtil/letters.generated';
import type { Installation } from '../installation';

const files: Record<string, () => Buffer> = {
  HZK24S: () => brotliDecompressSync(readFileSync(join(__dirname, '..', 'data', 'fonts', 'HZK24S.br'))),
  'ASC32.TXT': () => Buffer.from(JSON.stringify(letters)),
};

/** The object storage from which the app fetches the fonts of panels. */
export function serveStorage(installation: Installation): void {
  for (const [name, read] of Object.entries(files)) {
    installation.route('storage', `/storage/Lumeno/${name}`, () => {
      const body = read();
      return { headers: { 'content-type': 'application/octet-stream', 'content-length': String(body.length) }, body };
    });
  }
}
