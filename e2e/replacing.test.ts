import type { Device } from '../sim/mesh/Device';
import { newPerson, until, type Person } from './app';

const FLOOR_LAMP = 'C8:2B:03:E9:00:06';

/** Starts to replace the dead floor lamp by a new white lamp. */
async function replaceFloorLamp(): Promise<{ person: Person; found: Device }> {
  const person = await newPerson();
  const { world } = person.running;
  world.device(FLOOR_LAMP).isOffline = true;
  await person.comeHome();
  await person.tap('Light', 'tab');
  await person.find('Floor lamp', 'switch').click({ delay: 700 });
  await person.tap('Configuration migration', 'menuitem');
  await person.tap('Confirm');
  const found = [...world.nearby.values()].find(({ state }) => state.pid === 37)!;
  await person.tap(found.btAddr, 'radio');
  await until(() => found.units[0].isOn, 'the lamp shows which one it is');
  return { person, found };
}

test('a new lamp takes a dead one\'s place, with its name, rooms and scenes', async () => {
  const { person, found } = await replaceFloorLamp();
  const { btAddr: physicalBdAddr } = found;
  await person.tap('Confirm');
  await person.sees('Successful operation', 20_000);
  await person.find('Floor lamp', 'slider').and(person.page.locator('[aria-valuenow="50"]')).waitFor();
  await person.tap('Floor lamp', 'switch');
  await until(() => !found.units[0].isOn, 'the new lamp is switched by the old tile');
  expect([found.btAddr, found.state.name, Object.keys(found.units[0].state.scenes)]).toEqual([FLOOR_LAMP, 'Floor lamp', ['2']]);
  expect(person.running.cloud.home('lakeside')!.devices.find(({ bdAddr }) => bdAddr === FLOOR_LAMP)).toMatchObject({ physicalBdAddr });
});

test('replacing a lamp fails if the new one can\'t be connected, and the home\'s lamps answer again', async () => {
  const { person, found } = await replaceFloorLamp();
  found.isUnlinkable = true;
  await person.page.clock.install();
  await person.tap('Confirm');
  await until(() => person.loggedRequests('bridge', 'connect').length > 0, 'the link is tried');
  await person.page.clock.fastForward(60_000);
  await person.sees('Operation failed');
  await person.sees('Joined successful');
  await person.tap('Light strip', 'switch');
  await until(() => person.running.world.device('C8:2B:03:E9:00:05').units[0].isOn, 'a lamp of the home is lit');
});

test('a new curtain takes a dead one\'s place, from the page of its room', async () => {
  const person = await newPerson();
  const { world } = person.running;
  const CURTAIN = 'C8:2B:03:E9:00:07';
  world.device(CURTAIN).isOffline = true;
  await person.comeHome();
  await person.openRoute('RoomDevice', { roomId: 33, name: 'Living room', apperanceType: 'curtain' });
  await person.tap('Curtain, 100%');
  await person.sees('Device is offline');
  await person.find('Curtain').click({ delay: 700 });
  await person.tap('Configuration migration', 'menuitem');
  await person.tap('Confirm');
  const found = [...world.nearby.values()].find(({ state }) => state.pid === world.device(CURTAIN).state.pid)!;
  await person.tap(found.btAddr, 'radio');
  await person.tap('Confirm');
  await person.sees('Successful operation', 20_000);
  await person.tap('Curtain, 100%');
  await until(() => found.units[0].state.level === 65535, 'the new curtain opens');
  expect([found.btAddr, found.state.name]).toEqual([CURTAIN, 'Curtain']);
});
