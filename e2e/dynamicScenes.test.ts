import { boxOf, comeHome, until } from './app';

const HOLD_MS = 900;
const FULL = 65535;
const SWITCH_RACE = 4;

test('lamps change in the order set by the user, and the dynamic scene can be changed remotely', async () => {
  const person = await comeHome();
  const { page, running: { cloud, installation, lan, world } } = person;
  const { scenes } = lan.gateways.get('lakeside')!.services;
  const lampOf = (name: string) => [...world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;
  const dawn = () => scenes.document.advancedScene.find(({ name }) => name === 'Dawn')!;
  const order = () => dawn().actions!.map(({ target }) => target.slice(0, 12));
  const [ceiling, floor] = ['Ceiling lamp', 'Floor lamp'].map(name => lampOf(name).btAddr.replaceAll(':', ''));
  const brighten = async (name: RegExp) => {
    await person.tap(name);
    const slider = person.find('Level', 'slider');
    await slider.scrollIntoViewIfNeeded();
    const { x, y, width, height } = await boxOf(slider);
    await page.mouse.move(x + 10, y + height / 2);
    await page.mouse.down();
    await page.mouse.move(x + width, y + height / 2, { steps: 10 });
    await page.mouse.up();
    await page.getByRole('button', { name }).getByText(/Level 100%/).waitFor();
  };

  await person.tap('My Scene');
  await page.getByRole('button', { name: 'Add a scene' }).nth(1).click();
  await page.getByRole('textbox', { name: 'Dynamic name' }).fill('Dawn');
  await person.tap(/^Click to add device status/);
  await person.tap('Ceiling lamp', 'checkbox');
  await person.tap('Floor lamp', 'checkbox');
  await person.tap('Confirm');
  await person.tap(/^Cycle way/);
  await person.tap('Loop 1 time', 'radio');
  await person.tap('Done');
  await brighten(/^Ceiling lamp/);
  await person.tap(/^Delay action/);
  await person.tap('500', 'radio');
  await person.tap('Confirm');
  await brighten(/^Floor lamp/);
  await person.tap('Done');
  await person.sees('Successful operation');
  expect([dawn().id >= 10000, order()]).toEqual([true, [ceiling, floor]]);
  await until(() => {
    const { advanceSceneDetail, advanceSceneSimple } = cloud.home('lakeside')!;
    return [advanceSceneDetail, advanceSceneSimple].every(copy => String(copy).includes('Dawn'));
  }, 'the cloud has both copies');

  const lit: string[] = [];
  for (const name of ['Ceiling lamp', 'Floor lamp']) lampOf(name).units[0].state.level = 0;
  await person.tap('Dawn');
  await until(() => {
    for (const name of ['Ceiling lamp', 'Floor lamp']) if (!lit.includes(name) && lampOf(name).units[0].state.level === FULL) lit.push(name);
    return lit.length === 2;
  }, 'both lamps are lit');
  expect(lit).toEqual(['Floor lamp', 'Ceiling lamp']);
  // The scene ran once, and its tile shows that it has ended.
  await person.find('Dawn').and(page.locator(':not([aria-checked="true"])')).waitFor();

  // The phone leaves the LAN.
  await page.context().route(`**://127.0.0.1:${lan.ports['9090']}/**`, request => request.abort());
  await person.find('Dawn').click({ delay: HOLD_MS });
  await person.tap('Edit', 'menuitem');
  await person.sees(/Delay action 00:00:500/);
  await person.tap('Mode');
  await person.tap(/^Switch horse racing/, 'radio');
  await person.tap('Sort');
  await person.moveRow('Floor lamp', -1);
  await person.tap('Done');
  installation.faults.push({ route: 'POST /lan/lakeside/9090/scene/config', kind: 'error', times: 1 });
  await person.tap('Done');
  await person.sees('Operation failed');
  expect(dawn().appMode).toBe(0);
  await person.tap('Done');
  await until(() => dawn().appMode === SWITCH_RACE, 'the gateway has heard through the cloud');
  expect(order()).toEqual([floor, ceiling, ceiling, floor]);
});
