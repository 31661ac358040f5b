import { comeHome, until, type Person } from './app';

const deviceOf = ({ running }: Person, name: string) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;
const isLit = (person: Person, name: string) => deviceOf(person, name).state.units[0].level > 0;

test('a sensor lights a lamp when somebody comes, and starts a gateway scene once nobody is there', async () => {
  const person = await comeHome({ secondMs: 50 });
  const sensor = deviceOf(person, 'Hallway sensor');
  const { scenes } = person.running.lan.gateways.get('lakeside')!.services;
  const target = `${deviceOf(person, 'Reading lamp left').btAddr.replaceAll(':', '')}0001`;
  const action = { time: 0, type: 'single', target, action: 'level', parameter: [65535], transitionTime: 0 };
  scenes.document.advancedScene.push({ id: 10_000, name: 'Sunset', actionLoopCounter: 1, actionRoundEndTime: 1000, actions: [action] });
  const rules = () => scenes.document.devices.map(({ key, func, sceneID }) => [key, func, sceneID]);
  const open = (more: object) => person.openRoute('EditSensorNormal', {
    btAddr: sensor.btAddr, unitIndex: 0, pid: 6, cid: 32771, roomId: 69, version: '61730 2.4', constantIllumination: [], isNormalMode: true, ...more,
  });
  const save = async () => {
    await person.seesNoMore('Successful operation');
    await person.tap('Done');
    await person.sees('Successful operation');
    await person.find('Done').waitFor({ state: 'detached' });
  };

  await open({ isNewMode: true, data: [{ controlId: 5, index: 0, isGroup: true, apperanceType: 'light' }] });
  await person.tap(/^Function:/);
  await person.tap('On', 'radio');
  await person.tap(/^Light/);
  await person.tap('Desk lamp', 'checkbox');
  await person.tap('Confirm');
  await person.tap('Uninhabited', 'radio');
  await person.tap(/^Function:/);
  await person.tap('Scene', 'radio');
  await person.tap(/^Scene:/);
  await person.tap('Sunset', 'radio');
  await person.tap('Done');
  await person.find('Scene:, Sunset').waitFor();
  await save();
  expect(rules()).toEqual([[0, 'toggle', 10_000]]);

  sensor.walkPast();
  await until(() => isLit(person, 'Desk lamp'), 'there is light for whoever comes');
  expect([isLit(person, 'Hallway lamp'), isLit(person, 'Reading lamp left')]).toEqual([false, false]);
  await until(() => isLit(person, 'Reading lamp left'), 'the scene runs once nobody is there');

  await open({ data: [] });
  await person.find('Light, Desk lamp').waitFor();
  await person.tap('Uninhabited', 'radio');
  await person.find('Scene:, Sunset').waitFor();
  await person.tap(/^Function:/);
  await person.tap('Off', 'radio');
  await person.tap(/^Light/);
  await person.tap('Desk lamp', 'checkbox');
  await person.tap('Confirm');
  await save();
  expect(rules()).toEqual([]);
  sensor.walkPast();
  await until(() => !isLit(person, 'Desk lamp'), 'it is dark once nobody is there');
});
