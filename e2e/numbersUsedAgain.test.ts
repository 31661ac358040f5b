import { comeHome, until } from './app';

test('a key whose scene was deleted does not start the next scene that is made', async () => {
  const person = await comeHome();
  const { page, running: { world } } = person;
  const named = (name: string) => [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;
  const [panel, floor] = ['Door panel', 'Floor lamp'].map(named);
  await person.openRoute('SwitchButtonSetting', { btAddr: panel.btAddr, buttonChoose: 2, pid: 82, cid: 32771, roomId: 1 });
  await person.tap('6', 'radio');
  await person.tap(/^Function:/);
  await person.tap(/^Scene/, 'radio');
  await person.tap(/^Scene, /);
  await person.tap('Evening', 'radio');
  await person.tap('Done');
  await person.tap('Confirm');
  await person.sees('Successful operation');
  await person.tap('Cancel');

  floor.units[0].changeByHand({ level: 65535 });
  await person.tap('My Scene');
  await page.getByRole('heading', { name: 'Music scene' }).waitFor();
  await page.getByRole('button', { name: 'Evening', exact: true }).first().click({ delay: 900 });
  await person.tap('Delete', 'menuitem');
  await person.tap('Confirm');
  await until(() => person.loggedRequests('bridge', 'sceneDel').length > 0, 'the lamps are told');
  await page.keyboard.press('Escape');

  await person.tap('Home', 'tab');
  await person.tap('Add a scene');
  await person.find('Scene', 'textbox').fill('Soup');
  await person.tap('Next Step');
  await person.tap('Floor lamp', 'checkbox');
  await person.tap('Confirm');
  await page.getByRole('switch', { name: 'Floor lamp', checked: true }).waitFor();
  await person.tap('Done');
  await person.find('Soup').waitFor();
  await page.waitForTimeout(2000);

  floor.units[0].changeByHand({ level: 0 });
  panel.press(5);
  panel.release(5);
  await page.waitForTimeout(1000);
  expect(floor.units[0].isOn).toBe(false);
});

test('a lamp that had no power when its group was deleted does not belong to the next group', async () => {
  const person = await comeHome();
  const { page, running: { world, cloud } } = person;
  const named = (name: string) => [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;
  const [left, right, bed] = ['Reading lamp left', 'Reading lamp right', 'Bed light'].map(named);
  await person.tap('Light', 'tab');
  await person.tap('Living room');
  await person.tap('Bedroom', 'radio');

  right.isOffline = true;
  await person.find('Reading lamps', 'switch').click({ delay: 700 });
  await person.tap('Delete', 'menuitem');
  await person.tap('Confirm');
  await until(() => left.units[0].state.groups.length === 2 && !cloud.home('lakeside')!.groups.some(({ name }) => name === 'Reading lamps'), 'the group is gone', 20_000);
  await page.waitForTimeout(2000);
  right.isOffline = false;

  await person.find('Bed light', 'switch').click({ delay: 700 });
  await person.tap('Edit', 'menuitem');
  await person.tap(/^Group, |^Group$/);
  await person.tap('Reading lamp left', 'checkbox');
  await person.tap('Confirm');
  await page.getByRole('textbox').fill('Sleepy');
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click();
  await person.find('Sleepy', 'switch').waitFor();
  await until(() => bed.units[0].state.groups.length === 3, 'the group is there');

  for (const { units: [unit] } of [left, right, bed]) unit.changeByHand({ level: 0 });
  await page.waitForTimeout(500);
  await person.tap('Sleepy', 'switch');
  await until(() => left.units[0].isOn && bed.units[0].isOn, 'both are lit');
  expect(right.units[0].isOn).toBe(false);
});
