import { comeHome, until } from './app';

const HOLD_MS = 900;

test('a scene is renamed and deleted on its page, on the devices, for the gateway and in the cloud', async () => {
  const person = await comeHome();
  const { cloud, lan } = person.running;
  const { page } = person;
  const names = () => cloud.home('lakeside')!.scenes.map(({ name }) => name);
  const startedByGateway = () => lan.gateways.get('lakeside')!.services.scenes.document.advancedScene.map(({ name }) => name);
  await person.tap('My Scene');
  const tile = (name: string) => page.getByRole('button', { name, exact: true }).last();
  await page.getByRole('heading', { name: 'Music scene' }).waitFor();
  await until(() => startedByGateway().includes('Evening'), 'the gateway can start every scene');

  // The gateway's partner has a scene of the same name, below.
  await page.getByRole('button', { name: 'Reading', exact: true }).nth(-2).click({ delay: HOLD_MS });
  await person.tap('Room setting', 'menuitem');
  await page.getByRole('textbox', { name: 'Scene' }).fill('Novels');
  await person.tap('Confirm');
  await until(() => names().includes('Novels') && startedByGateway().includes('Novels'), 'cloud and gateway know the new name');
  await tile('Novels').click({ delay: HOLD_MS });
  await person.tap('Delete', 'menuitem');
  person.running.installation.faults.push({ route: 'DELETE /api-home/v5/homes/lakeside/scenes', kind: 'error', value: 'Scene is locked', times: 1 });
  await person.tap('Confirm');
  await person.sees('Scene is locked');
  expect(person.reached('bridge', 'sceneDel')).toEqual([]);
  await tile('Novels').click({ delay: HOLD_MS });
  await person.tap('Delete', 'menuitem');
  await person.tap('Confirm');
  await until(() => !names().includes('Novels') && !startedByGateway().includes('Novels'), 'nobody knows it any more');
  expect(person.reached('bridge', 'sceneDel').length).toBe(1);
});
