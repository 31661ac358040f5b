import { comeHome, waitForValue } from './app';

test('a lamp is added to HomeKit over the LAN and remotely, and the gateway\'s own code is shown', async () => {
  const person = await comeHome();
  const { lan, world, installation } = person.running;
  const { scenes } = lan.gateways.get('lakeside')!.services;
  const entry = (name: string) => `${[...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!.btAddr.replaceAll(':', '')}00`;
  scenes.homekit = [entry('Floor lamp'), 'scene_1'];

  await person.tap('Mine', 'tab');
  await person.tap('Connect to third-party platforms');
  await person.tap('HomeKit');
  const { rooms } = await (await fetch(`${installation.url}/sim/rooms/state`)).json() as { rooms: { devices: { name: string; homeKitCode?: string }[] }[] };
  const { homeKitCode } = rooms.flatMap(({ devices }) => devices).find(({ name }) => name === 'Gateway')!;
  await person.context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await person.tap(`PIN, ${homeKitCode}`);
  await person.sees('Copy successfully');
  await waitForValue(() => person.page.evaluate(() => navigator.clipboard.readText()), homeKitCode);

  const add = async (lamp: string, before: number) => {
    await person.tap('Sync device');
    await person.tap(`Select device, ${before} Devices`);
    await person.tap(lamp, 'checkbox');
    await person.tap('Confirm');
    await person.find(`Select device, ${before + 1} Devices`).waitFor();
    await person.tap('Done');
    await person.sees('Successful operation');
    await person.seesNoMore('Successful operation');
  };
  await add('Desk lamp', 1);
  expect(scenes.homekit).toEqual([entry('Floor lamp'), entry('Desk lamp'), 'scene_1']);

  // The phone leaves the LAN.
  await person.context.route(`**://127.0.0.1:${lan.ports['9090']}/**`, request => request.abort());
  await add('Bed light', 2);
  expect(scenes.homekit).toEqual([entry('Floor lamp'), entry('Desk lamp'), entry('Bed light'), 'scene_1']);

  await person.tap('Reset device');
  await person.tap('Confirm');
  // The gateway confirms the reset.
  await person.sees('Successful operation');
});
