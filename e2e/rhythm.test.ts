import { waitForValue, boxOf, comeHome, until, type Person } from './app';

const deviceNamed = ({ running }: Person, name: string) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;

test('a lamp keeps its own rhythm, which can be copied to another lamp', async () => {
  const person = await comeHome();
  const { page, context, running } = person;
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ longitude: 8.5, latitude: 50 });
  const { btAddr } = deviceNamed(person, 'Ceiling lamp');
  const params = { controlId: btAddr, unitIndex: 0, isGroup: false };
  await person.openRoute('RhythmNew', params);

  // Drags the sunrise from its current time to 6:00, on the left.
  const { x, y, width, height } = await boxOf(person.find(/^Sunrise, Noon/, 'slider'));
  const [middleX, middleY, radius] = [x + width / 2, y + height / 2, 143];
  const sunrise = (await person.find(/^Sunrise, \d/).getAttribute('aria-label'))!.match(/(\d+):(\d+)/)!;
  const angle = (minute: number) => (2 * Math.PI * minute) / 1440;
  const at = (minute: number) => [middleX - radius * Math.sin(angle(minute)), middleY + radius * Math.cos(angle(minute))] as const;
  await page.mouse.move(...at(60 * Number(sunrise[1]) + Number(sunrise[2])));
  await page.mouse.down();
  await page.mouse.move(...at(6 * 60), { steps: 8 });
  await page.mouse.up();
  await person.find('Sunrise, 06:00').waitFor();
  // A swipe beside the handles scrolls the page.
  const touch = await context.newCDPSession(page);
  for (const up of [0, 20, 40, 60]) await touch.send('Input.dispatchTouchEvent', { type: up ? 'touchMove' : 'touchStart', touchPoints: [{ x: middleX, y: middleY + 80 - up }] });
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  expect((await boxOf(person.find(/^Sunrise, Noon/, 'slider'))).y).toBeLessThan(y);

  await person.tap('Night light, 22:02');
  await person.tap('Level +');
  await person.tap('Confirm');
  await person.tap('Rhythm switch', 'switch');
  await person.tap('Done');
  await person.sees('Do you need to sync to other devices?');
  await person.tap('No');

  expect(person.loggedRequests('bridge', 'dynamicSet').concat(person.loggedRequests('bridge', 'astroRegSet'))).toEqual(['dynamicSet', 'astroRegSet']);
  const records = () => running.cloud.home('lakeside')!.rhythms.filter(point => point.bdAddr === btAddr);
  await until(() => records().length === 6, 'the server has six points');
  expect(records().sort((a, b) => a.key - b.key).map(({ time, level }) => [time, level]).filter((_, key) => key !== 2))
    .toEqual([['06:00', 50], ['12:00', 100], ['22:00', 30], ['22:02', 6], ['05:58', 6]]);

  await person.openRoute('RhythmNew', params);
  await person.find('Sunrise, 06:00').waitFor();
  await person.sees(/Level 6%/);
  await page.getByRole('switch', { name: 'Rhythm switch', checked: true }).waitFor();

  await person.tap('Done');
  await person.tap('Next Step');
  await person.tap('Desk lamp', 'checkbox');
  await person.tap('Confirm');
  await person.seesNoMore('Rhythm sync');
  await waitForValue(() => person.frontRoute(), 'Main');
  const kept = (name: string) => deviceNamed(person, name).units[0].state.settings.rhythm;
  expect(kept('Desk lamp')).toEqual(kept('Ceiling lamp'));
});

test('a socket switches itself off on working days, until its timer is deleted', async () => {
  const person = await comeHome();
  const socket = deviceNamed(person, 'Bookcase');
  const slots = () => (socket.units[0].state.settings.schedule ?? []) as { scheduleType: number; dayOfWeek: number; hour: number; minute: number; action: number; onoff: number }[];
  const timesRead = () => person.loggedRequests('bridge', 'scheduleGet').length;
  await person.openRoute('SocketTimer', { controlId: socket.btAddr, unitIndex: 0, isGroup: false });
  await person.sees('No data');

  await person.tap('Add automation scene');
  await person.tap('Repeat');
  await person.tap('Working day', 'radio');
  await person.tap('Done');
  await person.find('Repeat, Working day').waitFor();
  for (const [wheel, value] of [['Hour', '22'], ['Min', '00']]) await person.find(wheel, 'radiogroup').getByRole('radio', { name: value }).click();
  await person.tap('Off', 'radio');
  await person.tap('Done');
  await person.find('Working day: 22:00, Off').waitFor();
  expect(slots()[0]).toMatchObject({ scheduleType: 3, dayOfWeek: 62, hour: 22, minute: 0, action: 2, onoff: 1 });

  const before = timesRead();
  await person.tap('Working day: 22:00', 'switch');
  await until(() => slots()[0].onoff === 0, 'the socket keeps it, but does not run it');
  await person.page.getByRole('switch', { name: 'Working day: 22:00', checked: false }).waitFor();

  await person.tap('Working day: 22:00, Off');
  await person.tap('Delete timer');
  await person.tap('Confirm');
  await person.sees('No data');
  expect([slots()[0].scheduleType, timesRead() - before]).toEqual([0, 2]);
});
