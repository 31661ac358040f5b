import { hillcrest } from '../sim/data/homes';
import { waitForValue, comeHome, newPersonBeside, until, type Person } from './app';

const home = { ...hillcrest, scenes: [...hillcrest.scenes, { ...hillcrest.scenes[0], id: 2, name: 'Dancing' }] };

const turn = ({ page }: Person, wheel: string, label: string) => page.getByRole('radiogroup', { name: wheel, exact: true }).getByRole('radio', { name: label, exact: true }).click();

async function openPlayer(person: Person): Promise<void> {
  await person.tap('Light', 'tab');
  await person.tap('Record player, Enter the color temperature and color control page');
}

test('a music track gets a name, which others see, and scenes in the user\'s order', async () => {
  const person = await comeHome({ homes: [home] });
  const { page, running: { world } } = person;
  const player = [...world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === 'Record player')!;
  const kept = player.state.settings as { volume?: { level: number }; music?: { count: number; scenes: object[] }[] };

  await openPlayer(person);
  await person.tap('Switch', 'switch');
  await until(() => player.units[0].isOn, 'it plays');
  await person.sees('50%');
  await person.tap('Control music +');
  await until(() => kept.volume?.level === 51 * 655, 'it is louder');

  await person.tap('Scene');
  await person.tap('Scene number, 1');
  await turn(person, 'Scene number', '3');
  await person.tap('Confirm');
  await person.tap('1');
  await person.find('Scene name', 'textbox').fill('Jazz');
  await person.tap('Add Scenes');
  await person.tap('Welcome', 'checkbox');
  await person.tap('Dancing', 'checkbox');
  await person.tap('Done');
  await person.tap(/^Welcome/);
  await person.tap(/^Action time/);
  await turn(person, 's', '02');
  await turn(person, 'ms', '00');
  await person.tap('Confirm');
  await person.tap('Sort');
  await person.moveRow('Welcome', 1);
  await person.tap('Done');
  await person.tap('Done');
  await person.sees('Successful operation');
  expect(kept.music?.[1]).toMatchObject({ count: 3, scenes: [{ sceneId: -1 }, { sceneId: 2, delayTime: 100 }, { sceneId: 1, delayTime: 2000 }] });

  await person.tap('1, Jazz');
  await person.sees(/00:02:00/);
  await waitForValue(() => page.getByRole('button', { name: /^(Welcome|Dancing)/ }).allInnerTexts(), [expect.stringMatching(/^Dancing/), expect.stringMatching(/^Welcome/)]);

  const other = await newPersonBeside(person);
  await other.comeHome();
  await openPlayer(other);
  await other.tap('Scene');
  await other.find('1, Jazz').waitFor();
  await person.find('Scene name', 'textbox').fill('Swing');
  await person.tap('Done');
  await other.find('1, Swing').waitFor();
});

test('a music system is added behind the gateway and deleted again, and the other keeps its play lists', async () => {
  const person = await comeHome();
  const { music } = person.running.lan.gateways.get('lakeside')!.services;
  const before = structuredClone(music.systems);
  await person.tap('Mine', 'tab');
  await person.tap('Connect to third-party platforms');
  await person.tap('Brisell for music');
  await person.find('Lounge').waitFor();
  await person.tap('Add Brisell for music');
  await person.find('Gateway name', 'textbox').fill('Hall');
  await person.find('IP address', 'textbox').fill('192.168.1.21:80');
  await person.tap('Done');
  await person.sees('Successful operation');
  await person.tap('Hall');
  await person.sees('Online');
  expect(music.systems).toEqual([...before, { uuid: expect.stringMatching(/^\w{6}$/), name: 'Hall', ip: '192.168.1.21:21501', conn: true, playList: before[0].playList }]);

  await person.tap('Delete');
  await person.tap('Confirm');
  await until(() => music.systems.length === 1, 'the gateway forgets it');
  await person.seesNoMore('Hall');
  await person.find('Lounge').waitFor();
  expect(music.systems).toEqual(before);
});
