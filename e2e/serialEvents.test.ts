import { hearLine } from '../sim/mesh/kinds/serialModule';
import { comeHome, until, type Person } from './app';
import { pages } from './pages';

const NEW = [1, 16, 0, 7];

/** Opens the event page of a serial module that already translates two frames into key presses. */
async function atEvents(person: Person) {
  const { world, cloud } = person.running;
  const params = pages.serial.Module485Events!(person) as { btAddr: string };
  const module = world.device(params.btAddr);
  await person.openRoute('Module485Events', params);
  return {
    module,
    record: (button: number) => cloud.home('lakeside')!.buttons.find(({ bdAddr, index }) => bdAddr === module.btAddr && index === button)!,
    async learn(heard: number[], opener: string | RegExp) {
      await person.tap(opener);
      await until(() => module.state.settings.isLearning === true, 'it learns');
      hearLine(module, heard);
      await person.tap(heard.map(byte => byte.toString(16).padStart(2, '0')).join(' '), 'radio');
      await person.tap('Confirm');
    },
    async does(func: RegExp) {
      await person.tap(/^Function:/);
      await person.tap(func, 'radio');
    },
    async save() {
      await person.tap('Save');
      await person.sees('Successful operation');
      await person.seesNoMore('Successful operation');
    },
  };
}

const lampOf = ({ running }: Person, name: string) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;

test('what is heard on a wired line switches a lamp, and another frame can take its place', async () => {
  const person = await comeHome();
  const { module, record, learn, does, save } = await atEvents(person);
  const lamp = lampOf(person, 'Desk lamp').units[0];
  await learn(NEW, 'Add trigger action');
  await does(/^Switching/);
  await person.tap(/^Light/);
  await person.tap('Desk lamp', 'checkbox');
  await person.tap('Confirm');
  await person.page.getByLabel('Event name', { exact: true }).fill('Doorbell');
  await save();
  const wasOn = lamp.isOn;
  hearLine(module, NEW);
  await until(() => lamp.isOn !== wasOn, 'the lamp follows the line');

  await person.tap('Serial number2, Doorbell');
  await person.find('Light, Desk lamp').waitFor();
  expect(record(1)).toMatchObject({ name: 'Doorbell', cmds: [{ function: 3 }] });
  await learn([9, 9], 'Feature codes');
  await until(() => JSON.stringify(module.state.settings.events).includes('[9,9]'), 'the module has taken the new frame');
  hearLine(module, NEW);
  expect(lamp.isOn).toBe(!wasOn);
  hearLine(module, [9, 9]);
  await until(() => lamp.isOn === wasOn, 'only the new frame is heard');
});

test.each([['set at home', false], ['set remotely', true]])('a serial event starts a gateway scene until the event is deleted: %s', async (_, isAfar) => {
  const person = await comeHome();
  const { lan } = person.running;
  const { scenes } = lan.gateways.get('lakeside')!.services;
  const lamp = lampOf(person, 'Desk lamp');
  const action = { time: 0, type: 'single', target: `${lamp.btAddr.replaceAll(':', '')}0001`, action: 'level', parameter: [65535], transitionTime: 0 };
  scenes.document.advancedScene.push({ id: 10_000, name: 'Sunset', actionLoopCounter: 1, actionRoundEndTime: 1000, actions: [action] });
  const { module, record, does, save } = await atEvents(person);
  await person.tap('Serial number1, Start');
  await does(/^Scene/);
  await person.tap(/^Scene, /);
  await person.tap('Sunset', 'radio');
  await person.tap('Done');
  if (isAfar) await person.context.route(`**://127.0.0.1:${lan.ports['9090']}/**`, request => request.abort());
  await save();
  expect(scenes.document.devices).toEqual([{ mac: module.btAddr.replaceAll(':', ''), key: 0, func: 'toggle', sceneID: 10_000 }]);
  hearLine(module, [1, 3, 170]);
  await until(() => lamp.units[0].state.level > 0, 'the gateway has run the scene');

  await person.tap('Serial number1, Start');
  await person.find('Scene, Sunset').waitFor();
  await person.tap('Delete');
  await person.sees('Successful operation');
  await person.find('Serial number3, Stop').waitFor();
  await person.find('Serial number1, Start').waitFor({ state: 'detached' });
  await until(() => record(0).cmds?.[0].function === 13, 'its record is empty');
  expect([scenes.document.devices, module.state.settings.events]).toEqual([[], [{ button: 2, heard: [1, 6, 0, 1] }]]);
});
