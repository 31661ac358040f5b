import { comeHome, until, waitForValue } from './app';

const PANEL = 'C8:2B:03:E9:00:09';
const SENSOR = 'C8:2B:03:E9:00:0E';
const FLOOR_LAMP = 'C8:2B:03:E9:00:06';
const STRIP = 'C8:2B:03:E9:00:05';
const cid = 32771;

test('a panel is locked for the night, and says so when its page is opened again', async () => {
  const person = await comeHome();
  const turn = (wheel: string, to: string) => person.find(wheel, 'radiogroup').getByRole('radio', { name: to }).click();
  await person.openRoute('LockSetting', { btAddr: PANEL });
  await person.tap('Child lock', 'switch');
  await person.tap('Effective period, All day');
  await person.tap('Customize', 'radio');
  await turn('Starting time, Hour', '22');
  await turn('End Time, Hour', '02');
  await person.tap('Confirm');
  await person.tap('Save');
  await person.sees('Successful operation');
  await person.find('Save').waitFor({ state: 'detached' });
  await person.openRoute('LockSetting', { btAddr: PANEL });
  await person.sees('22:00--02:00');
});

test('the lights of a panel take their colours', async () => {
  const person = await comeHome();
  const { settings } = person.running.world.device(PANEL).state;
  await person.openRoute('DazzlingLight', { btAddr: PANEL });
  await person.tap('R −');
  await person.sees('Successful operation');
  await person.tap('Done');
  await person.openRoute('SwitchBgColor', { btAddr: PANEL });
  await person.tap('White', 'radio');
  await person.tap('Done');
  await until(() => String((settings.keyColour as { colour: number[] } | undefined)?.colour) === '1,0', 'the keys are white');
  await person.openRoute('VQSwitchColor', { btAddr: PANEL });
  await person.tap('Backlight Color +');
  await until(() => !!settings.twoColours, 'the backlight has a hue');
  expect(settings).toMatchObject({ zoneColours: { colours: Array.from({ length: 8 }, () => [254, 255, 255]).flat() }, twoColours: { colours: [255, 255, 255, 255, 4, 0] } });
});

test('what was chosen for a silent sensor waits until it answers', async () => {
  const person = await comeHome();
  const sensor = person.running.world.device(SENSOR);
  await person.openRoute('EditSeptumSensor', { btAddr: SENSOR, pid: 163, cid });
  await person.tap('Detection range, 6.0m');
  await person.page.getByRole('textbox', { name: 'Please enter a name' }).fill('2.3');
  await person.tap('Search');
  await person.tap('2.3m', 'radio');
  await person.tap('Done');
  await person.find('Detection range, 2.3m').waitFor();

  sensor.isSilent = true;
  await person.tap('Done');
  await person.sees('Operation failed');
  sensor.isSilent = false;
  await person.tap('Done');
  await person.sees('Successful operation');
  expect(sensor.state.settings.septum).toMatchObject({ detectionRange: 230 });
});

test('a driver takes another current, and the home\'s record of the lamp follows', async () => {
  const person = await comeHome();
  await person.openRoute('CurrentSelect', { controlId: FLOOR_LAMP, index: 0, pid: 69, cid });
  await person.tap('150mA', 'radio');
  await person.tap('Done');
  await person.sees('Do you need to sync to other devices?');
  await person.tap('Next Step');
  await person.sees('Synchronize');
  const { units } = person.running.cloud.home('lakeside')!;
  await until(() => units.some(unit => unit.bdAddr === FLOOR_LAMP && unit.attr?.light?.current === 150), 'the record has the current');
});

test('a colour driver becomes one for a single white, and keeps its name and its room', async () => {
  const person = await comeHome();
  const { units } = person.running.cloud.home('lakeside')!;
  const record = () => units.find(({ bdAddr }) => bdAddr === STRIP);
  const before = record();
  await person.openRoute('ModelSelect', { tag: 'DeviceSetting', model: 45, cid, controlId: STRIP, index: 0 });
  await person.tap('Monochromatic temp', 'radio');
  await person.tap('Done');
  await person.tap('No');
  await until(() => !!record() && record() !== before, 'the home has it on record anew', 20_000);
  expect(record()).toMatchObject({ name: 'Light strip' });
  await person.tap('Light', 'tab');
  await person.find('Light strip', 'slider').waitFor();
  await waitForValue(() => person.page.getByRole('button', { name: /^(Ceiling|Light strip), Enter the color/ }).count(), 1);
});
