import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { RouteName } from '../../app/core/routes';
import { comeHome, Person } from '../../e2e/app';
import { closeDialog, pages, visit } from '../../e2e/pages';
import { addChineseFont } from './chineseFont';

const folder = join(__dirname, '../../pictures');
const variants = ['en-US', 'zh-CN'].flatMap(locale => [390, 320].map(width => ({ locale, width })));
const wanted = process.env.AREA;
const areas = Object.entries(pages).filter(([area]) => !wanted || area === wanted);

test('pictures', async () => {
  if (!areas.length) throw new Error(`No area ${wanted}. There are: ${Object.keys(pages).join(', ')}`);
  mkdirSync(folder, { recursive: true });
  const first = await comeHome();
  const storageState = await first.context.storageState({ indexedDB: true });
  const fileOf = (route: string, { locale, width }: (typeof variants)[number]) => join(folder, `${route}-${locale}-${width}.png`);

  await Promise.all(variants.map(async variant => {
    const context = await first.context.browser()!.newContext({ storageState, locale: variant.locale, viewport: { width: variant.width, height: 844 } });
    const person = new Person(await context.newPage(), context, first.running);
    await person.open();
    await closeDialog(person);
    await addChineseFont(person.page);
    for (const [route, params] of areas.flatMap(([, area]) => Object.entries(area))) {
      await visit(person, route as RouteName, params, async () => {
        await person.page.waitForTimeout(500);
        await person.page.screenshot({ path: fileOf(route, variant) });
      }).catch((error: Error) => console.error(variant.locale, variant.width, error.message));
    }
    await context.close();
  }));

  const sheet = await first.context.newPage();
  await sheet.setViewportSize({ width: 1480, height: 800 });
  for (const [area, rows] of areas) {
    const pictureOf = (route: string) => variants.map(variant => {
      try {
        return `<img width="${variant.width}" src="data:image/png;base64,${readFileSync(fileOf(route, variant), 'base64')}">`;
      } catch {
        return `${variant.locale} ${variant.width}: none`;
      }
    }).join(' ');
    await sheet.setContent(`<body style="font: 20px sans-serif">${Object.keys(rows).map(route => `<h3>${route}</h3>${pictureOf(route)}`).join('')}`);
    const path = join(folder, `${area}.png`);
    writeFileSync(path, await sheet.screenshot({ fullPage: true }));
    process.stdout.write(`${path}\n`);
  }
});
