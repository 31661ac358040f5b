import { qxLevel2Percent } from '../app/mesh/BleUtil/levels';
import { boxOf, comeHome, until, type Person } from './app';

/** Time until a new page has slid in. */
const SLIDE_MS = 400;

const home = ({ running }: Person) => running.cloud.home('lakeside')!;
const roomsOf = (person: Person, btAddr: string) => home(person).unitGroups.filter(({ bdAddr }) => bdAddr === btAddr).map(({ groupId }) => groupId).sort((a, b) => a - b);

async function add(person: Person, kind: string, btAddr: string, name: string, room?: string): Promise<void> {
  await person.page.getByRole('button', { name: 'Add device' }).last().click();
  await person.tap(kind, 'menuitem');
  await person.tap(new RegExp(btAddr), 'radio');
  await person.tap('Confirm');
  await person.page.getByRole('textbox', { name: 'Name', exact: true }).fill(name);
  if (room) await person.page.getByRole('textbox', { name: 'New Room', exact: true }).fill(room);
  await person.tap('Confirm');
  await until(() => roomsOf(person, btAddr).length === 2, `the cloud has the room of ${name}`);
}

test('curtains of a room move alone and together, and the curtains and lights tabs show the same room', async () => {
  const person = await comeHome();
  const { page } = person;
  const named = (name: string) => [...person.running.world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;
  const curtain = named('Curtain');
  const standsIn = (room: string) => page.getByRole('heading', { name: room }).last().waitFor();
  const go = async (from: string, to: string) => {
    await person.tap(from);
    await person.tap(to, 'radio');
  };
  await person.tap('Curtain', 'tab');
  await go('Living room', 'Bedroom');
  await person.tap('Light', 'tab');
  await standsIn('Bedroom');
  await go('Bedroom', 'Living room');
  await person.tap('Curtain', 'tab');
  await standsIn('Living room');

  await person.tap('Curtain, 100%');
  await until(() => curtain.units[0].isOn, 'the curtain opens');
  await person.tap('Full control, 0%');
  await until(() => !curtain.units[0].isOn, 'the curtain closes with all others');
  await person.tap('All devices', 'tab');
  await person.find('Roller blind, 100%').waitFor();

  named('Bed light').shortCircuit();
  await person.sees(/"Bedroom".*"Bed light"/);
  await person.tap('Confirm');
  await person.find('Bed light', 'switch').waitFor();
});

test('slats are turned on the page behind their curtain\'s tile, which follows the motor', async () => {
  const person = await comeHome();
  const { page, running } = person;
  const { units } = [...running.world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === 'Terrace blind')!;
  const shows = (name: string, value: number) => person.find(name, 'slider').and(page.locator(`[aria-valuenow="${value}"]`)).waitFor();
  await person.tap('Curtain', 'tab');
  await person.tap('Terrace blind, Angle');
  await shows('Angle', 0);
  await page.waitForTimeout(SLIDE_MS);
  const { x, y, width, height } = await boxOf(person.find('Angle', 'slider'));
  await page.mouse.move(x + 10, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width, y + height / 2, { steps: 10 });
  expect(person.loggedRequests('bridge', 'levelSet')).toEqual([]);
  await page.mouse.up();
  await shows('Angle', 180);
  await until(() => units[1].state.level === 65535, 'the slats turn');
  expect([person.loggedRequests('bridge', 'levelSet').length, units[0].isOn]).toEqual([1, false]);

  units[1].changeByHand({ level: 50 * 655 });
  units[0].changeByHand({ level: 40 * 655 });
  await shows('Angle', 90);
  await shows('Percent', 40);
  await page.keyboard.press('Escape');

  await person.tap('Terrace blind, 100%');
  await until(() => units[0].state.level > 60 * 655, 'the blind is on its way');
  await person.tap('Terrace blind, Pause');
  const position = person.find('Terrace blind', 'slider');
  await position.and(page.locator('[aria-valuenow="100"]')).waitFor({ state: 'detached' });
  expect(Number(await position.getAttribute('aria-valuenow'))).toBe(qxLevel2Percent(units[0].state.level));
});

test('a new curtain\'s room shows on all tabs, and new sensors are listed, even sleeping ones', async () => {
  const person = await comeHome();
  const { world } = person.running;
  const [curtain, motion, battery] = ([['70', 'curtain'], ['71', 'motionSensor'], ['72', 'batterySensor']] as const)
    .map(([end, model]) => world.unpack({ btAddr: `C8:2B:00:00:00:${end}`, name: '', model, room: 0, groups: [] }));
  await person.tap('Curtain', 'tab');
  await add(person, 'Curtain', curtain.btAddr, 'Drapes', 'Kitchenette');
  const ids = home(person).groups.filter(({ name }) => name === 'Kitchenette').map(({ groupId }) => groupId).sort((a, b) => a - b);
  expect([ids.map(id => id - ids[0]), roomsOf(person, curtain.btAddr)]).toEqual([[0, 32, 64], [32, ids[1]]]);

  await person.tap('Sensor', 'tab');
  await add(person, 'Sensor', motion.btAddr, 'Hall sensor');
  await add(person, 'Sensor', battery.btAddr, 'Cellar sensor');
  await person.find('Cellar sensor').waitFor();
  await person.reload();
  await person.tap('Sensor', 'tab');
  await person.find('Hall sensor').waitFor();
  await person.find('Cellar sensor').waitFor();
  await person.tap('Curtain', 'tab');
  await person.tap('Living room');
  await person.tap('Kitchenette', 'radio');
  await person.find('Drapes, 100%').waitFor();
});
