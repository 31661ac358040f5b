import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { RouteName } from '../../app/core/routes';
import { comeHome, Person } from '../../e2e/app';
import { closeDialog, leaveDialogs, pages, visit } from '../../e2e/pages';
import { PageActions, states, type State } from './states';

const folder = join(__dirname, '../../pictures');
const variants = ['en-US', 'zh-CN'].flatMap(locale => [390, 320].map(width => ({ locale, width })));
const wanted = process.env.AREA;
const names = [...new Set([...Object.keys(pages), ...Object.keys(states)])];
const paramsOf = (area: string, route: RouteName) => [pages[area], ...Object.values(pages)].map(rows => rows?.[route]).find(params => params) ?? (() => ({}));

/** One picture for each page of an area, then for each of its other states. */
const areas = names.filter(area => !wanted || area === wanted).map(area => [area, [
  ...(Object.keys(pages[area] ?? {}) as RouteName[]).map((route): [string, State] => [route, { route }]),
  ...Object.entries(states[area] ?? {}),
].map(([name, state]) => ({ name, params: paramsOf(area, state.route), ...state }))] as const);

test('pictures', async () => {
  if (!areas.length) throw new Error(`No area ${wanted}. There are: ${names.join(', ')}`);
  mkdirSync(folder, { recursive: true });
  const first = await comeHome();
  const storageState = await first.context.storageState({ indexedDB: true });
  const fileOf = (name: string, { locale, width }: (typeof variants)[number]) => join(folder, `${name}-${locale}-${width}.png`);

  await Promise.all(variants.map(async (variant, phone) => {
    const context = await first.context.browser()!.newContext({ storageState, colorScheme: null, locale: variant.locale, viewport: { width: variant.width, height: 844 } });
    context.setDefaultTimeout(30_000);
    const person = new Person(await context.newPage(), context, first.running);
    await person.open();
    await closeDialog(person);
    const hand = new PageActions(person, variant.locale, phone);
    for (const { name, route, params, touch, isWithin } of areas.flatMap(([, rows]) => rows)) {
      await visit(person, route, params, async () => {
        await touch?.(hand);
        await person.page.waitForTimeout(500);
        await person.page.screenshot({ path: fileOf(name, variant) });
        await leaveDialogs(person);
        if (isWithin) await person.page.keyboard.press('Escape');
      }).catch(async (error: Error) => {
        console.error(name, variant.locale, variant.width, error.message);
        await person.open();
        await closeDialog(person);
      });
    }
    await context.close();
  }));

  const sheet = await first.context.newPage();
  await sheet.setViewportSize({ width: 1480, height: 800 });
  for (const [area, rows] of areas) {
    const pictureOf = (name: string) => variants.map(variant => {
      try {
        return `<img width="${variant.width}" src="data:image/png;base64,${readFileSync(fileOf(name, variant), 'base64')}">`;
      } catch {
        return `${variant.locale} ${variant.width}: none`;
      }
    }).join(' ');
    await sheet.setContent(`<body style="font: 20px sans-serif">${rows.map(({ name }) => `<h3>${name}</h3>${pictureOf(name)}`).join('')}`);
    const path = join(folder, `${area}.png`);
    writeFileSync(path, await sheet.screenshot({ fullPage: true, timeout: 60_000 }));
    process.stdout.write(`${path}\n`);
  }
});
