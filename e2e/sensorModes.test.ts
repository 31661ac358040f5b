import { boxOf, comeHome, until, waitForValue } from './app';

const SENSOR = 'C8:2B:03:E9:00:19';
const LAMP = 'C8:2B:03:E9:00:18';
const HALF = 32750;
/** Time until a new page has slid in. */
const SLIDE_MS = 400;
const THUMB = 20;

test('in its new mode, a sensor lights a lamp at half level when somebody comes, and then switches it off', async () => {
  const person = await comeHome({ secondMs: 50 });
  const { page, context, running: { world, cloud } } = person;
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ longitude: 8, latitude: 50 });
  await person.openRoute('EditSensorNone', {
    btAddr: SENSOR, unitIndex: 0, pid: 6, cid: 32771, roomId: 69, version: '61730 2.4', data: [], constantIllumination: [], isNormalMode: false,
  });
  await person.tap('Unmanned mode');
  await person.find('Mode of existence', 'radio').dblclick();
  await person.tap('Someone detected');
  await person.tap('Hallway lamp', 'checkbox');
  await person.tap('Next Step');
  await page.waitForTimeout(SLIDE_MS);
  const { x, y, width, height } = await boxOf(person.find('Hallway lamp', 'slider'));
  await page.mouse.move(x + THUMB / 2, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + height / 2, { steps: 5 });
  await page.mouse.up();
  await person.tap('Done');
  await person.tap('Auto off, Never');
  await person.tap('60s', 'radio');
  await person.tap('Done');
  await person.find('Auto off, 60s').waitFor();
  await person.tap('Done');
  await person.sees('Successful operation');
  await person.find('Auto off, 60s').waitFor({ state: 'detached' });
  // The pages of the former mode and of the choice have closed, too.
  await waitForValue(() => person.frontRoute(), 'Main');
  const records = () => cloud.home('lakeside')!.sensors.filter(({ bdAddr }) => bdAddr === SENSOR);
  await until(() => records()[0]?.destBdAddr === LAMP, 'the home knows it');
  expect(records()).toEqual([expect.objectContaining({ sensorMode: 'exists', step1Time: 60, level: 50, isLevel: true })]);

  const lamp = world.device(LAMP).units[0];
  lamp.turn(false);
  world.device(SENSOR).walkPast();
  expect(lamp.state.level).toBe(HALF);
  await until(() => !lamp.isOn, 'the lamp is off again');
});
