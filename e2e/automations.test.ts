import { comeHome, until, type Person } from './app';

const FLOOR_LAMP = 'C8:2B:03:E9:00:06';
const MINUTE_MS = 60_000;
const DAY_S = 86_400;

const twoDigits = (value: number) => String(value).padStart(2, '0');
const turn = (person: Person, wheel: string, value: number) => person.page.getByRole('radiogroup', { name: wheel }).getByRole('radio', { name: twoDigits(value) }).click();
const isOn = async (person: Person, name: string) => (await person.find(name, 'switch').getAttribute('aria-checked')) === 'true';

test('a timer runs its lamp once, starts a scene instead, and is deleted from afar once the gateway agrees', async () => {
  const person = await comeHome();
  const { installation, lan, world } = person.running;
  const gateway = lan.gateways.get('lakeside')!;
  const { scenes } = gateway.services;
  const [lamp] = world.device(FLOOR_LAMP).units;
  const soon = new Date(new Date().setSeconds(0, 0) + 5 * MINUTE_MS);

  await person.tap('Mine', 'tab');
  await person.tap('Automation scene');
  await person.tap('Add automation scene');
  await person.tap('Repeat');
  await person.tap('Once', 'radio');
  await person.tap('Done');
  await turn(person, 'Hour', soon.getHours());
  // This leaves the wheel as it is.
  await person.page.keyboard.press('Tab');
  await turn(person, 'Min', soon.getMinutes());
  await person.tap('Next Step');
  await person.page.getByLabel('Name', { exact: true }).fill('Supper');
  await person.tap(/^Associated equipment/);
  await person.tap('Floor lamp', 'checkbox');
  await person.tap('Confirm');
  if (!(await isOn(person, 'Floor lamp'))) await person.tap('Floor lamp', 'switch');
  await until(() => lamp.isOn, 'the lamp shows what it shall do');
  await person.tap('Done');
  await person.sees('1 Devices');
  await person.tap('Done');
  await person.sees(`Supper:${soon.getHours()}:${twoDigits(soon.getMinutes())}`);
  await person.sees('Floor lamp');

  lamp.turn(false);
  gateway.runTimers(soon);
  expect([lamp.isOn, await isOn(person, 'Supper')]).toEqual([true, true]);
  const [timer] = scenes.document.schedule;
  expect(timer.date).toEqual([soon.getTime() / 1000]);
  // The moment has passed.
  const past = new Date(soon.getTime() - 15 * MINUTE_MS);
  Object.assign(timer, { date: [past.getTime() / 1000], hour: past.getHours(), minute: past.getMinutes() });
  await person.page.keyboard.press('Escape');
  await person.tap('Automation scene');
  await person.page.getByRole('switch', { name: 'Supper', checked: false }).waitFor();
  await person.tap('Supper', 'switch');
  await until(() => scenes.document.schedule[0].date[0] === past.getTime() / 1000 + DAY_S, 'it runs again tomorrow');

  await person.tap('Floor lamp');
  await person.tap(/^Associated scene/);
  await person.tap('Evening', 'radio');
  await person.tap('Done');
  await person.find('Associated scene, Evening').waitFor();
  await person.tap('Done');
  await person.find('Supper', 'switch').waitFor();
  expect(scenes.document.advancedScene.find(({ id }) => id === 0)?.actions).toEqual([expect.objectContaining({ action: 'sceneAuto' })]);

  // The phone leaves the LAN.
  await person.context.route(`**://127.0.0.1:${lan.ports['9090']}/**`, request => request.abort());
  await person.tap('Associated scene, Evening');
  const remove = async () => {
    await person.tap('Delete timer');
    await person.tap('Confirm');
  };
  installation.faults.push({ route: 'POST /lan/lakeside/9090/scene/config', kind: 'error', times: 1 });
  await remove();
  await person.sees('Operation failed');
  expect(scenes.document.schedule).toHaveLength(1);
  await remove();
  await person.sees('No data');
  expect(scenes.document.schedule).toEqual([]);
});
