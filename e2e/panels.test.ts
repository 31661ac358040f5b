import { waitForValue, boxOf, comeHome, newPerson, until, type Person } from './app';

const SWITCH = 'C8:2B:03:E9:00:0D';

/** The cloud's record of the panel itself, without its loads. */
function recordOf({ running }: Person) {
  const { units, unitGroups } = running.cloud.home('lakeside')!;
  const { unit, name, attr } = units.find(({ bdAddr, appearanceType }) => bdAddr === SWITCH && appearanceType === 'switch')!;
  return { name, panel: attr.panel, groups: unitGroups.filter(link => link.bdAddr === SWITCH && link.unit === unit).map(({ groupId }) => groupId) };
}

async function showRoom(person: Person, from: string, to: string): Promise<void> {
  await person.tap(from);
  await person.tap(to, 'radio');
}

test('a panel gets a name, another room and its light for the night, and shows them when it is opened again', async () => {
  const person = await comeHome();
  const { page } = person;
  const panel = person.running.world.device(SWITCH);
  const turn = (wheel: string, to: string) => person.find(wheel, 'radiogroup').getByRole('radio', { name: to }).click();
  await person.tap('Light', 'tab');
  await showRoom(person, 'Living room', 'Kitchen');
  await person.tap('Kitchen switch');

  await page.getByLabel('Panel name', { exact: true }).fill('By the stove');
  await person.tap('Room, Kitchen');
  await person.tap('Study', 'radio');
  await person.tap('Done');
  const slider = person.find('Back light brightness(%)', 'slider');
  // Waits until the page has slid back.
  await slider.hover();
  const { x, y, width, height } = await boxOf(slider);
  await page.mouse.move(x + width - 10, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + height / 2, { steps: 5 });
  await page.mouse.up();
  await until(() => (panel.state.settings.panel as { backlight: number } | undefined)?.backlight === 50 * 655, 'the panel is half as bright at once');
  await person.tap('Back light duration(s), All day');
  await person.tap('Customize', 'radio');
  await turn('Starting time, Hour', '22');
  await turn('End Time, Hour', '06');
  await person.tap('Confirm');
  await person.tap('Save');

  const night = { bgLevel: 50, bgStartHour: 22, bgStartMinute: 0, bgEndHour: 6, bgEndMinute: 0 };
  await until(() => recordOf(person).groups.includes(4), 'the cloud has its room');
  expect(recordOf(person)).toEqual({ name: 'By the stove', panel: night, groups: [0, 4] });
  expect([panel.state.name, panel.state.settings.backlightHours]).toEqual(['By the stove', { startHour: 22, startMinute: 0, endHour: 6, endMinute: 0 }]);

  await showRoom(person, 'Kitchen', 'Study');
  // Though the list of the other room was scrolled down.
  await waitForValue(async () => (await boxOf(person.find('Desk lamp', 'switch'))).y > (await boxOf(person.find('Full control', 'switch'))).y, true);
  await person.tap('By the stove');
  await person.find('Room, Study').waitFor();
  await person.find('Back light duration(s), 22:00--06:00').waitFor();
  await page.locator('[role=slider][aria-valuenow="50"]').waitFor();
  await waitForValue(() => page.getByLabel('Panel name', { exact: true }).inputValue(), 'By the stove');
});

test('a dead panel is replaced by another one, which gets its room and scenes and the functions of its keys', async () => {
  const person = await newPerson();
  const { world, cloud } = person.running;
  const home = cloud.home('lakeside')!;
  const { items = [], sceneId } = home.scenes.find(({ name }) => name === 'Evening')!;
  items.push({ ...items[0], bdAddr: SWITCH, unit: 1, name: 'Kitchen switch 2' });
  world.device(SWITCH).isOffline = true;
  const found = world.unpack({ btAddr: 'C8:2B:00:00:00:77', name: '', model: 'twoLoadSwitch', room: 0, groups: [] });
  const { btAddr: physicalBdAddr } = found;
  await person.comeHome();
  await person.tap('Light', 'tab');
  await showRoom(person, 'Living room', 'Kitchen');
  await person.tap('Kitchen switch');
  await person.tap('Configuration migration');
  await person.tap('Confirm');
  await person.tap(physicalBdAddr, 'radio');
  await person.tap('Confirm');
  await person.sees('Successful operation', 20_000);

  // The open page notices that the panel can be set again.
  await person.seesNoMore('Configuration migration');
  await person.find('Back light duration(s), All day').waitFor();
  expect([found.btAddr, found.state.name, found.units.map(({ state }) => state.groups), Object.keys(found.units[1].state.scenes)]).toEqual([
    SWITCH, 'Kitchen switch', [[0, 2], [0, 2]], [String(sceneId)],
  ]);
  expect(home.devices.find(({ bdAddr }) => bdAddr === SWITCH)).toMatchObject({ physicalBdAddr });
  await person.tap('Back');
  const [load] = found.units;
  const wasOn = load.isOn;
  found.press(0);
  found.release(0);
  await until(() => load.isOn !== wasOn, 'its first key switches its first load');
  await person.page.locator(`[role=switch][aria-label="Kitchen switch 1"][aria-checked=${!wasOn}]`).waitFor();
});
