import { AirSystemService } from '../../../cloud/services/AirSystemService';
import { DeviceUnitService } from '../../../cloud/services/DeviceUnitService';
import { HomeApiV5Table } from '../../../cloud/services/HomeApiV5Table';
import { climateGateway } from '../../../commands/climateGateway';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { readHome, writeHome } from '../../../core/homeDocuments';
import type { AirUnit } from '../../../core/types/air';
import * as saving from '../../../home/climate/saveAirUnit';
import { bridge, joinMesh, LAMP, unit } from '../../../mesh/control/fakeMesh';
import { backlightHours } from '../../../mesh/frames/panels';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { recordingNavigator } from '../../screen.fixture';
import { AirMoreSetting } from './AirMoreSetting';

const panel: AirUnit = {
  id: LAMP, name: 'Hall', type: 'HVAC', systemType: 'HVAC', versionType: 'HVAC', airSystemName: '', airIndex: 0, airType: 1, airTypeData: [1], pid: 156, cid: 32771,
  roomId: 1, roomName: '', isLine: true, bind: false, visible: true, onOff: false, mode: 8, windSpeed: 1, settingTemperature: 24, environmentTemperature: 22,
};
const indoor: AirUnit = { ...panel, id: 2, type: 'iracc', systemType: 'air', versionType: 'system2', airSystemName: 'Hall', pid: 0, cid: 0 };

const open: AirMoreSetting[] = [];

function openMore(item: AirUnit) {
  const navigator = recordingNavigator();
  const callback = jest.fn();
  const page = new AirMoreSetting({ item, callback }, navigator);
  page.mount();
  open.push(page);
  return { page, callback, visited: navigator.visited };
}

const toast = () => feedback.get().toast?.text;

beforeEach(() => {
  joinMesh([unit({})]);
  Object.assign(AppGlobals, { AUTHORITY: 'owner', HOMEKIT_IP: '192.168.1.2' });
  hideToast();
  jest.spyOn(HomeApiV5Table, 'airSystem2DeviceGetByParam').mockResolvedValue({ name: 'Hall', groupId: 3 } as never);
  jest.spyOn(climateGateway, 'units2').mockResolvedValue(undefined);
});
afterEach(() => {
  for (const page of open.splice(0)) page.unmount();
  jest.restoreAllMocks();
});

const has = (item: Partial<AirUnit>) => {
  const { page } = openMore({ ...panel, ...item });
  return [page.settingNames.join(' '), page.canBeAssociated, page.canBeDeleted];
};

test('each product has its own settings, and only a whole panel can be deleted', () => {
  expect(has({ pid: 122 })).toEqual(['airType compTemp bgDuration lock motion', true, true]);
  expect(has({ pid: 156, airType: 2, airIndex: 1 })).toEqual(['airType compTemp bgLevel keyColour hours', false, true]);
  expect(has({ pid: 9999 })).toEqual(['airType compTemp bgLevel', true, true]);
  expect(has({ pid: 211, airIndex: 3 })).toEqual(['', false, false]);
  expect(has({ pid: 211, airIndex: 255 })).toEqual(['', false, true]);
  expect(has(indoor)).toEqual(['', false, false]);
});

test('renaming a panel succeeds only once the server has the name, and keeps the backlight hours', async () => {
  const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValueOnce({ error: 'busy' } as never).mockResolvedValue({} as never);
  const { page, callback, visited } = openMore(panel);
  page.rename('Porch');
  bridge.sent();
  await page.save();
  expect([toast(), visited]).toEqual(['busy', []]);
  await page.save();
  expect([toast(), visited, update.mock.lastCall]).toEqual(['Successful operation', ['back'], [LAMP, 0, { name: 'Porch' }]]);
  expect(bridge.sent().some(call => String(call.at(-1)).startsWith(`${backlightHours.set(backlightHours.unset)[0]},`))).toBe(false);
  page.unmount();
  expect(callback).toHaveBeenCalledWith({ name: 'Porch' });
});

test.each([
  ['taken by the server, whatever the gateway says', false, {}, undefined, 'Successful operation'],
  ['refused by the server', false, { error: 'The home is locked' }, undefined, 'The home is locked'],
  ['refused by the server, though the gateway is on the LAN', true, { error: 'The home is locked' }, [], 'The home is locked'],
  ['taken by the gateway on the LAN, though there is no internet', true, undefined, [], 'Successful operation'],
  ['refused by the gateway on the LAN, while there is no internet', true, undefined, undefined, 'Operation failed'],
])('the name of an indoor unit is %s', async (_, isOnLan, reply, written, said) => {
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = isOnLan;
  const names = [{ name: 'Attic', subDevices: [] }, { name: 'Hall', subDevices: [{ id: 1, name: 'One', roomId: 1 }] }];
  let sent;
  jest.spyOn(climateGateway.names2, 'change').mockImplementation(async edit => {
    sent = edit(names);
    return written;
  });
  const atServer = jest.spyOn(AirSystemService, 'updateDeviceNameById').mockReturnValue(reply ? Promise.resolve(reply as never) : new Promise(() => {}));
  writeHome('homeAirSystemDevices', { airSystems: [{ index: 2, airSystemName: 'Hall', versionType: 'system2', name: 'Known' }] } as never);
  const { page, visited } = openMore(indoor);
  await new Promise(resolve => setTimeout(resolve));
  page.rename('Two');
  jest.useFakeTimers();
  void page.save();
  await jest.advanceTimersByTimeAsync(reply ? 0 : 3000);
  jest.useRealTimers();
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
  const isSaved = said === 'Successful operation';
  expect(atServer.mock.calls).toEqual([[2, 'air', 'Two', 3, 'system2', 'Hall']]);
  expect(sent).toEqual(isSaved || !reply ? [names[0], { name: 'Hall', subDevices: [...names[1].subDevices, { id: 2, name: 'Two', roomId: 3 }] }] : undefined);
  expect([toast(), visited.length, readHome('homeAirSystemDevices')!.airSystems[0].name]).toEqual([said, Number(isSaved), isSaved ? 'Two' : 'Known']);
});

test.each([
  ['second generation', indoor, 'units2', [{ name: 'Attic', iraccDeviceStatus: [] }, { name: 'Hall', iraccDeviceStatus: [{ id: 2 }] }], [{ name: 'Hall', iraccDeviceStatus: [{ id: 1 }] }], [{ name: 'Attic', iraccDeviceStatus: [{ id: 1 }] }, { name: 'Hall', iraccDeviceStatus: [] }], 'airSystem2DeviceDelete'],
  ['first generation', { ...indoor, versionType: 'system1', airSystemName: '' }, 'units', [{ id: '2', type: 'iracc' }], [{ id: 1, type: 'iracc' }, { id: 2, type: 'ovd8' }], [{ id: 1, type: 'ovd8' }], 'airSystemDelete'],
] as const)('an indoor unit that was taken out can be deleted, but not while its air gateway is off: %s', async (_, item, list, reported, others, off, operation) => {
  jest.spyOn(HomeApiV5Table, 'airSystemGetByParam').mockResolvedValue({ uid: 'own' } as never);
  const deletion = jest.spyOn(HomeApiV5Table, operation).mockResolvedValueOnce({ error: 'The home is locked' }).mockResolvedValue({});
  const telling = jest.spyOn(climateGateway, list);
  const isMissing = async (told?: object) => {
    telling.mockResolvedValueOnce(told as never);
    const opened = openMore(item);
    await new Promise(resolve => setTimeout(resolve));
    return [opened.page.state.isMissing, opened] as const;
  };
  const [[silent], [there], [isOff], [missing, { page, visited }]] = [await isMissing(), await isMissing(reported), await isMissing(off), await isMissing(others)];
  expect([silent, there, isOff, missing]).toEqual([false, false, false, true]);
  await page.deleteMissing();
  expect([toast(), visited]).toEqual(['The home is locked', []]);
  await page.deleteMissing();
  expect([toast(), visited, deletion.mock.calls.length]).toEqual(['Successful deleted', ['back 2'], 2]);
});

test('an indoor unit can change rooms although its default name contains forbidden characters', async () => {
  const move = jest.spyOn(saving, 'saveAirUnit').mockResolvedValue(true);
  const { page } = openMore({ ...panel, name: '0(Hall)', pid: 211 });
  page.setState({ roomId: 2 });
  await page.save();
  expect([move.mock.lastCall?.[1], toast()]).toEqual([{ roomId: 2 }, 'Successful operation']);
  page.rename('0(Porch)');
  await page.save();
  expect(move).toHaveBeenCalledTimes(1);
});

test('changing the room of a unit keeps the name that somebody else has given it meanwhile', async () => {
  const atServer = jest.spyOn(AirSystemService, 'updateDeviceNameById').mockResolvedValue({} as never);
  jest.spyOn(climateGateway.names2, 'change').mockResolvedValue([]);
  const { page, callback } = openMore(indoor);
  await new Promise(resolve => setTimeout(resolve));
  jest.mocked(HomeApiV5Table.airSystem2DeviceGetByParam).mockResolvedValue({ name: 'Porch', groupId: 3 } as never);
  page.setState({ roomId: 5 });
  await page.save();
  expect(atServer).toHaveBeenCalledWith(2, 'air', 'Porch', 5, 'system2', 'Hall');
  page.unmount();
  expect(callback.mock.lastCall[0]).not.toHaveProperty('name');
});

test('changes by somebody else show, while a name that the user has typed stays', async () => {
  const { page } = openMore(indoor);
  await new Promise(resolve => setTimeout(resolve));
  page.rename('Den');
  events.emit('air_change', [{ ...indoor, id: 9, name: 'Another' }, { ...indoor, name: 'Porch', roomId: 5 }]);
  expect([page.name, page.state.item]).toMatchObject(['Den', { name: 'Porch', roomId: 5 }]);
});

test('an indoor unit without a name is called by its number', async () => {
  jest.spyOn(AirSystemService, 'updateDeviceNameById').mockResolvedValue({} as never);
  jest.spyOn(climateGateway.names2, 'change').mockResolvedValue([]);
  const { page, callback } = openMore(indoor);
  page.rename(' ');
  await page.save();
  page.unmount();
  expect(callback).toHaveBeenCalledWith({ name: '2(Hall)' });
});
