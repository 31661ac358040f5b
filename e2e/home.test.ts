import { demoLogin } from '../sim/cloud/rest/seed';
import { waitForValue, comeHome, until, type Person } from './app';

const showsOn = (person: Person, name: string) => person.page.getByRole('switch', { name, checked: true }).waitFor();

test('a tapped scene goes to the mesh once, with its groups, and the tiles follow the lamps', async () => {
  const person = await comeHome();
  await person.tap('Evening');
  await showsOn(person, 'Ceiling lamp');
  const recalls = person.running.installation.log.filter(({ what }) => what.startsWith('sceneRecall'));
  expect(recalls).toMatchObject([{ what: 'sceneRecallWithGroups', details: [[-1, -1, -1, -1], expect.any(Number), 1, 0, 0, 0, true, [0, 1, 1, 1, 160, 1]] }]);
});

test('the user can switch to another home and back', async () => {
  const person = await comeHome();
  await person.tap('Lakeside');
  await person.tap('Hillcrest', 'radio');
  await person.find('Lounge lamp', 'switch').waitFor();
  expect(await person.find('Ceiling lamp', 'switch').count()).toBe(0);
  await person.tap('Hillcrest');
  // Otherwise the message may disappear before the test sees it.
  person.running.installation.faults.push({ route: 'GET /api-home/v5/homes/lakeside/meshs', kind: 'slow', value: 1500, times: 1 });
  await person.tap('Lakeside', 'radio');
  await person.sees('Connect to Lakeside');
  await person.sees('Joined successful');
  await person.seesNoMore('Connect to Lakeside');
  await person.tap('Ceiling lamp', 'switch');
  await showsOn(person, 'Ceiling lamp');
  expect(person.running.world.device('C8:2B:03:E9:00:02').units[0].info().onoff).toBe(1);
});

test('what others rename shows without a touch, and a tile that was deleted stays away', async () => {
  const person = await comeHome();
  const { cloud, installation } = person.running;
  const answer = await fetch(`${installation.url}/cloud/api/login/v2`, { method: 'POST', body: JSON.stringify({ name: demoLogin.account, pwd: demoLogin.password }) });
  const headers = { 'skyfern-id': answer.headers.get('skyfern-id')! };
  await until(() => person.loggedRequests('mqtt', 'subscribe server2app/homeEvent').length > 0, 'the phone hears what others change');
  await fetch(`${installation.url}/api-home/v5/homes/lakeside/groups/groupId/160`, { method: 'PUT', headers, body: '{"name":"Above the table"}' });
  await person.find('Above the table', 'switch').waitFor();

  await person.find('Ceiling lamp', 'switch').click({ delay: 700 });
  await person.tap('Confirm');
  await until(() => cloud.home('lakeside')!.units.every(({ name, quick }) => name !== 'Ceiling lamp' || !quick), 'the tile is taken off');
  await person.reload();
  await person.find('Above the table', 'switch').waitFor();
  expect(await person.find('Ceiling lamp', 'switch').count()).toBe(0);
});

test('back right after a tap closes the page that the tap has opened, and nothing else', async () => {
  const person = await comeHome();
  await person.tap('Mine', 'tab');
  for (const presses of [1, 2]) {
    // Before the page can be rendered.
    await person.find('About us').evaluate((button, times) => {
      (button as HTMLElement).click();
      for (let key = 0; key < times; key++) window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
    }, presses);
    await person.page.waitForTimeout(1000);
    await waitForValue(() => person.frontRoute(), 'Main');
  }
});
