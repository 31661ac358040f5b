import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Page } from 'playwright-core';

const folder = dirname(require.resolve('@fontsource-variable/noto-sans-sc/index.css'));

/** Chinese letters for a browser that has none, under a name that the app's texts ask for. Latin ones stay the browser's. */
export async function addChineseFont(page: Page): Promise<void> {
  await page.route('**/files/noto-sans-sc-*', route => route.fulfill({ path: join(folder, 'files', route.request().url().split('/').at(-1)!) }));
  const faces = readFileSync(join(folder, 'index.css'), 'utf8').match(/@font-face \{[^}]*\}/g)!.filter(face => !/latin|cyrillic|vietnamese/.test(face));
  const style = { content: faces.join('\n').replaceAll('Noto Sans SC Variable', 'Segoe UI').replaceAll('./files/', '/files/') };
  // A page that is opened anew has lost them.
  page.on('load', () => void page.addStyleTag(style).catch(() => {}));
  await page.addStyleTag(style);
}
