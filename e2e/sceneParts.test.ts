import { boxOf, comeHome, until, type Person } from './app';

const HOLD_MS = 900;
/** Time until a new page has slid in. */
const SLIDE_MS = 400;

const deviceNamed = ({ running }: Person, name: string) => [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;
const levelOf = (person: Person, name: string) => Math.round(deviceNamed(person, name).state.units[0].level / 655.35);
const itemsOf = ({ running }: Person, name: string) => running.cloud.home('lakeside')!.scenes.find(scene => scene.name === name)!.items;

/** Drags the thumb to the middle. */
async function halve(person: Person, name: string): Promise<void> {
  const slider = person.find(name, 'slider');
  const level = Number(await slider.getAttribute('aria-valuenow'));
  const { x, y, width, height } = await boxOf(slider);
  const { mouse } = person.page;
  await mouse.move(x + 10 + ((width - 20) * level) / 100, y + height / 2);
  await mouse.down();
  await mouse.move(x + width / 2, y + height / 2, { steps: 5 });
  await mouse.up();
}

/** On the page of all scenes. */
async function choose(person: Person, scene: string, entry: string): Promise<void> {
  await person.page.getByRole('heading', { name: 'Music scene' }).waitFor();
  // The last button with this name belongs to a partner system.
  await person.page.getByRole('button', { name: scene, exact: true }).nth(-2).click({ delay: HOLD_MS });
  await person.tap(entry, 'menuitem');
}

async function open(person: Person, scene: string, entry: string): Promise<void> {
  await person.tap('My Scene');
  await choose(person, scene, entry);
}

test('a scene is edited on its lamps, and complete once a silent one has answered', async () => {
  const person = await comeHome();
  await open(person, 'Reading', 'Edit');
  await until(() => levelOf(person, 'Floor lamp') === 80, 'the lamps show the scene');
  const lamp = deviceNamed(person, 'Floor lamp');
  await person.find('Floor lamp', 'slider').and(person.page.locator('[aria-valuenow="80"]')).waitFor();
  await halve(person, 'Floor lamp');
  await until(() => levelOf(person, 'Floor lamp') < 60, 'the lamp follows');
  const level = levelOf(person, 'Floor lamp');
  lamp.isSilent = true;
  await person.tap('Done');
  await person.sees('Config failed', 20_000);
  await until(() => itemsOf(person, 'Reading').length === 1, 'only the other one is in the scene');
  lamp.isSilent = false;
  await person.tap('Retry');
  await until(() => itemsOf(person, 'Reading').length === 2, 'the scene is complete');
  expect(itemsOf(person, 'Reading').find(({ name }) => name === 'Floor lamp')?.level).toBe(level);
  await person.page.getByRole('heading', { name: 'Music scene' }).waitFor();
});

test('a scene is edited while its lamps stay as they are, and sets them when it is started', async () => {
  const person = await comeHome();
  await open(person, 'Evening', 'Non-real-time editing');
  await person.find('Ceiling lamp', 'slider').waitFor();
  await person.page.waitForTimeout(SLIDE_MS);
  person.running.installation.log.length = 0;
  await halve(person, 'Ceiling lamp');
  await person.tap('Light strip, Delete');
  await person.tap('Cancel');
  // Ignores `timeSet`, which the app sends automatically.
  expect(person.loggedRequests('bridge').filter(call => call !== 'timeSet')).toEqual([]);
  await person.tap('Done');
  await until(() => person.loggedRequests('bridge', 'sceneAddWithParameter').length === 3, 'each has its part');
  expect(levelOf(person, 'Ceiling lamp')).toBe(0);
  await person.find('Add shortcuts').waitFor();
  await person.tap('Evening');
  await until(() => levelOf(person, 'Ceiling lamp') === itemsOf(person, 'Evening')[0].level, 'the lamp shows what was set');
  expect(levelOf(person, 'Ceiling lamp')).not.toBe(30);
});

test('a lamp of a scene follows the daylight from then on, and says so when the scene is opened again', async () => {
  const person = await comeHome();
  const rhythm = 'Rhythm, Brightness color temp rhythm';
  await open(person, 'Evening', 'Edit');
  await person.tap(/^Ceiling lamp, Enter the color/);
  await person.tap('Rhythm, Default');
  await person.tap('Brightness color temp rhythm', 'radio');
  await person.tap('Done');
  await person.tap('No');
  await person.find(rhythm).waitFor();
  await person.tap('Back');
  await person.tap('Done');
  await until(() => deviceNamed(person, 'Ceiling lamp').state.units[0].scenes[1].functionId === 19, 'the lamp has its part');
  await choose(person, 'Evening', 'Edit');
  await person.tap(/^Ceiling lamp, Enter the color/);
  await person.find(rhythm).waitFor();
});
