import { boxOf, comeHome, newPerson, until, type Person } from './app';

const FLOOR = 'C8:2B:03:E9:00:06';
const HOLD_MS = 700;
/** 50 %, with 655 for each percent. */
const HALF = 32750;
const CURRENT_LIMITED = 69;

const home = ({ running }: Person) => running.cloud.home('lakeside')!;
const floorLamp = ({ running }: Person) => running.world.device(FLOOR).units[0];
const record = (person: Person) => home(person).units.find(({ bdAddr }) => bdAddr === FLOOR)!;

async function openSettings(person: Person, name: string): Promise<void> {
  await person.page.getByRole('switch', { name, exact: true }).first().click({ delay: HOLD_MS });
  await person.tap('Edit', 'menuitem');
}

async function dragToHalf({ page }: Person): Promise<void> {
  const slider = page.getByRole('slider', { name: 'Max dim level' });
  // Waits until the slider no longer moves.
  await slider.hover();
  const { x, y, width, height } = await boxOf(slider);
  await page.mouse.move(x + width - 15, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + height / 2, { steps: 12 });
  await page.mouse.up();
}

/** By its label, as the tile on the page underneath has a slider, too. */
const seesHalf = ({ page }: Person) => page.locator('[role="slider"][aria-label="Max dim level"][aria-valuenow="50"]').waitFor();

test('a lamp shows its new range while it is set, and has its old one again when nothing is saved', async () => {
  const person = await comeHome();
  const lamp = floorLamp(person);
  const range = { min: 655, max: 52400 };
  lamp.keep('range', range);
  await person.tap('Light', 'tab');
  await openSettings(person, 'Floor lamp');
  await person.find('Max dim level', 'slider').waitFor();
  await person.tap('Back');
  await person.find('Floor lamp', 'switch').waitFor();
  expect(person.loggedRequests('bridge', 'lightLevelRangeSet')).toEqual([]);

  await openSettings(person, 'Floor lamp');
  await dragToHalf(person);
  await until(() => lamp.state.level === HALF, 'the lamp follows');
  await person.tap('Back');
  await until(() => lamp.state.level === 0, 'it is off, as it was');
  expect(lamp.state.settings.range).toEqual(range);
});

test('a new name and a new room are on the lamp, on the server and on the phone', async () => {
  const person = await comeHome();
  await person.tap('Light', 'tab');
  await openSettings(person, 'Floor lamp');
  await person.page.getByRole('textbox', { name: 'Name', exact: true }).fill('Reading corner');
  // A tap on a field's name puts the cursor in it.
  await person.page.getByText('New Room', { exact: true }).click();
  await person.page.keyboard.type('Library');
  await person.tap('Save');
  await until(() => home(person).groups.filter(({ name }) => name === 'Library').length === 3, 'the room has all its faces');
  const { groupId } = home(person).groups.find(({ name }) => name === 'Library')!;
  await until(() => String(floorLamp(person).state.groups) === `0,${groupId}`, 'the lamp is there');
  await until(() => String(home(person).unitGroups.filter(({ bdAddr }) => bdAddr === FLOOR).map(link => link.groupId)) === `0,${groupId}`, 'the server knows');
  expect([record(person).name, person.running.world.device(FLOOR).state.name]).toEqual(['Reading corner', 'Reading corner']);

  await person.reload();
  await person.tap('Light', 'tab');
  await person.tap(/Living room/);
  await person.tap('Library', 'radio');
  await person.find('Reading corner', 'switch').waitFor();
});

test('a driver with a limited current keeps its current and its range after repeated saves', async () => {
  const person = await newPerson();
  person.running.world.device(FLOOR).state.pid = CURRENT_LIMITED;
  record(person).pid = CURRENT_LIMITED;
  await person.comeHome();
  await person.tap('Light', 'tab');
  await openSettings(person, 'Floor lamp');
  await person.tap(/^Current, /);
  await person.tap('150mA', 'radio');
  await person.tap('Done');
  await person.tap('No');
  await person.find('Current, 150ma').waitFor();
  await dragToHalf(person);
  await person.tap('Save');
  for (let time = 0; time < 2; time++) {
    await openSettings(person, 'Floor lamp');
    await person.find('Current, 150ma').waitFor();
    await seesHalf(person);
    await person.tap('Save');
    await until(() => record(person).attr.light?.maxBrightness === 50 && record(person).attr.light?.current === 150, 'the server has both');
  }
});

test('in the virtual experience lamp settings are saved without reaching cloud or mesh', async () => {
  const person = await newPerson();
  await person.tryVirtually();
  await person.tap('Light', 'tab');
  await person.find('Light1', 'switch').waitFor();
  person.running.installation.log.length = 0;
  await openSettings(person, 'Light1');
  await person.page.getByRole('textbox', { name: 'Name', exact: true }).fill('Chandelier');
  await dragToHalf(person);
  await person.tap('Save');
  await openSettings(person, 'Chandelier');
  await seesHalf(person);
  expect([person.loggedRequests('cloud'), person.loggedRequests('bridge')]).toEqual([[], []]);
});
