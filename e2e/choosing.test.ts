import { homeFromSeed } from '../sim/data/homes';
import { comeHome, until, type Person } from './app';

test('rooms and devices are put on the home tab and taken off it; what the server refuses is not there', async () => {
  const person = await comeHome();
  const { cloud, installation } = person.running;
  const home = cloud.home('lakeside')!;
  const isPinned = (name: string) => [...home.groups, ...home.units].some(record => record.name === name && record.quick);
  const { groupId } = home.groups.find(({ name }) => name === 'Study')!;
  installation.faults.push({ route: `PUT /api-home/v5/homes/lakeside/groups/groupId/${groupId}$`, kind: 'error', value: 'Too many shortcuts' });

  await person.tap('Add shortcuts');
  for (const name of ['Ceiling', 'Kitchen', 'Study', 'Desk lamp']) await person.tap(name, 'checkbox');
  await person.tap('Curtain', 'tab');
  await person.tap('Roller blind', 'checkbox');
  await person.tap('Confirm');
  await person.sees('Too many shortcuts');
  await person.find('Study', 'switch').waitFor({ state: 'detached' });
  await until(() => isPinned('Kitchen') && isPinned('Desk lamp') && isPinned('Roller blind') && !isPinned('Ceiling'), 'the server has them');
  await person.reload();
  for (const name of ['Kitchen', 'Desk lamp']) await person.find(name, 'switch').waitFor();
  expect([await person.find('Study', 'switch').count(), await person.find('Ceiling', 'switch').count()]).toEqual([0, 0]);
});

test('in a large home, what is chosen is found by typing, one after another', async () => {
  const person = await comeHome({ homes: [homeFromSeed(7, 60)] });
  const { page, running: { cloud } } = person;
  const { units } = cloud.home('home-7')!;
  const pinned = () => units.filter(({ quick }) => quick).map(({ name }) => name);
  const chosen = units.filter(({ appearanceType, quick }) => appearanceType === 'light' && !quick).slice(-2).map(({ name }) => name);
  const expected = [...pinned(), ...chosen];
  await person.tap('Add shortcuts');
  await person.tap('Search', 'textbox');
  for (const name of chosen) {
    await page.keyboard.type(name, { delay: 20 });
    await person.tap(name, 'checkbox');
    await person.tap('Delete, Search');
  }
  await page.keyboard.type('cellar');
  await person.sees('No data');
  await person.tap('Confirm');
  await until(() => pinned().length === expected.length, 'the server has them');
  expect(pinned()).toEqual(expected);
});

const HOLD_MS = 700;

const sceneOf = ({ running }: Person, name: string) => running.cloud.home('lakeside')!.scenes.find(scene => scene.name === name);
const keeps = ({ running }: Person, name: string, sceneId: number) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).some(({ state }) => state.name === name && state.units.some(({ scenes }) => scenes[sceneId]));

test('a new scene gets its devices; one that is taken out again forgets it', async () => {
  const person = await comeHome();
  const { page } = person;
  await person.tap('Add a scene');
  await page.getByRole('textbox').first().fill('Dinner');
  await person.tap('Next Step');
  await person.tap('Study', 'checkbox');
  await person.tap('Curtain', 'tab');
  await person.tap('Terrace shutter', 'checkbox');
  await person.tap('Confirm');
  await person.tap('Done');
  await until(() => sceneOf(person, 'Dinner')!.items.length === 7, 'all of them are stored');
  const { sceneId } = sceneOf(person, 'Dinner')!;

  await person.tap('My Scene');
  await page.getByRole('heading', { name: 'Music scene' }).waitFor();
  await page.getByRole('button', { name: 'Dinner', exact: true }).first().click({ delay: HOLD_MS });
  await person.tap('Edit', 'menuitem');
  await person.tap('Add / Delete');
  await person.tap('Desk lamp', 'checkbox');
  await person.tap('Curtain', 'tab');
  await person.tap('Terrace shutter', 'checkbox');
  await person.tap('Confirm');
  await until(() => sceneOf(person, 'Dinner')!.items.length === 4, 'the server knows');
  expect(['Desk lamp', 'Terrace shutter', 'Bookcase'].map(name => keeps(person, name, sceneId))).toEqual([false, false, true]);
});
