import { comeHome, until, type Person } from './app';

const deviceOf = ({ running }: Person, name: string) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;
const isLit = (person: Person, name: string) => deviceOf(person, name).state.units[0].level > 0;

test('a key of the panel gets a lamp and a group, and then a scene', async () => {
  const person = await comeHome();
  const panel = deviceOf(person, 'Door panel');
  const press = () => {
    panel.press(5);
    panel.release(5);
  };
  const open = () => person.openRoute('SwitchButtonSetting', { btAddr: panel.btAddr, buttonChoose: 2, pid: 82, cid: 32771, roomId: 1 });

  await open();
  await person.tap('6', 'radio');
  await person.tap(/^Function:/);
  await person.tap(/^Switching/, 'radio');
  await person.tap(/^Light/);
  await person.tap('Desk lamp', 'checkbox');
  await person.tap('Reading lamps', 'checkbox');
  await person.tap('Confirm');
  await person.sees('2Lights');
  await person.tap('Confirm');
  await person.sees('Successful operation');
  press();
  await until(() => ['Desk lamp', 'Reading lamp left', 'Reading lamp right'].every(lamp => isLit(person, lamp)), 'the lamps follow the key');

  await person.tap(/^Function:/);
  await person.tap(/^Scene/, 'radio');
  await person.tap(/^Scene, /);
  await person.tap('Reading', 'radio');
  await person.tap('Done');
  await person.seesNoMore('Successful operation');
  await person.tap('Confirm');
  await person.sees('Successful operation');
  press();
  await until(() => isLit(person, 'Floor lamp'), 'the scene is there');

  await person.tap('Cancel');
  await person.find('Confirm').waitFor({ state: 'detached' });
  await open();
  await person.tap('6', 'radio');
  await person.find('Scene, Reading').waitFor();
});
