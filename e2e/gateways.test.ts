import { waitForValue, comeHome, until, type Person } from './app';

const home = ({ running }: Person) => running.cloud.home('lakeside')!;
const gatewayOf = ({ running }: Person) => [...running.world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === 'Gateway')!;

async function openGateway(person: Person): Promise<void> {
  await person.tap('Mine', 'tab');
  await person.tap('Connect to third-party platforms');
  await person.tap('Gateway');
  await person.sees('Connection method');
}

test('the gateway gets a fixed address, and leaves the home', async () => {
  const person = await comeHome();
  const { btAddr, state } = gatewayOf(person);
  await openGateway(person);
  await person.tap('Configure IP, Auto');
  await person.tap('Manual', 'radio');
  const fill = (name: string, text: string) => person.page.getByLabel(name, { exact: true }).fill(text);
  await fill('IP address', '192.168.1.300');
  await fill('Subnet mask', '255.255.255.0');
  await fill('Router', '192.168.1.1');
  await person.tap('Done');
  await person.sees('Please enter IP address');
  expect(person.loggedRequests('bridge', 'setIpStatic')).toEqual([]);
  await fill('IP address', '192.168.1.20');
  await person.tap('Done');
  await person.sees('Successful operation');
  await waitForValue(() => person.frontRoute(), 'OtherPlatform');
  expect([person.loggedRequests('bridge', 'setIpStatic').length, state.settings.ip]).toEqual([1, [192, 168, 1, 20, 192, 168, 1, 1, 255, 255, 255, 0]]);

  await person.tap('Gateway');
  await person.find('Configure IP, Manual').waitFor();
  await person.sees('192.168.1.20');
  await person.tap('Delete');
  await person.tap('Confirm');
  await person.sees('Successful deleted');
  await waitForValue(() => person.frontRoute(), 'OtherPlatform');
  await person.find('Add gateways').waitFor();
  await until(() => !home(person).gateways.some(({ bdAddr }) => bdAddr === btAddr), 'the cloud frees the gateway');
  expect([home(person).devices.some(({ bdAddr }) => bdAddr === btAddr), person.running.world.meshes.get('1001')!.devices.has(btAddr)]).toEqual([false, false]);
});

test.each(['the LAN', 'the cloud'])('the gateway updates itself at night, and sends its logs, asked by way of %s', async transport => {
  const person = await comeHome({ timezoneId: 'Asia/Shanghai' });
  const { firmware, logFiles } = person.running.lan.gateways.get('lakeside')!.services;
  const isOnLan = transport === 'the LAN';
  if (!isOnLan) {
    const ports = Object.values(person.running.lan.ports);
    await person.context.route(url => ports.includes(url.port), route => route.abort());
  }
  await openGateway(person);
  await person.tap(/^More/);
  await person.tap('Automatic updates', 'switch');
  await person.tap('Cancel');
  expect(firmware.automatic.auto_ota).toBe(false);
  await person.tap('Automatic updates', 'switch');
  await person.find('Starting time', 'radiogroup').getByRole('radio', { name: '02' }).click();
  await person.find('End Time', 'radiogroup').getByRole('radio', { name: '06' }).click();
  await person.tap('Confirm');
  await person.find('Update the time period, 02:00--06:00').waitFor();
  await until(() => firmware.automatic.auto_ota, 'the gateway knows when');
  expect(firmware.automatic).toEqual({ auto_ota: true, ota_begin_hour: 18, ota_end_hour: 22 });
  firmware.status = 'installing';
  await person.tap('Back');
  await person.tap(/^More/);
  await person.find('Update the time period, 02:00--06:00').waitFor();
  await person.find('Current version, Component is updating').waitFor();

  await person.tap('Upload log');
  await person.find('mesh', 'checkbox').click();
  await person.page.getByRole('checkbox', { name: 'gateway.log' }).last().click();
  await person.tap('Confirm');
  await until(() => logFiles.uploaded.length === 2, 'the gateway sends them');
  expect(logFiles.uploaded).toEqual(['/root/golang/logs/mesh', '/root/apps/config/java/gateway.log']);
  expect(person.loggedRequests('gateway', 'POST /lan/lakeside/8100').length).toBe(isOnLan ? 2 : 0);
});
