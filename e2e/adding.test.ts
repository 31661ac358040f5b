import { hillcrest, lakeside } from '../sim/data/homes';
import { boxOf, comeHome, newPerson, until } from './app';

test('a lamp out of its box stands in its new room, named and known to the cloud', async () => {
  const person = await comeHome();
  const { world, cloud } = person.running;
  const lamp = [...world.nearby.values()][0];
  const home = cloud.home('lakeside')!;
  await person.tap('Light', 'tab');
  await person.tap('Add device');
  await person.tap('Light/Switch', 'menuitem');
  await person.tap(new RegExp(lamp.btAddr), 'radio');
  await until(() => lamp.state.units[0].level > 0, 'the chosen lamp is lit');
  await person.tap('Confirm');

  await person.page.getByRole('textbox', { name: 'Name', exact: true }).fill('Globe');
  await person.page.getByRole('textbox', { name: 'New Room', exact: true }).fill('Atelier');
  await person.tap('Confirm');
  const ofLamp = ({ bdAddr }: { bdAddr: string }) => bdAddr === lamp.btAddr;
  await until(() => home.units.some(ofLamp) && home.unitGroups.filter(ofLamp).length === 2, 'the cloud has it and its room');
  const room = home.groups.find(({ name }) => name === 'Atelier')!.groupId;
  expect(home.units.filter(ofLamp).map(({ name }) => name)).toEqual(['Globe']);
  expect([lamp.state.name, [...lamp.state.units[0].groups].sort()]).toEqual(['Globe', [0, room]]);
  expect(home.groups.filter(({ name }) => name === 'Atelier').map(({ groupId }) => groupId - room).sort((a, b) => a - b)).toEqual([0, 32, 64]);

  const comeToRoom = async () => {
    await person.tap('Living room');
    await person.tap('Atelier', 'radio');
    await person.find('Globe', 'switch').waitFor();
  };
  await comeToRoom();
  await person.reload();
  await person.tap('Light', 'tab');
  await comeToRoom();
});

test('in a home with two areas a new lamp, and nothing else, comes into the chosen one', async () => {
  const person = await comeHome({ homes: [hillcrest] });
  const { nearby } = person.running.world;
  const [lamp, ...others] = [...nearby.values()];
  await person.tap('Light', 'tab');
  await person.tap('Add device');
  await person.tap('Light/Switch', 'menuitem');
  await person.tap('Upper floor', 'radio');
  await person.tap(new RegExp(lamp.btAddr), 'radio');
  await person.tap('Confirm');
  await person.page.getByRole('textbox', { name: 'Name', exact: true }).fill('Globe');
  await person.tap('Attic', 'radio');
  await person.tap('Confirm');
  await until(() => lamp.units[0].state.groups.length === 2, 'the lamp has its room');
  expect([lamp.mesh?.meshId, [...nearby.values()]]).toEqual([hillcrest.meshes[1].meshId, others]);
});

test('a lamp of another home is added by the code on it; a curtain is sent to the page of its own', async () => {
  const person = await comeHome();
  const { world, cloud } = person.running;
  const lamp = [...world.meshes.get(hillcrest.meshes[0].meshId)!.devices.values()].find(({ state }) => state.kind === 'light')!;
  const curtain = world.unpack({ btAddr: 'C8:2B:00:00:00:73', name: '', model: 'curtain', room: 0, groups: [] });
  const scan = async (code: string) => {
    world.heldCode = code;
    await person.tap('Add device');
    await person.tap('Light/Switch', 'menuitem');
    await person.tap('Scan');
  };
  await person.tap('Light', 'tab');
  await person.tap('Living room');
  await person.tap('Hallway', 'radio');
  await scan(lamp.btAddr.replaceAll(':', '').toLowerCase());
  // The phone first removes the lamp from its old mesh, which takes 7 s.
  await person.page.getByRole('textbox', { name: 'Name', exact: true }).fill('Globe', { timeout: 20_000 });
  const [shownRoom, below] = [await boxOf(person.find('Hallway', 'radio')), await boxOf(person.find('New Room', 'textbox'))];
  expect(shownRoom.y + shownRoom.height).toBeLessThan(below.y);
  await person.tap('Kitchen', 'radio');
  await person.tap('Confirm');
  await until(() => cloud.home('lakeside')!.units.some(({ bdAddr, name }) => bdAddr === lamp.btAddr && name === 'Globe'), 'the cloud has its name');
  expect([lamp.mesh?.meshId, lamp.units[0].state.groups]).toEqual(['1001', [0, 2]]);

  await scan(curtain.btAddr);
  await person.sees('Please add the device to the curtain page');
  await person.tap('Close');
  await person.find('Add device').waitFor();
  expect(curtain.mesh).toBeUndefined();
});

test('a home without a gateway gets one, which the app still knows when it has lost its power', async () => {
  const meshes = lakeside.meshes.map(mesh => ({ ...mesh, devices: mesh.devices.filter(({ model }) => model !== 'gateway') }));
  const person = await comeHome({ homes: [{ ...lakeside, meshes }] });
  const { world, cloud } = person.running;
  const gateway = world.unpack({ btAddr: 'C8:2B:00:00:00:71', name: '', model: 'gateway', room: 0, groups: [] });
  const openPlatforms = async () => {
    await person.tap('Mine', 'tab');
    await person.tap('Connect to third-party platforms');
  };
  await openPlatforms();
  await person.tap('Add gateways');
  await person.page.keyboard.press('Escape');
  await person.tap('Add gateways');
  await person.tap(new RegExp(gateway.btAddr), 'radio');
  await person.tap('Confirm');
  await person.find('Gateway').waitFor();
  const { devices, units, gateways } = cloud.home('lakeside')!;
  await until(() => [devices, units, gateways].every(list => list.some(({ bdAddr }) => bdAddr === gateway.btAddr)), 'the cloud has its records');
  expect(gateway.state.settings.home).toEqual({ homeUid: 'lakeside' });

  gateway.isOffline = true;
  await person.reload();
  await openPlatforms();
  await person.sees('Offline');
});

test('the first lamps of a home, added in a batch, are shown once the user confirms that none flashes', async () => {
  const person = await newPerson({ homes: [{ ...lakeside, scenes: [], groups: [], meshes: [{ ...lakeside.meshes[0], devices: [] }] }] });
  await person.open();
  await person.tap('Agree and use');
  await person.tap('Log in');
  await person.logIn();
  await person.closePersonalVersion();
  await person.tap('Light', 'tab');
  await person.page.getByRole('button', { name: 'Add device' }).last().click();
  await person.tap('Batch add devices', 'menuitem');
  await person.sees('Does the light stop flashing?');
  // By now all lamps that were found have their room. Then another one appears.
  await person.page.waitForTimeout(6000);
  const late = person.running.world.unpack({ btAddr: 'C8:2B:00:00:00:72', name: '', model: 'whiteLamp', room: 0, groups: [] });
  [...person.running.world.phones][0].add(late.btAddr);
  await until(() => late.units[0].state.groups.length === 2, 'it has the room of the others');
  await person.tap('Yes');
  await person.find(late.btAddr, 'switch').waitFor({ timeout: 15_000 });
});
