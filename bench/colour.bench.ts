/** @jest-environment ./e2e/environment.js */
import { newPerson } from '../e2e/app';
import { showroom } from '../sim/data/homes';
import { expectMedian } from './measure';
import { longestFrame, repeated } from './phone';

const TURNS = 5;
const STEPS = 60;

test('wheel, charts and dial follow the finger', async () => {
  const person = await newPerson({ homes: [showroom] });
  const { page, context } = person;
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 48, longitude: 11 });
  await person.comeHome();

  const open = async (name: string) => {
    const { btAddr } = showroom.meshes[0].devices.find(known => known.name === name)!;
    await person.openRoute('ColorControl', { controlId: btAddr, isGroup: false, name, router: 'Page2', item: { index: 0 } });
    await page.waitForTimeout(1000);
  };
  /** Measures the longest frame while a finger drags once around the circle. */
  const measure = async (name: string) => {
    const area = person.find(name, 'slider');
    const { x, y, width, height } = (await area.boundingBox())!;
    // A dial only reacts to a drag that starts on its handle, which is its last element.
    const handle = (await area.locator('> div').last().boundingBox())!;
    const from = Math.atan2(handle.x + handle.width / 2 - x - width / 2, handle.y + handle.height / 2 - y - height / 2);
    const frames = await repeated(page, TURNS, () => longestFrame(page, async () => {
      for (let step = 0; step <= STEPS; step++) {
        const angle = from + (2 * Math.PI * step) / STEPS;
        await page.mouse.move(x + width * (0.5 + 0.44 * Math.sin(angle)), y + height * (0.5 + 0.44 * Math.cos(angle)));
        if (!step) await page.mouse.down();
        await page.waitForTimeout(16);
      }
      await page.mouse.up();
    }));
    expectMedian(`The longest frame while a finger moves over "${name}"`, frames.results, frames.atMost(32), 'ms');
  };
  await open('Daylight');
  await measure('Time');
  await open('Coordinates');
  await measure('Color adjustment');
  await person.tap('Professional Mode');
  await measure('CCT');
  await person.tap('xyY', 'radio');
  await measure('xyY');
});
