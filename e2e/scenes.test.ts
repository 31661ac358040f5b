import { comeHome, until, waitForValue } from './app';

const HOLD_MS = 900;

test('a scene is renamed and deleted on its page, on the devices, for the gateway and in the cloud', async () => {
  const person = await comeHome();
  const { cloud, lan } = person.running;
  const { page } = person;
  const names = () => cloud.home('lakeside')!.scenes.map(({ name }) => name);
  const startedByGateway = () => lan.gateways.get('lakeside')!.services.scenes.document.advancedScene.map(({ name }) => name);
  await person.tap('My Scene');
  const tile = (name: string) => page.getByRole('button', { name, exact: true }).last();
  await page.getByRole('heading', { name: 'Music scene' }).waitFor();
  await until(() => startedByGateway().includes('Evening'), 'the gateway can start every scene');

  // The last button with this name belongs to a partner system.
  await page.getByRole('button', { name: 'Reading', exact: true }).nth(-2).click({ delay: HOLD_MS });
  await person.tap('Room setting', 'menuitem');
  await page.getByRole('textbox', { name: 'Scene' }).fill('Novels');
  await person.tap('Confirm');
  await until(() => names().includes('Novels') && startedByGateway().includes('Novels'), 'cloud and gateway know the new name');
  await tile('Novels').click({ delay: HOLD_MS });
  await person.tap('Delete', 'menuitem');
  person.running.installation.faults.push({ route: 'DELETE /api-home/v5/homes/lakeside/scenes', kind: 'error', value: 'Scene is locked', times: 1 });
  await person.tap('Confirm');
  await person.sees('Scene is locked');
  expect(person.loggedRequests('bridge', 'sceneDel')).toEqual([]);
  await tile('Novels').click({ delay: HOLD_MS });
  await person.tap('Delete', 'menuitem');
  await person.tap('Confirm');
  await until(() => !names().includes('Novels') && !startedByGateway().includes('Novels'), 'nobody knows it any more');
  expect(person.loggedRequests('bridge', 'sceneDel')).not.toEqual([]);
});

test('scenes keep the order set by the user, once the server has accepted it', async () => {
  const person = await comeHome();
  const { page } = person;
  const isBefore = async (first: string, second: string) => {
    const [one, other] = await Promise.all([first, second].map(name => page.getByRole('button', { name, exact: true }).first().boundingBox()));
    return one!.x < other!.x;
  };
  await person.tap('My Scene');
  await page.getByRole('button', { name: 'Reading', exact: true }).first().click({ delay: HOLD_MS });
  await person.tap('Sort', 'menuitem');
  await person.moveRow('Reading', -3);
  person.running.installation.faults.push({ route: 'PUT /api-home/v5/homes/lakeside/sorts', kind: 'error', value: 'The home is locked', times: 1 });
  await person.tap('Done');
  await person.sees('The home is locked');
  await person.tap('Done');
  await person.sees('Successful operation');
  await person.reload();
  await person.find('Reading').waitFor();
  await waitForValue(() => isBefore('Reading', 'Evening'), true);
});

test('a running gateway scene is stopped over the mesh if the gateway can\'t be reached directly', async () => {
  const person = await comeHome();
  const { lan } = person.running;
  const { scenes } = lan.gateways.get('lakeside')!.services;
  const action = { time: 0, type: 'group', target: '1', action: 'level', parameter: [65535], transitionTime: 0 };
  const aurora = { id: 10000, name: 'Aurora', icon: 3, actionLoopCounter: 2147483647, actionRoundEndTime: 5000, actions: [action] };
  scenes.document = { advancedScene: [aurora], schedule: [], devices: [] };
  await person.tap('My Scene');
  await person.tap('Aurora');
  await person.sees('Successful operation');
  expect(scenes.running).toEqual([{ id: 10000 }]);

  await person.context.route(`**://127.0.0.1:${lan.ports['9090']}/**`, request => request.abort());
  person.running.installation.log.length = 0;
  await person.reload();
  await person.seesAllDevices();
  await person.tap('My Scene');
  await person.find('Aurora').getByText('On', { exact: true }).waitFor();
  await person.tap('Aurora');
  await until(() => !scenes.running.length, 'the gateway hears the mesh');
});
