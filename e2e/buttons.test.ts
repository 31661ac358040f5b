import { comeHome, until, type Person } from './app';

const deviceOf = ({ running }: Person, name: string) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;
const isLit = (person: Person, name: string) => deviceOf(person, name).state.units[0].level > 0;

/** A free key of the panel by the living room's door. */
async function atKey(person: Person) {
  const panel = deviceOf(person, 'Door panel');
  const open = async () => {
    await person.openRoute('SwitchButtonSetting', { btAddr: panel.btAddr, buttonChoose: 2, pid: 82, cid: 32771, roomId: 1 });
    await person.tap('6', 'radio');
  };
  await open();
  return {
    press() {
      panel.press(5);
      panel.release(5);
    },
    async runs(scene: string) {
      await person.tap(/^Function:/);
      await person.tap(/^Scene/, 'radio');
      await person.tap(/^Scene, /);
      await person.tap(scene, 'radio');
      await person.tap('Done');
    },
    async confirm() {
      await person.seesNoMore('Successful operation');
      await person.tap('Confirm');
      await person.sees('Successful operation');
      await person.page.getByRole('button', { name: 'Confirm', disabled: false }).waitFor();
    },
    async reopen() {
      await person.tap('Cancel');
      await person.find('Confirm').waitFor({ state: 'detached' });
      await open();
    },
  };
}

test('a key of the panel gets a lamp and a group, and then a scene', async () => {
  const person = await comeHome();
  const key = await atKey(person);
  // The list shows a chosen lamp at once, even within a group.
  await person.tap('1', 'radio');
  await person.tap('Light, Ceiling lamp');
  await person.page.getByRole('checkbox', { name: 'Ceiling lamp', checked: true }).waitFor();
  await person.page.goBack();

  await person.tap('6', 'radio');
  await person.tap(/^Function:/);
  await person.tap(/^Switching/, 'radio');
  await person.tap(/^Light/);
  await person.tap('Desk lamp', 'checkbox');
  await person.tap('Reading lamps', 'checkbox');
  await person.tap('Confirm');
  await person.sees('2Lights');
  await key.confirm();
  key.press();
  await until(() => ['Desk lamp', 'Reading lamp left', 'Reading lamp right'].every(lamp => isLit(person, lamp)), 'the lamps follow the key');

  await key.runs('Reading');
  await key.confirm();
  key.press();
  await until(() => isLit(person, 'Floor lamp'), 'the scene is there');
  await key.reopen();
  await person.find('Scene, Reading').waitFor();
});

test('a key starts a gateway scene until it gets another one, even when changed remotely', async () => {
  const person = await comeHome();
  const { installation, lan } = person.running;
  const { scenes } = lan.gateways.get('lakeside')!.services;
  const target = `${deviceOf(person, 'Desk lamp').btAddr.replaceAll(':', '')}0001`;
  const action = { time: 0, type: 'single', target, action: 'level', parameter: [65535], transitionTime: 0 };
  scenes.document.advancedScene.push({ id: 10_000, name: 'Sunset', actionLoopCounter: 1, actionRoundEndTime: 1000, actions: [action] });
  const rules = () => scenes.document.devices.map(({ key, func, sceneID }) => [key, func, sceneID]);

  const key = await atKey(person);
  await person.find('Function:, Please select').waitFor();
  await key.runs('Sunset');
  installation.faults.push({ route: 'POST /lan/lakeside/9090/scene/config', kind: 'error', times: 1 });
  await person.tap('Confirm');
  await person.sees('Operation failed');
  expect(rules()).toEqual([]);
  await key.confirm();
  await key.confirm();
  expect(rules()).toEqual([[5, 'toggle', 10_000]]);
  key.press();
  await until(() => isLit(person, 'Desk lamp'), 'the gateway has run the scene');
  await key.reopen();
  await person.find('Scene, Sunset').waitFor();

  await person.context.route(`**://127.0.0.1:${lan.ports['9090']}/**`, request => request.abort());
  await key.runs('Evening');
  await key.confirm();
  expect(rules()).toEqual([]);
});
