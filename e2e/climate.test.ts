import { airUnit } from '../app/home/climate/airUnit.fixture';
import { airItemTypes } from '../app/mesh/frames/airPanels';
import { comeHome, newPersonBeside, until, type Person } from './app';

const HOLD_MS = 900;

test('an air unit behind the home gateway is set over the LAN, and through the cloud once that is closed', async () => {
  const person = await comeHome();
  const { cloud, lan } = person.running;
  const gateway = lan.gateways.get('lakeside')!;
  const [unit] = gateway.services.airSystems.units;
  cloud.home('lakeside')!.airSystems.push({ uid: 'air-1', index: 1, systemType: 'air', name: 'Living room air' });
  await person.openRoute('AirSetting', { item: airUnit, tag: 'AirSystem' });

  await person.tap('Heating', 'radio');
  await person.tap('Temp +');
  await person.sees('Successful operation');
  await until(() => unit.onoff && unit.mode === 1 && unit.settingTemperature === 25, 'it heats to 25');

  gateway.isOnLan = false;
  await person.tap('Super high', 'radio');
  await person.sees('Operation failed');
  await person.find('Temp', 'slider').press('ArrowUp');
  await until(() => unit.settingTemperature === 26, 'it hears the cloud');
  expect(unit).toMatchObject({ mode: 1, onoff: true, windSpeed: 2 });

  await person.tap('Temp 26.0℃');
  await person.sees('Upgrading to');
  await person.page.getByRole('slider', { name: 'Temp' }).last().press('ArrowUp');
  await until(() => unit.settingTemperature === 27, 'it heats to 27');
  await person.tap('Back');
  await person.find('Temp 27.0℃').waitFor();
  await person.tap('Heating', 'switch');
  await until(() => !unit.onoff, 'it is off');
});

test('a phone at home and a remote one see each other\'s changes to an air unit, and its new name, at once', async () => {
  const atHome = await comeHome();
  const away = await newPersonBeside(atHome);
  const ports = Object.values(away.running.lan.ports);
  await away.context.route(url => ports.includes(url.port), route => route.abort());
  const phones = new Set(away.running.world.phones);
  await away.comeHome();
  for (const phone of away.running.world.phones) if (!phones.has(phone)) phone.setInRange(false);
  await away.sees('The remote connection is successful', 30_000);
  for (const person of [atHome, away]) {
    await person.tap('Environmental system');
    await person.tap('Air');
    await person.tap(/^Hall,/);
  }
  const isSet = ({ page }: Person, mode: string) => page.getByRole('radio', { name: mode, checked: true }).waitFor();
  await atHome.tap('Cooling', 'radio');
  await isSet(away, 'Cooling');
  await away.tap('Heating', 'radio');
  await isSet(atHome, 'Heating');

  for (const person of [atHome, away]) await person.tap('More');
  await atHome.page.getByLabel('Name', { exact: true }).fill('Salon');
  await atHome.tap('Confirm');
  await away.page.locator('input[value=Salon]').waitFor();
});

test('a scene has the thermostat cool at 26 degrees, and leaves it alone until then', async () => {
  const person = await comeHome();
  const { page, running: { world } } = person;
  const panel = [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === 'Thermostat')!;
  const climate = () => panel.state.settings.climate as Record<number, number> | undefined;
  await person.tap('My Scene');
  await page.getByRole('heading', { name: 'Music scene' }).waitFor();
  // The last button with this name belongs to a partner system.
  await page.getByRole('button', { name: 'Reading', exact: true }).nth(-2).click({ delay: HOLD_MS });
  await person.tap('Edit', 'menuitem');
  await person.tap('Add / Delete');
  await person.tap('Air', 'tab');
  await person.tap(/^Thermostat\(Air/, 'checkbox');
  await person.tap('Confirm');
  await person.tap(/^Thermostat\(Air/);
  await person.tap('Cooling', 'radio');
  const dial = person.find('Temp', 'slider');
  while ((await dial.getAttribute('aria-valuetext')) !== '26.0℃') await dial.press('ArrowRight');
  await person.tap('Back');
  await person.sees(/Cooling · Temp 26/);
  await person.tap('Done');
  await person.find('Add shortcuts').waitFor();
  expect(climate()?.[airItemTypes.TYPE_AC_ONOFF] ?? 0).toBe(0);

  await person.tap('Reading');
  await until(() => climate()?.[airItemTypes.TYPE_AC_ONOFF] === 1, 'it is on');
  expect(climate()).toMatchObject({ [airItemTypes.TYPE_AC_MODE]: 0, [airItemTypes.TYPE_AC_TEMPERATURE]: 260 });
});
