import { comeHome, until, type Person } from './app';

const KEY = Array.from({ length: 16 }, (_, i) => i);

const deviceOf = ({ running }: Person, name: string) => [...running.world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;

/** Firmware 2.6 for this device. */
async function offered(person: Person, name: string) {
  const { installation } = person.running;
  const device = deviceOf(person, name);
  const { appId, pid, cid } = device.state;
  await person.openRoute('FirmwareUpgrade', {
    appId, currentVersion: `${appId} 2.4`, newVersion: `${appId} 2.6`, versionMajor: 2, versionMinor: 6, descriptions: ['Smoother dimming'],
    uri: `${installation.url}/catalogue/images/${appId}_2_6.bin`, uris: [], btAddr: device.btAddr, pid, cid, isAlone: true,
  });
  return device;
}

test('lamps get new firmware over the mesh, and no device is touched when there is none to be had', async () => {
  const person = await comeHome();
  const { faults } = person.running.installation;
  faults.push({ route: '/catalogue/images/', kind: 'status', value: 404 });
  const { state } = await offered(person, 'Floor lamp');
  await person.tap('Update firmware');
  await person.sees('Update failed');
  expect(person.loggedRequests('bridge', 'otaUpdate')).toEqual([]);

  faults.length = 0;
  // An earlier tap would count as the second one of a double tap.
  await person.page.waitForTimeout(400);
  await person.tap('Retry');
  await person.sees('Update completed', 30_000);
  expect(state.version).toEqual({ major: 2, minor: 6 });
});

test('a battery panel gets new firmware over a link of its own, and the phone finds its way back', async () => {
  const person = await comeHome();
  const panel = await offered(person, 'Bedside panel');
  panel.firmware.key = KEY;
  await person.tap('Update firmware');
  await person.sees('Update failed');

  person.running.catalogue.firmwares.push({ appId: panel.state.appId, versionMajor: 2, versionMinor: 6, descriptions: [], key: KEY });
  await person.tap('Retry');
  await person.sees('Update completed', 30_000);
  expect(panel.state.version).toEqual({ major: 2, minor: 6 });

  await person.tap('Light', 'tab');
  await person.tap('Floor lamp', 'switch');
  await until(() => deviceOf(person, 'Floor lamp').units[0].isOn, 'the lamp is on');
});
