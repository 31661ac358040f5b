import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { writeHome } from '../../../core/homeDocuments';
import type { Navigator } from '../../../core/Screen';
import type { AirUnit } from '../../../core/types/air';
import { airUnit } from '../../../home/climate/airUnit.fixture';
import * as changing from '../../../home/climate/changeAirUnit';
import { recordingNavigator } from '../../screen.fixture';
import { AirTemperature } from '../AirTemperature/AirTemperature';
import { AirSetting } from './AirSetting';

/** Changes sent to the unit, each with a function to answer it. */
const told: { value: unknown; answer: (isTaken: boolean) => Promise<void> }[] = [];
const rest = () => new Promise(resolve => setTimeout(resolve));

beforeEach(() => {
  told.length = 0;
  hideToast();
  jest.spyOn(changing, 'changeAirUnit').mockImplementation((_, name, value) => new Promise(resolve => {
    told.push({ value: { [name]: value }, answer: isTaken => (resolve(isTaken), rest().then(() => {})) });
  }));
});

function open(own: Partial<AirUnit> = {}, tag: 'AirSystem' | 'SceneDetails' = 'AirSystem') {
  const callback = jest.fn<void, [AirUnit]>();
  const navigator = recordingNavigator();
  const page = new AirSetting({ item: { ...airUnit, ...own }, tag, callback }, navigator);
  page.mount();
  return { page, callback, navigator };
}

test('only the last of several quick changes is sent, and a rejected one is reverted', async () => {
  const { page, callback } = open();
  const heard = jest.fn();
  const end = events.on('update_air_setting', ({ taken }) => heard(taken));
  for (const temperature of [25, 26, 27]) {
    void page.set('settingTemperature', temperature);
    if (temperature === 25) await rest();
  }
  await told[0].answer(true);
  expect([told.map(({ value }) => value), page.state.unit.settingTemperature]).toEqual([[{ settingTemperature: 25 }, { settingTemperature: 27 }], 27]);
  page.unmount();
  await told[1].answer(false);
  expect([callback.mock.calls, heard.mock.calls]).toEqual([[[expect.objectContaining({ settingTemperature: 25 })]], [[{ settingTemperature: 25 }]]]);
  end();
});

test('an air unit restarts in its previous mode, and its wind speed can\'t be set while it is off', async () => {
  const { page } = open({ mode: 1 });
  page.toggle();
  await rest();
  await told[0].answer(true);
  page.setSpeed(5);
  expect([page.state.unit.onOff, feedback.get().toast?.text]).toEqual([false, 'Please turn on the air conditioner first']);
  page.toggle();
  await rest();
  await told[1].answer(true);
  expect(told[1].value).toEqual({ mode: 1 });
  events.emit('air_change', [{ ...airUnit, id: 2, name: 'Another' }, { ...airUnit, mode: 8, onOff: false, initMode: 7 }]);
  page.toggle();
  await rest();
  expect([told.at(-1)!.value, page.state.unit]).toMatchObject([{ mode: 7 }, { name: 'Living room air', mode: 7 }]);
});

test('an air unit can return to a mode that can\'t be chosen here, and speeds it lacks have no name', () => {
  const { page } = open({ type: 'ovd8', mode: 8, onOff: false, initMode: 3 });
  page.toggle();
  expect([page.state.unit.mode, [1, 2, 5].map(speed => page.nameOfSpeed(speed))]).toEqual([3, ['Low', '', 'High']]);
});

test('in a scene editor the values are returned to the editor and not sent to the unit', async () => {
  const { page, callback } = open({ isLine: false, mode: 8, onOff: false }, 'SceneDetails');
  page.toggle();
  void page.set('settingTemperature', 26);
  page.setSpeed(1);
  events.emit('air_change', [{ ...airUnit, mode: 1 }]);
  page.unmount();
  await rest();
  expect([told, callback.mock.calls]).toMatchObject([[], [[{ mode: 2, onOff: true, settingTemperature: 26, windSpeed: 1 }]]]);
});

test('an offline unit shows an error, and the page closes once the panel no longer drives the unit', () => {
  const { page, navigator } = open({ isLine: false, type: 'HVAC', id: 'AA:BB:CC:DD:EE:FF' });
  void page.set('mode', 1);
  expect([page.state.unit.mode, feedback.get().toast?.text]).toEqual([2, 'Device is offline']);
  navigator.navigate = ((_: string, { callback }: { callback: (changed: Partial<AirUnit>) => void }) => {
    callback({ name: 'Study', airTypeData: [1, 2] });
    expect([page.state.unit.name, navigator.visited]).toEqual(['Study', []]);
    callback({ airTypeData: [2] });
  }) as Navigator['navigate'];
  page.openMore();
  expect(navigator.visited).toEqual(['back']);
});

test('the page of a unit closes when somebody else deletes its panel, or the air gateway that it stands behind', () => {
  const panel = open({ type: 'HVAC', id: 'AA:BB:CC:DD:EE:FF' });
  const behind = open({ id: 1, versionType: 'system2', airSystemName: 'Roof' });
  const unread = open({ id: 2, versionType: 'system2', airSystemName: 'Roof' });
  for (const { page } of [panel, behind, unread]) page.focus();
  const visited = () => [panel, behind, unread].map(({ navigator }) => navigator.visited.length);
  const hear = (...indexes: number[]) => {
    writeHome('homeAirSystemDevices', { airSystems: indexes.map(index => ({ index, airSystemName: 'Roof', versionType: 'system2', name: '' })) } as never);
    events.emit('home_air_system_devices', {} as never);
  };
  events.emit('delete_device', 'AA:BB:CC:DD:EE:00');
  hear(1);
  expect(visited()).toEqual([0, 0, 0]);
  hear();
  events.emit('delete_device', 'AA:BB:CC:DD:EE:FF');
  expect(visited()).toEqual([1, 1, 0]);
  for (const { page } of [panel, behind, unread]) page.unmount();
});

test('a temperature set on its own page is kept, even if that page was opened with the same value', async () => {
  const { page, navigator } = open();
  let above!: AirTemperature;
  navigator.navigate = ((_: string, params: ConstructorParameters<typeof AirTemperature>[0]) => {
    above = new AirTemperature(params, recordingNavigator());
    above.mount();
  }) as Navigator['navigate'];
  page.openTemperature();
  events.emit('air_change', [{ ...airUnit, settingTemperature: 22 }]);
  void above.set('settingTemperature', 24);
  await rest();
  await told[0].answer(true);
  above.unmount();
  await rest();
  expect(page.state.unit.settingTemperature).toBe(24);
});
