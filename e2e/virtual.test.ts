import { newPerson } from './app';

test('the virtual experience needs nobody: lamps switch, and neither mesh nor cloud hears of it', async () => {
  const person = await newPerson();
  await person.open();
  // The second click must not hit the button that was hidden behind this one.
  await person.find('Agree and use').dblclick();
  await person.tap('Virtual experience');
  await person.closePersonalVersion();
  const before = [person.loggedRequests('cloud').length, person.loggedRequests('bridge', 'onoff').length];
  await person.tap('Light', 'tab');
  const lamp = person.find('Light1', 'switch');
  await lamp.waitFor();
  const wasOn = await lamp.getAttribute('aria-checked');
  await lamp.click();
  await person.page.waitForFunction(on => document.querySelector('[role=switch][aria-label=Light1]')?.getAttribute('aria-checked') !== on, wasOn);
  expect([person.loggedRequests('cloud').length, person.loggedRequests('bridge', 'onoff').length]).toEqual(before);
});

test('in the virtual experience scenes are created and deleted without reaching cloud or mesh', async () => {
  const person = await newPerson();
  await person.tryVirtually();
  await person.tap('Add a scene');
  person.running.installation.log.length = 0;
  await person.page.getByRole('textbox').first().fill('Dinner');
  await person.tap('Next Step');
  await person.tap('Light1', 'checkbox');
  await person.tap('Confirm');
  await person.tap('Done');
  await person.tap('Dinner');
  await person.tap('My Scene');
  await person.find('Dinner').click({ delay: 900 });
  await person.tap('Delete', 'menuitem');
  await person.tap('Confirm');
  await person.find('Dinner').waitFor({ state: 'detached' });
  expect([person.loggedRequests('cloud'), person.loggedRequests('bridge')]).toEqual([[], []]);
});

test('an iPhone asks for no consent', async () => {
  const person = await newPerson();
  await person.open('/?platform=ios');
  await person.find('Virtual experience').waitFor();
  expect(await person.page.getByText('Agree and use').count()).toBe(0);
  await person.find('Homekit').waitFor();
});
