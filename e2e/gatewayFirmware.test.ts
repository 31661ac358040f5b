import { comeHome, waitForValue } from './app';

test('the home gateway gets its new firmware on the LAN, and through the cloud once the phone has left the LAN', async () => {
  const person = await comeHome();
  const { lan, world } = person.running;
  const { firmware } = lan.gateways.get('lakeside')!.services;
  const { btAddr, state: { pid, cid } } = [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === 'Gateway')!;

  const installed = () => `${firmware.info.majorVersion}.${firmware.info.minorVersion}`;
  const upgrade = async (version: string) => {
    firmware.update = true;
    await person.openRoute('Firmware', { version: installed(), btAddr, pid, cid, appId: 0 });
    await person.tap(`New firmware can be upgraded, ${version}`);
    await person.tap('Update firmware');
    await person.sees(/restart within 2 minutes/, 20_000);
    expect(installed()).toBe(version);
    await person.tap('Close');
    await person.seesNoMore(/restart within 2 minutes/);
  };
  const throughCloud = () => person.loggedRequests('mqtt', 'server/lakeside/RX').length;

  const before = throughCloud();
  await upgrade('3.10');
  expect(throughCloud()).toBe(before);

  await person.context.route(new RegExp(`^http://127\\.0\\.0\\.1:(${lan.ports['9090']}|${lan.ports['8096']})/`), request => request.abort());
  await upgrade('3.11');
  expect(throughCloud()).toBeGreaterThan(before);
  await waitForValue(() => person.frontRoute(), 'Main');
});
