import { comeHome, newPerson, until, type Person } from './app';

const HOLD_MS = 900;

async function deleteMany(person: Person, tile: ReturnType<Person['find']>, ...names: string[]): Promise<void> {
  await tile.click({ delay: HOLD_MS });
  await person.tap('Batch delete', 'menuitem');
  for (const name of names) await person.tap(name, 'checkbox');
  await person.tap('Confirm');
  await person.page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click();
}

test('of four lights that are deleted together, one that says nothing stays', async () => {
  const person = await comeHome();
  const names = ['Floor lamp', 'Desk lamp', 'Bed light', 'Light strip'];
  const devices = names.map(name => [...person.running.world.meshes.values()].flatMap(mesh => [...mesh.devices.values()]).find(({ state }) => state.name === name)!);
  const strip = devices[3];
  strip.deafTo = ['deleteDevice'];
  await person.tap('Light', 'tab');
  await deleteMany(person, person.find('Light strip', 'switch'), ...names);
  await person.sees('Delete failed, please try again (1)');
  await person.tap('Done');
  await person.find('Light', 'tab').waitFor();
  const recorded = () => devices.map(({ btAddr }) => person.running.cloud.home('lakeside')!.units.some(({ bdAddr }) => bdAddr === btAddr));
  await until(() => String(recorded()) === 'false,false,false,true', 'the server keeps only what is still there');
  await person.seesNoMore('Floor lamp');
  await person.find('Light strip', 'switch').waitFor();
});

test('in the virtual experience a curtain is deleted without reaching cloud or mesh', async () => {
  const person = await newPerson();
  await person.tryVirtually();
  await person.tap('Curtain', 'tab');
  await person.find('Curtain1').waitFor();
  person.running.installation.log.length = 0;
  await deleteMany(person, person.find('Curtain1'), 'Curtain1');
  await person.find('Curtain2').waitFor();
  await person.find('Curtain1').waitFor({ state: 'detached' });
  expect([person.loggedRequests('cloud'), person.loggedRequests('bridge')]).toEqual([[], []]);
});
