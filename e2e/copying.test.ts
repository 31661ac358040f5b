import { comeHome, until, type Person } from './app';

const deviceNamed = ({ running }: Person, name: string) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;

const tick = async (person: Person, ...names: string[]) => {
  for (const name of names) await person.tap(name, 'checkbox');
};

test('devices move to another area one after another, and one that doesn\'t answer doesn\'t stop the others', async () => {
  const person = await comeHome();
  const { cloud } = person.running;
  const [strip, floor, relay] = ['Light strip', 'Floor lamp', 'Extractor light'].map(name => deviceNamed(person, name));
  floor.isOffline = true;
  await person.openRoute('SyncDevices', { router: 'ChangeArea', controlId: deviceNamed(person, 'Bed light').btAddr, index: 0, meshId: '1002', pwd: '2580' });
  await tick(person, 'Light strip', 'Floor lamp', 'Extractor light');
  await person.tap('Confirm');
  await person.sees('Config failed (1)');
  await person.tap('Done');
  await person.seesNoMore('Synchronize');
  expect([strip, floor, relay].map(({ mesh }) => mesh?.meshId)).toEqual(['1002', '1001', '1002']);
  const recorded = () => [strip, floor, relay].map(({ btAddr }) => cloud.home('lakeside')!.devices.find(({ bdAddr }) => bdAddr === btAddr)!.meshId);
  await until(() => String(recorded()) === '1002,1001,1002', 'the server knows where each is');
});

test('one shutter learns how far its slats turn, and others are given the same', async () => {
  const person = await comeHome();
  const { btAddr } = deviceNamed(person, 'Terrace shutter');
  await person.openRoute('RollerShutterWithAngleAngleSetting', { btAddr, name: 'Terrace shutter', pid: 192, cid: 32771 });
  for (const [step, degrees] of [['Turn the page', '130'], ['Turn the page down', '10']]) {
    await person.page.getByRole('textbox', { name: step, exact: true }).fill(degrees);
    await person.page.keyboard.press('Enter');
  }
  await person.tap('Save the angular stroke');
  await person.tap('Next Step');
  await tick(person, 'Bedroom', 'Garden shutter');
  await person.tap('Confirm');
  await person.seesNoMore('Synchronize');
  const calibration = (name: string) => deviceNamed(person, name).state.settings.slatCalibration;
  await until(() => !!calibration('Balcony shutter'), 'the shutter has it');
  expect(['Terrace shutter', 'Balcony shutter', 'Garden shutter'].map(calibration)).toEqual([{ value: 120 }, { value: 120 }, undefined]);
});

test('a rhythm is copied to other lamps, with three attempts for a silent one, and once more on request', async () => {
  const person = await comeHome();
  const [strip, kitchen] = ['Light strip', 'Kitchen ceiling'].map(name => deviceNamed(person, name));
  strip.isSilent = true;
  const data = Array.from({ length: 6 }, (_, key) => ({ key, level: 50, temp: 20, time: `0${key}:30`, flag: key === 0 }));
  const astroList = data.map(({ key }) => JSON.stringify({ index: key, offsetMinute: 60 * key + 30, funcId: 4, funcPara: [0, 0, 0, 0, 0, 0] }));
  const sun = { sunRiseTime1: 480, sunSetTime1: 960, sunRiseTime2: 240, sunSetTime2: 1260, sunRiseTime3: 480, sunSetTime3: 960 };
  // Takes the place of the editor that normally lies under the next page.
  await person.openRoute('Account', {});
  await person.openRoute('RhythmSyncDevices', { isCircle: true, data, astroList, ...sun, longitude: 8, latitude: 50 });
  await tick(person, 'Light strip', 'Kitchen');
  await person.tap('Confirm');
  await person.sees('Sync failed (1)', 15_000);
  expect(person.loggedRequests('bridge', 'dynamicSet')).toEqual(['dynamicSetGroup', 'dynamicSet', 'dynamicSet', 'dynamicSet']);
  const recorded = () => [strip, kitchen].map(({ btAddr }) => person.running.cloud.home('lakeside')!.rhythms.some(({ bdAddr }) => bdAddr === btAddr));
  expect(recorded()).toEqual([false, true]);
  strip.isSilent = false;
  await person.tap('Retry');
  await person.find('Light', 'tab').waitFor();
  await until(() => recorded()[0], 'the server knows the rhythm of the lamp that answered at last');
});

test('a fade time is copied from one lamp to all others except one that is unticked', async () => {
  const person = await comeHome();
  const { btAddr: controlId } = deviceNamed(person, 'Bed light');
  await person.openRoute('EditTime', { title: 'Fade duration', transitionTime: 800, tag: 'DeviceSetting', isGroup: false, controlId, index: 0 });
  await person.tap('2s', 'radio');
  await person.tap('Done');
  await person.tap('Next Step');
  await tick(person, 'All devices', 'Floor lamp');
  await person.tap('Confirm');
  await person.seesNoMore('Synchronize');
  const lamps = ['Bed light', 'Floor lamp', 'Ceiling lamp', 'Desk lamp', 'Reading lamp left'].map(name => deviceNamed(person, name));
  const told = () => lamps.map(({ units: [unit] }) => unit.state.settings.transitionMs);
  await until(() => String(told()) === '2000,,2000,2000,2000', 'the lamps have it');
  const { units } = person.running.cloud.home('lakeside')!;
  const recorded = () => lamps.map(lamp => units.find(({ bdAddr }) => bdAddr === lamp.btAddr)!.attr?.light?.transitionTime === 2000);
  await until(() => String(recorded()) === 'true,false,true,true,true', 'the server knows it');
});
