import { showroom } from '../sim/data/homes';
import { newPerson, until, waitForValue } from './app';

const NIGHT = 3;

test('a desk lamp gets another white, and motion detection at night for its up light only', async () => {
  const person = await newPerson({ homes: [showroom] });
  const { page, context, running: { world } } = person;
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ longitude: 8, latitude: 50 });
  await person.comeHome();
  const { units: [up, down] } = world.device(showroom.meshes[0].devices.find(({ name }) => name === 'Desk in steps')!.btAddr);
  await person.tap('Light', 'tab');
  await person.tap(/^Desk in steps 1, /);

  const white = person.find(/^Color temp adjustment, .*1-61/, 'textbox');
  await white.fill('50');
  await white.press('Enter');
  await person.sees('6500K');
  await person.tap('Color point 0', 'radio');
  await until(() => [up, down].every(({ state }) => state.temperature === 53520 && state.deltaUv === 32770), 'both lights have it');
  await person.tap('Down light', 'radio');
  await person.tap('Switch', 'switch');
  await until(() => up.isOn && !down.isOn, 'one light is off');

  await person.tap('Sensing');
  await person.tap('Down light', 'checkbox');
  await person.tap('Desk in steps 1(Up light), 60s');
  await person.tap('30s', 'radio');
  await person.tap('Done');
  await person.tap('Desk in steps 1(Up light), 0%');
  await person.tap('10%', 'radio');
  await person.tap('Done');
  await person.tap('Effective period, All day');
  await person.tap('Night', 'radio');
  await person.tap('Save');
  await person.sees('Successful operation');
  expect(up.state.settings).toMatchObject({ steps: { enable: 1, step1Time: 30, finalLevel: 6550 }, limits: [{ type: NIGHT }], sunTimes: expect.any(Array) });
  expect(down.state.settings).toMatchObject({ steps: { enable: 0 }, limits: [] });

  await person.tap('Sensing');
  for (const row of ['Desk in steps 1(Up light), 30s', 'Desk in steps 1(Up light), 10%', 'Effective period, Night']) await person.find(row).waitFor();
  await waitForValue(() => page.getByRole('checkbox', { name: 'Down light' }).isChecked(), false);
});
