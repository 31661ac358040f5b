import { waitForValue, comeHome, until, type Person } from './app';

const deviceOf = ({ running }: Person, name: string) => [...running.world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;

async function openTool(person: Person, name: string): Promise<void> {
  await person.tap('Mine', 'tab');
  await person.tap('Auxiliary Functions');
  await person.tap(name);
}

test('an installer measures the mesh and finds the device that has restarted', async () => {
  const person = await comeHome();
  const { length } = person.running.world.meshes.get('1001')!.awake;
  deviceOf(person, 'Kitchen ceiling').rebootFlag = 1;

  await openTool(person, 'Diagnostics Center');
  await person.sees('-55,-60');
  await person.tap('PING');
  await person.sees(new RegExp(`^info:${length}/${length} time:[1-9]\\d*ms$`));
  await person.tap('RSSI');
  await person.sees('-55,-60');
  await person.tap('Back');

  await person.tap('Fault detection');
  await person.sees('Kitchen ceiling');
  await person.sees('Kitchen');
  await waitForValue(() => person.page.getByText('rebootFlag:').count(), 1);
  await person.tap('Back');
  await until(() => person.loggedRequests('bridge', 'scanMeshDevies').length === 2, 'the scan has ended');
});

test('a lamp shows what has switched it, and deletes a scene that the home doesn\'t have', async () => {
  const person = await comeHome();
  const lamp = deviceOf(person, 'Floor lamp');
  const [{ state }] = lamp.units;
  state.scenes[7] = state.scenes[2];
  const panel = deviceOf(person, 'Door panel');
  const key = Object.keys(panel.state.buttons).map(Number).find(button => {
    panel.press(button);
    panel.release(button);
    return state.level > 0;
  });
  expect(key).toBeDefined();

  await openTool(person, 'Lighting products');
  await person.page.getByLabel('Please enter a name').fill('Floor');
  await person.tap('Search');
  await person.seesNoMore('Desk lamp');
  await person.tap('Floor lamp');
  await person.sees(/^\d{4}-\d+-\d+ \d+:\d\d$/);
  await person.sees('Door panel(switch)-On');
  await person.tap('Last open method');
  await person.sees(/^\d{4}-\d\d-\d\d\s+\d\d:\d\d:\d\d$/);
  await person.tap('Back');

  await person.tap('Scene7(7), local');
  await person.tap('Confirm');
  await person.seesNoMore('Scene7(7)');
  await person.tap('Back');
  await person.tap('Floor lamp');
  await person.sees('Reading(2)');
  expect(await person.find(/^Scene7/).count()).toBe(0);
  expect(Object.keys(state.scenes)).toEqual(['2']);
});
