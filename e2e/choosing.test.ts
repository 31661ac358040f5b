import { comeHome, until, type Person } from './app';

/** A list that still moves takes no touch. */
async function tick(person: Person, name: string): Promise<void> {
  await person.find(name, 'checkbox').scrollIntoViewIfNeeded();
  await person.page.waitForTimeout(200);
  await person.tap(name, 'checkbox');
}

test('rooms and devices are put on the home tab and taken off it; what the server refuses is not there', async () => {
  const person = await comeHome();
  const { page, running: { cloud, installation } } = person;
  const home = cloud.home('lakeside')!;
  const isPinned = (name: string) => [...home.groups, ...home.units].some(record => record.name === name && record.quick);
  const { groupId } = home.groups.find(({ name }) => name === 'Study')!;
  installation.faults.push({ route: `PUT /api-home/v5/homes/lakeside/groups/groupId/${groupId}$`, kind: 'error', value: 'Too many shortcuts' });

  await person.tap('Add shortcuts');
  for (const name of ['Ceiling', 'Kitchen', 'Study', 'Desk lamp']) await tick(person, name);
  await person.tap('Curtain', 'tab');
  await person.tap('Roller blind', 'checkbox');
  await person.tap('Confirm');
  await person.sees('Too many shortcuts');
  await person.find('Study', 'switch').waitFor({ state: 'detached' });
  await until(() => isPinned('Kitchen') && isPinned('Desk lamp') && isPinned('Roller blind') && !isPinned('Ceiling'), 'the server has them');
  await page.reload();
  for (const name of ['Kitchen', 'Desk lamp']) await person.find(name, 'switch').waitFor();
  expect([await person.find('Study', 'switch').count(), await person.find('Ceiling', 'switch').count()]).toEqual([0, 0]);
});
