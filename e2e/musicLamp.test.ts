import { showroom } from '../sim/data/homes';
import { waitForValue, boxOf, newPerson, until, type Person } from './app';

/** Chooses the colour at a point of the wheel. `x` and `y` run from 0 to 1. */
async function choose(person: Person, x: number, y: number): Promise<void> {
  const { x: left, y: top, width, height } = await boxOf(person.find('Color adjustment', 'slider'));
  await person.page.mouse.click(left + x * width, top + y * height);
}

test('a music lamp plays a chosen piece, stores a scene of two colours, and starts it by a timer', async () => {
  const person = await newPerson({ homes: [showroom] });
  const { running, page } = person;
  await person.comeHome();
  const lamp = running.world.device(showroom.meshes[0].devices.find(({ model }) => model === 'musicLamp')!.btAddr);
  const open = () => person.tap(/^Music lamp, /);
  await person.tap('Light', 'tab');
  await open();
  await person.tap('Bonfire');
  await until(() => lamp.state.settings.playing === 2, 'the lamp plays');

  await person.tap('Color adjustment');
  const volume = page.getByRole('textbox', { name: 'Volume adjust' });
  await volume.fill('40');
  await volume.press('Enter');
  await person.sees('Successful operation');
  expect(lamp.state.settings.volume).toEqual({ volume: 40 });
  await person.tap('Scene');

  await person.tap('Custom scene', 'tab');
  await person.tap('Add Scenes');
  await page.getByRole('textbox', { name: 'Scene' }).fill('Party');
  await person.tap('Next Step');
  await choose(person, 0.5, 0.05);
  await person.tap('Segmented light strip 2', 'radio');
  await choose(person, 0.05, 0.5);
  await until(() => lamp.units[0].state.hue !== lamp.units[1].state.hue, 'two colours');
  await person.tap('Save');
  await person.find('Party').waitFor();
  const scene = running.cloud.home('showroom')!.scenes.find(({ name }) => name === 'Party')!;
  expect(scene.items.map(({ unit, hue, level }) => ({ unit, hue, level }))).toEqual(lamp.units.map(({ state: { hue } }, unit) => ({ unit, hue, level: 100 })));
  expect(lamp.units.map(({ state }) => Object.keys(state.scenes))).toEqual([[String(scene.sceneId)], [String(scene.sceneId)]]);

  await person.tap('Timer', 'tab');
  await person.tap('Add automation scene');
  for (const [wheel, value] of [['Hour', '07'], ['Min', '05']]) await person.find(wheel, 'radiogroup').getByRole('radio', { name: value }).click();
  await person.tap('Party', 'radio');
  await person.tap('Done');
  await person.sees('7:05');
  await person.sees(/Party$/);
  for (const unit of lamp.units) unit.turn(false);
  running.world.clock.turnTo(7, 5);
  expect(lamp.units.map(({ isOn }) => isOn)).toEqual([true, true]);

  await person.tap('Back');
  await open();
  await person.tap('Color adjustment');
  await until(() => person.loggedRequests('bridge', 'vendorSend').length > 0, 'the lamp was asked');
  await volume.waitFor();
  await waitForValue(() => volume.inputValue(), '40');
  await person.tap('Scene');
  await person.tap('Custom scene', 'tab');

  await person.find('Party').click({ delay: 900 });
  await person.tap('Delete', 'menuitem');
  await person.tap('Confirm');
  await person.seesNoMore('Party');
  await person.tap('Timer', 'tab');
  await person.seesNoMore('7:05');
});
