import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { newPerson } from '../../e2e/app';

const path = join(__dirname, '../../pictures/components.png');

test('components', async () => {
  mkdirSync(join(path, '..'), { recursive: true });
  const { page, context, running } = await newPerson();
  page.on('pageerror', error => console.error(error));
  await page.goto(running.installation.url);
  await page.getByRole('region').last().waitFor();
  const pictures: string[] = [];
  for (const component of await page.getByRole('region').all()) pictures.push((await component.screenshot()).toString('base64'));

  const sheet = await context.newPage();
  await sheet.setViewportSize({ width: 1640, height: 800 });
  await sheet.setContent(`<!doctype html><body style="columns: 4; column-gap: 10px">${pictures.map(picture => `<img width="390" style="display: block; margin-bottom: 10px" src="data:image/png;base64,${picture}">`).join('')}`);
  await sheet.screenshot({ path, fullPage: true });
  process.stdout.write(`${path}\n`);
});
