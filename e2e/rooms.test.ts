import { comeHome, until, type Person } from './app';

const roomsOf = ({ running }: Person) => running.cloud.home('lakeside')!.groups;
const inCloud = (person: Person, name: string) => roomsOf(person).filter(group => group.name === name).map(({ groupId }) => groupId).sort((a, b) => a - b);

async function openRooms(person: Person): Promise<void> {
  await person.tap('Light', 'tab');
  await person.page.getByRole('button', { name: 'All devices' }).or(person.page.getByRole('button', { name: 'Living room' })).first().click();
  await person.tap('Room management');
  await person.find('Add room').waitFor();
}

const menuOf = (person: Person, name: string) => person.find(name).click({ delay: 700 });

test('rooms are added, renamed, put in order and deleted', async () => {
  const person = await comeHome();
  await openRooms(person);
  await person.tap('Add room');
  await person.page.getByRole('textbox').fill('Attic');
  await person.tap('Confirm');
  await person.find('Attic').waitFor();
  const ids = inCloud(person, 'Attic');
  expect(ids).toEqual([ids[0], ids[0] + 32, ids[0] + 64]);
  await menuOf(person, 'Attic');
  await person.tap('Rename', 'menuitem');
  await person.page.getByRole('textbox').fill('Loft');
  await person.tap('Confirm');
  await person.sees('Successful modified');
  expect(inCloud(person, 'Loft')).toEqual(ids);
  await menuOf(person, 'Loft');
  await person.tap('Sort', 'menuitem');
  await person.tap('Done');
  await person.sees('Successful operation');
  await menuOf(person, 'Living room');
  await person.tap('Delete', 'menuitem');
  await person.tap('Confirm');
  await person.sees('Please delete other types of device before deleting the room');
  await person.tap('Confirm');
  await menuOf(person, 'Loft');
  await person.tap('Delete', 'menuitem');
  await person.tap('Confirm');
  await person.sees('Successful deleted');
  await until(() => !inCloud(person, 'Loft').length, 'all its faces are gone');
});
