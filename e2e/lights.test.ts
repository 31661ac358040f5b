import { waitForValue, boxOf, comeHome, until, type Person } from './app';

const LIGHT_STRIP = 'C8:2B:03:E9:00:05';
const FLOOR_LAMP = 'C8:2B:03:E9:00:06';

async function openLights(): Promise<Person> {
  const person = await comeHome();
  await person.tap('Light', 'tab');
  await person.find('Floor lamp', 'switch').waitFor();
  return person;
}

const unitOf = (person: Person, btAddr: string) => person.running.world.device(btAddr).units[0];

const shows = (person: Person, name: string, level: number) =>
  person.page.getByRole('slider', { name, exact: true }).and(person.page.locator(`[aria-valuenow="${level}"]`)).waitFor();

/** Lamps and groups in the order of their tiles. */
const tiles = ({ page }: Person) => page.getByRole('slider').evaluateAll(all => all.map(tile => tile.getAttribute('aria-label')));

async function openMenu(person: Person, name: string, entry: string): Promise<void> {
  await person.find(name, 'switch').click({ delay: 700 });
  await person.tap(entry, 'menuitem');
}

/** Page coordinates of a level on a lamp's slider. */
async function placeOf(person: Person, name: string, level: number): Promise<{ x: number; y: number }> {
  const { x, y, width, height } = await boxOf(person.find(name, 'slider'));
  const thumb = 20;
  return { x: x + thumb / 2 + ((width - thumb) * level) / 100, y: y + height / 2 };
}

test('a lamp follows its tile, and the tile follows a lamp that is changed elsewhere', async () => {
  const person = await openLights();
  const { page } = person;
  await person.tap('Floor lamp', 'switch');
  await until(() => unitOf(person, FLOOR_LAMP).isOn, 'the lamp is lit');

  unitOf(person, FLOOR_LAMP).changeByHand({ level: 40 * 655 });
  await shows(person, 'Floor lamp', 40);

  const [from, off, to] = await Promise.all([40, 0, 80].map(level => placeOf(person, 'Floor lamp', level)));
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  await page.mouse.move(off.x, off.y, { steps: 20 });
  // Before the finger lifts.
  await page.getByRole('switch', { name: 'Floor lamp', checked: false }).waitFor();
  await page.mouse.move(to.x, to.y, { steps: 20 });
  await page.mouse.up();
  await until(() => unitOf(person, FLOOR_LAMP).state.level === 80 * 655, 'the lamp has the level on which the finger let go');
  await shows(person, 'Full control', 80);
  // The lamp's reports must not move the thumb back.
  await page.waitForTimeout(1500);
  await shows(person, 'Floor lamp', 80);

  // If the lamp doesn't answer, the tile returns to the last known level.
  person.running.world.device(FLOOR_LAMP).isSilent = true;
  await person.tap('Floor lamp', 'switch');
  await shows(person, 'Floor lamp', 0);
  await shows(person, 'Floor lamp', 80);
});

test('over a slider, a swipe down refreshes the room, a swipe up scrolls it, and one along the slider moves its thumb', async () => {
  const person = await openLights();
  await person.tap('Living room');
  await person.tap('Kitchen', 'radio');
  await person.find('Worktop 3', 'slider').waitFor();
  const touch = await person.context.newCDPSession(person.page);
  const swipe = async (name: string, dx: number, dy: number) => {
    const { x, y } = await placeOf(person, name, 20);
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
    for (let step = 1; step <= 10; step++) {
      await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x: x + (dx * step) / 10, y: y + (dy * step) / 10 }] });
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    // The room scrolls on for a moment.
    await person.page.waitForTimeout(600);
  };
  const pings = person.loggedRequests('bridge', 'pingGroup').length;
  await swipe('Worktop 3', 0, 150);
  expect(person.loggedRequests('bridge', 'pingGroup').length).toBe(pings + 1);
  const before = await placeOf(person, 'Worktop 3', 0);
  await swipe('Worktop 3', 0, -150);
  expect((await placeOf(person, 'Worktop 3', 0)).y).toBeLessThan(before.y - 50);
  expect(person.loggedRequests('bridge', 'level')).toEqual([]);
  await swipe('Worktop 3', 100, 5);
  await until(() => person.loggedRequests('bridge', 'level').length > 0, 'a level was sent');
});

test('a menu that a long press has opened stays when the finger lifts', async () => {
  const person = await openLights();
  const touch = await person.context.newCDPSession(person.page);
  // Gives it the focus, which the menu then takes before the finger lifts.
  await person.tap('Floor lamp', 'switch');
  const { x, y } = await boxOf(person.find('Floor lamp', 'switch'));
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 20, y: y + 20 }] });
  await person.find('Edit', 'menuitem').waitFor();
  await person.page.waitForTimeout(500);
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await person.page.waitForTimeout(500);
  await person.tap('Edit', 'menuitem');
});

test('closing a page with the keyboard returns the focus to the button that opened it', async () => {
  const person = await openLights();
  const { keyboard } = person.page;
  const colour = person.find(/^Light strip, /);
  const page = person.find('Color adjustment', 'slider');
  await colour.focus();
  // The second time the keys come while the page still slides in.
  for (const look of [() => page.waitFor(), () => {}]) {
    await keyboard.press('Enter');
    await look();
    await keyboard.press('Tab');
    await keyboard.press('Enter');
    await person.find('Floor lamp', 'switch').waitFor();
    await person.page.waitForFunction(name => document.activeElement?.getAttribute('aria-label') === name, await colour.getAttribute('aria-label'));
  }
  await waitForValue(() => person.frontRoute(), 'Main');
});

test('the list of all devices leads to the page of a room, whose lamps are switched, sorted and deleted there', async () => {
  const person = await openLights();
  await person.tap('Living room');
  await person.tap('All devices', 'radio');
  await person.tap('Living room');
  await person.tap('Floor lamp', 'switch');
  await until(() => unitOf(person, FLOOR_LAMP).isOn, 'the lamp is lit');
  await shows(person, 'Full control', 100);

  await openMenu(person, 'Light strip', 'Delete');
  await person.tap('Confirm');
  await person.sees('Successful deleted');
  await person.find('Light strip', 'switch').waitFor({ state: 'detached' });
  expect(person.running.cloud.home('lakeside')!.units.some(({ bdAddr }) => bdAddr === LIGHT_STRIP)).toBe(false);

  await openMenu(person, 'Floor lamp', 'Sort');
  await person.tap('Done');
  await person.sees('Successful operation');
  await person.tap('Back');
  await person.find('Kitchen').waitFor();
});

test('the page of a curtain room opens, stops and closes its curtains, one and all', async () => {
  const person = await comeHome();
  const curtain = person.running.world.device('C8:2B:03:E9:00:07').units[0];
  await person.openRoute('RoomDevice', { roomId: 33, name: 'Living room', apperanceType: 'curtain' });
  for (const name of ['Curtain', 'Full control']) {
    await person.tap(`${name}, 100%`);
    await until(() => curtain.state.level === 65535, `${name} opens`);
    const stops = person.loggedRequests('bridge', 'vendorSend').length;
    await person.tap(`${name}, Pause`);
    await until(() => person.loggedRequests('bridge', 'vendorSend').length > stops, `${name} stops`);
    await person.tap(`${name}, 0%`);
    await until(() => curtain.state.level === 0, `${name} closes`);
  }
});

test('a new order outlives the page, and sorting goes on when the server refuses it', async () => {
  const person = await openLights();
  const { running } = person;
  await waitForValue(() => tiles(person), ['Full control', 'Ceiling', 'Light strip', 'Floor lamp']);
  await openMenu(person, 'Floor lamp', 'Sort');
  await person.moveRow('Floor lamp', -2);

  running.installation.faults.push({ route: 'PUT /api-home', kind: 'error', value: 'The home is locked', times: 1 });
  await person.tap('Done');
  await person.sees('The home is locked');
  await person.tap('Done');
  await person.sees('Successful operation');
  await person.reload();
  await person.tap('Light', 'tab');
  await person.find('Floor lamp', 'switch').waitFor();
  await waitForValue(() => tiles(person), ['Full control', 'Floor lamp', 'Ceiling', 'Light strip']);
});

test('a deleted lamp leaves the home and its scenes; one that refuses keeps all it has', async () => {
  const person = await openLights();
  const home = person.running.cloud.home('lakeside')!;
  const scenesWith = (btAddr: string) => home.scenes.filter(({ items }) => items.some(item => item.bdAddr === btAddr)).length;
  const [strip, floor] = [scenesWith(LIGHT_STRIP), scenesWith(FLOOR_LAMP)];
  expect([strip, floor]).toEqual([1, 1]);

  person.running.world.device(LIGHT_STRIP).refusesDeletion = true;
  await openMenu(person, 'Light strip', 'Delete');
  await person.tap('Confirm');
  await person.sees('Delete failed, please try again');

  await openMenu(person, 'Floor lamp', 'Delete');
  await person.tap('Confirm');
  await person.sees('Successful deleted');
  await until(() => scenesWith(FLOOR_LAMP) === 0 && !home.units.some(({ bdAddr }) => bdAddr === FLOOR_LAMP), 'its records are gone');
  await waitForValue(() => tiles(person), ['Full control', 'Ceiling', 'Light strip']);
  expect([scenesWith(LIGHT_STRIP), home.units.some(({ bdAddr }) => bdAddr === LIGHT_STRIP)]).toEqual([1, true]);
});

test('a short circuit alerts on the home and lights tabs, and leads to the lamp, which is marked for a while', async () => {
  const person = await openLights();
  const lamp = person.running.world.device(FLOOR_LAMP);
  await person.page.clock.install();
  const goTo = async (room: string) => {
    await person.tap('Living room');
    await person.tap(room, 'radio');
  };
  for (const goAway of [() => goTo('Kitchen'), () => person.tap('Home', 'tab'), () => goTo('All devices').then(() => person.tap('Kitchen'))]) {
    await goAway();
    lamp.shortCircuit();
    await person.sees(/"Living room"----"Floor lamp"/);
    await person.tap('Confirm');
    await person.sees(/Short circuit or over power/);
    await person.find('Floor lamp', 'slider').waitFor();
    await person.page.clock.runFor(30_000);
    await person.seesNoMore(/Short circuit or over power/);
  }
});
