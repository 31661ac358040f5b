import { newPerson, until } from './app';

const LAMP = 'C8:2B:03:E9:00:06';
const PANEL = 'C8:2B:03:E9:00:09';

test('devices that the cloud lacks are recorded at the first join, and not again after a reload', async () => {
  const person = await newPerson();
  const home = person.running.cloud.home('lakeside')!;
  const isLacking = ({ bdAddr }: { bdAddr: string }) => bdAddr === LAMP || bdAddr === PANEL;
  for (const records of [home.devices, home.units, home.unitGroups, home.buttons] as { bdAddr: string }[][]) {
    records.splice(0, records.length, ...records.filter(record => !isLacking(record)));
  }
  await person.comeHome();
  await until(() => [LAMP, PANEL].every(btAddr => home.unitGroups.some(({ bdAddr }) => bdAddr === btAddr)), 'the cloud has both');
  const counts = () => [home.devices, home.units, home.buttons].map(records => (records as { bdAddr: string }[]).filter(isLacking).length);
  expect(counts()).toEqual([2, 2, 8]);

  person.running.installation.log.splice(0);
  await person.reload();
  await until(() => person.loggedRequests('bridge', 'storagePingCheck').length > 0, 'all devices have answered');
  await person.page.waitForTimeout(1000);
  expect([counts(), person.loggedRequests('cloud', 'POST /api-home')]).toEqual([[2, 2, 8], []]);
  await person.tap('Light', 'tab');
  await person.find('Floor lamp', 'switch').waitFor();
});
