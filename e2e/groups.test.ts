import type { SceneItem } from '../app/core/types/cloud';
import { waitForValue, comeHome, newPerson, until, type Person } from './app';

const CEILING = 'C8:2B:03:E9:00:02';
const WINDOW = 'C8:2B:03:E9:00:03';
const STRIP = 'C8:2B:03:E9:00:05';
const FLOOR = 'C8:2B:03:E9:00:06';
const EVENING = 1;

const home = ({ running }: Person) => running.cloud.home('lakeside')!;
const stateOf = ({ running }: Person, btAddr: string) => running.world.device(btAddr).units[0].state;

/** Waits until both the lamp and the server have exactly these groups. */
async function isIn(person: Person, btAddr: string, ...groups: number[]): Promise<void> {
  const inCloud = () => home(person).unitGroups.filter(link => link.bdAddr === btAddr && link.unit === 0).map(({ groupId }) => Number(groupId));
  const isThis = (known: number[]) => String([...known].sort((a, b) => a - b)) === String(groups);
  await until(() => isThis(stateOf(person, btAddr).groups) && isThis(inCloud()), `${btAddr} is in ${groups.join(', ')}`);
}

const room = { name: 'Living room', roomId: 1, apperanceType: 'light' };
const edit = (person: Person) => person.openRoute('EditGroup', { ...room, name: 'Ceiling', groupId: 160, tag: 'DeviceSetting' });

async function nameGroup(person: Person, name: string): Promise<void> {
  await person.tap('Confirm');
  await person.page.getByRole('textbox').fill(name);
  await person.page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click();
}

test('two lamps become a group with one tile, and then join another group, which gives them its scene', async () => {
  const person = await comeHome();
  const { items } = home(person).scenes.find(({ sceneId }) => sceneId === EVENING)!;
  items.push({ ...items[0], destType: 'group', groupId: 160, bdAddr: '' } as SceneItem);
  stateOf(person, WINDOW).scenes[EVENING] = { functionId: 3, parameter: [0, 0] };
  await person.tap('Light', 'tab');
  await person.openRoute('RoomDevice', room);
  await person.openRoute('ChooseDevice', { ...room, btAddr: FLOOR, unitIndex: 0, key: 'RoomDevice' });
  await person.tap('Light strip', 'checkbox');
  await nameGroup(person, 'Corner');
  await person.tap('Corner', 'switch');
  await waitForValue(() => person.frontRoute(), 'Main');
  await until(() => [STRIP, FLOOR].every(btAddr => stateOf(person, btAddr).level > 0), 'both are lit');
  await isIn(person, FLOOR, 0, 1, 162);

  await edit(person);
  await person.tap('Corner', 'checkbox');
  await person.tap('Spot by the window', 'checkbox');
  await person.tap('Done');
  await person.find('Spot by the window', 'switch').waitFor();
  await isIn(person, WINDOW, 0, 1);
  for (const btAddr of [CEILING, STRIP, FLOOR]) await isIn(person, btAddr, 0, 1, 160);
  await until(() => stateOf(person, FLOOR).scenes[EVENING] && !stateOf(person, WINDOW).scenes[EVENING], 'the scene is where the group is');
  expect(home(person).groups.some(({ groupId }) => groupId === 162)).toBe(false);
});

test('offline lamps stay in their group, and a lamp that doesn\'t answer is named', async () => {
  const person = await newPerson();
  const { world } = person.running;
  world.device(CEILING).isOffline = world.device(WINDOW).isOffline = true;
  await person.comeHome();
  await edit(person);
  await person.tap('Ceiling lamp, Offline', 'checkbox');
  await person.sees('Device is offline');
  await person.tap('Done');
  await person.find('Done').waitFor({ state: 'detached' });
  expect(person.loggedRequests('bridge', 'Groups')).toEqual([]);

  await edit(person);
  world.device(FLOOR).isSilent = true;
  await person.tap('Floor lamp', 'checkbox');
  await person.tap('Light strip', 'checkbox');
  await person.tap('Done');
  await person.sees('Config failed', 20_000);
  await waitForValue(() => person.page.getByRole('dialog').getByText(/lamp|strip/).allTextContents(), ['Floor lamp']);
  await isIn(person, STRIP, 0, 1, 160);
  await person.tap('Cancel');
  await person.find('Done').waitFor({ state: 'detached' });
});

test('in the virtual experience groups are made and edited, and nobody hears of it', async () => {
  const person = await newPerson();
  await person.tryVirtually();
  await person.tap('Light', 'tab');
  await person.find('Light1', 'switch').waitFor();
  const heard = () => [person.loggedRequests('cloud').length, person.loggedRequests('bridge').length];
  const before = heard();
  await person.openRoute('ChooseDevice', { ...room, btAddr: '', unitIndex: 0 });
  await person.tap('Light1', 'checkbox');
  await person.tap('Light4', 'checkbox');
  await nameGroup(person, 'Corner');
  await person.find('Corner', 'switch').waitFor();
  await person.find('Light4', 'switch').waitFor({ state: 'detached' });
  await person.openRoute('EditGroup', { ...room, groupId: 160, tag: 'DeviceSetting' });
  await person.tap('Light4', 'checkbox');
  await person.tap('Light5', 'checkbox');
  await person.tap('Done');
  await person.find('Light4', 'switch').waitFor();
  await person.find('Light5', 'switch').waitFor({ state: 'detached' });
  expect(heard()).toEqual(before);
});
