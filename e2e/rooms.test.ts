import { waitForValue, comeHome, newPerson, until, type Person } from './app';

const home = ({ running }: Person) => running.cloud.home('lakeside')!;
const facesOf = (person: Person, name: string) => home(person).groups.filter(group => group.name === name).map(({ groupId }) => groupId).sort((a, b) => a - b);

/** From the lights tab, whose title names the room that is shown. */
async function openRooms(person: Person, shown: string): Promise<void> {
  await person.tap('Light', 'tab');
  await person.tap(shown);
  await person.tap('Room management');
  await person.find('Add room').waitFor();
}

async function choose(person: Person, room: string, action: string): Promise<void> {
  await person.find(room).click({ delay: 700 });
  await person.tap(action, 'menuitem');
}

async function type(person: Person, name: string): Promise<void> {
  await person.page.getByRole('textbox').fill(name);
  await person.tap('Confirm');
}

test('rooms are added, renamed, put in order and deleted, and stay so', async () => {
  const person = await comeHome();
  await openRooms(person, 'Living room');
  await person.tap('Add room');
  await type(person, 'Attic');
  await person.find('Attic').waitFor();
  await until(() => facesOf(person, 'Attic').length === 3, 'it is there for lights, curtains and sensors');
  const [id] = facesOf(person, 'Attic');
  await choose(person, 'Attic', 'Rename');
  await type(person, 'Loft');
  await person.sees('Successful modified');
  expect(facesOf(person, 'Loft')).toEqual([id, id + 32, id + 64]);

  await choose(person, 'Loft', 'Sort');
  const handle = (await person.page.getByRole('listitem', { name: 'Loft' }).getByTestId('handle').boundingBox())!;
  await person.page.mouse.move(handle.x + 30, handle.y + 20);
  await person.page.mouse.down();
  await person.page.mouse.move(handle.x + 30, 60, { steps: 10 });
  await person.page.mouse.up();
  await person.tap('Done');
  await person.sees('Successful operation');
  await person.tap('Back');
  await person.reload();
  await person.tap('Light', 'tab');
  await person.tap('Loft');
  await waitForValue(() => person.page.getByRole('radio').allInnerTexts(), ['Loft', 'Living room', 'Kitchen', 'Bedroom', 'Study', 'Hallway', 'All devices']);

  await person.tap('Room management');
  await choose(person, 'Living room', 'Delete');
  await person.tap('Confirm');
  await person.sees('Please delete other types of device before deleting the room');
  await person.tap('Confirm');
  await choose(person, 'Loft', 'Delete');
  await person.tap('Confirm');
  await person.sees('Successful deleted');
  expect(facesOf(person, 'Loft')).toEqual([]);
});

test('lamps are brought into a room; the one that stays silent is named', async () => {
  const person = await comeHome();
  await openRooms(person, 'Living room');
  await person.tap('Kitchen');
  await person.tap('Desk lamp', 'checkbox');
  await person.tap('Bookcase', 'checkbox');
  const addressOf = (name: string) => home(person).devices.find(device => device.name === name)!.bdAddr;
  person.running.world.device(addressOf('Bookcase')).isSilent = true;
  await person.tap('Confirm');
  await person.sees('Config failed', 15_000);
  const dialog = person.page.getByRole('dialog');
  expect([await dialog.getByText('Bookcase').count(), await dialog.getByText('Desk lamp').count()]).toEqual([1, 0]);
  await person.tap('Cancel');
  const lamp = addressOf('Desk lamp');
  const roomsOf = () => home(person).unitGroups.filter(({ bdAddr }) => bdAddr === lamp).map(({ groupId }) => groupId);
  await until(() => roomsOf().join() === '0,2', 'the cloud knows where it is');
});

test('rooms of the virtual experience reach neither mesh nor cloud', async () => {
  const person = await newPerson();
  await person.tryVirtually();
  const before = [person.loggedRequests('cloud').length, person.loggedRequests('bridge').length];
  await openRooms(person, 'Living room');
  await person.tap('Add room');
  await type(person, 'Attic');
  await person.tap('Attic');
  await person.tap('Light1', 'checkbox');
  await person.tap('Confirm');
  await person.tap('Back');
  await person.tap('Living room');
  await person.tap('Attic', 'radio');
  await person.find('Light1', 'switch').waitFor();
  expect([person.loggedRequests('cloud').length, person.loggedRequests('bridge').length]).toEqual(before);
});
