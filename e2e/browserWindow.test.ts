import { newPerson, Person } from './app';

test('on a wide window nothing stands beside the phone', async () => {
  const person = await newPerson({ viewport: { width: 1280, height: 800 } });
  const beside = () => person.page.screenshot({ clip: { x: 0, y: 0, width: 400, height: 800 } });
  await person.open();
  await person.tap('Agree and use');
  await person.find('Log in').waitFor();
  const before = await beside();
  await person.tap('Log in');
  await person.page.getByLabel('Password', { exact: true }).last().waitFor();
  // The page has slid in.
  await person.page.waitForTimeout(600);
  expect((await beside()).equals(before)).toBe(true);
});

test("in a phone's browser the app is as high as the window", async () => {
  const { context, running } = await newPerson();
  const phone = await context.browser()!.newContext({ viewport: { width: 390, height: 844 }, locale: 'en-US', isMobile: true, hasTouch: true });
  const person = new Person(await phone.newPage(), phone, running);
  await person.tryVirtually();
  const { y, height } = (await person.page.getByRole('tab', { name: 'Home', exact: true }).boundingBox())!;
  expect(y + height).toBeLessThanOrEqual(844);
  await phone.close();
});
