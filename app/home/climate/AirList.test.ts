import { AirSystemService } from '../../cloud/services/AirSystemService';
import { climateGateway } from '../../commands/climateGateway';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { ConfigStore } from '../../core/ConfigStore';
import { editHome, writeHome } from '../../core/homeDocuments';
import { type Navigator, Screen } from '../../core/Screen';
import type { AirUnit } from '../../core/types/air';
import type { DeviceUnit } from '../../core/types/cloud';
import type { HomeAirDevice } from '../../core/types/home';
import { bridge, joinMesh, LAMP as PANEL, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { tellUnits } from '../../mesh/devices/units';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { AirList } from './AirList';

class Page extends Screen<object> {
  state = {};
}

const pages: Page[] = [];

function open(about: Parameters<AirList['open']>[0]) {
  const page = new Page({}, {} as Navigator);
  pages.push(page);
  const list = new AirList(page, () => {});
  page.mount();
  list.open(about);
  return list;
}

const rest = (ms = 0) => jest.advanceTimersByTimeAsync(ms + 200);
const shown = ({ units }: AirList) => units.filter(({ bind }) => !bind).map(({ name, roomName, onOff }) => `${name} · ${roomName}${onOff ? ' · on' : ''}`);
const reportFrom = (addr: number[], ...data: number[]) => events.emit('air_hvac_setting', { opcode: 0xffb0, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr, data });
const report = (...data: number[]) => reportFrom(LAMP_BYTES, ...data);
const frames = () => bridge.sent().map(call => call.at(-1));

const state = { onoff: true, mode: 2, windSpeed: 2, settingTemperature: 24, environmentTemperature: 26 };
const living = { ...state, id: 1, name: 'Living', type: 'iracc' };
const record = { uid: 'record-1', index: 1, systemType: 'air', name: 'Sofa', groupId: 1, versionType: 'system1' } as HomeAirDevice;
const hall = { ...record, uid: 'record-2', airSystemName: 'Hall', name: '', groupId: 0, versionType: 'system2' } as HomeAirDevice;

beforeEach(() => {
  jest.useFakeTimers();
  joinMesh([]);
  Object.assign(AppGlobals, { AUTHORITY: 'owner', HOMEKIT_IP: '192.168.1.2' });
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  writeHome('homeGroup', { groups: [{ groupId: 1, groupType: AppGlobals.GROUP_TYPE_LIGHT, name: 'Lounge', sort: 0 }] } as never);
  writeHome('homeAirSystemDevices', { airSystems: [record, hall] });
  jest.spyOn(climateGateway, 'units').mockResolvedValue([living]);
  jest.spyOn(climateGateway, 'units2').mockResolvedValue([]);
  jest.spyOn(climateGateway.names, 'read').mockResolvedValue([]);
  jest.spyOn(climateGateway.names2, 'read').mockResolvedValue([]);
  jest.spyOn(AirSystemService, 'getBindList').mockResolvedValue({ panels: [] });
  jest.spyOn(AirSystemService, 'getAllDevices').mockResolvedValue({ error: 'no answer' } as never);
  jest.spyOn(AirSystemService, 'syncDevices').mockResolvedValue();
  jest.spyOn(AirSystemService, 'syncDevicesNew').mockResolvedValue();
});

afterEach(() => {
  ConfigStore.putValue('advancedSettings', '0');
  for (const page of pages.splice(0)) page.unmount();
  jest.restoreAllMocks();
  jest.useRealTimers();
});

describe('air units behind the home gateway', () => {
  test('are listed before the server answers, which then adds names and rooms', async () => {
    writeHome('homeAirSystemDevices', {} as never);
    let answer = (_: object) => {};
    jest.spyOn(AirSystemService, 'getAllDevices').mockReturnValue(new Promise(resolve => { answer = resolve as never; }));
    jest.spyOn(AirSystemService, 'getAllSystem2').mockResolvedValue({ airSystems: [] } as never);
    jest.spyOn(AirSystemService, 'getAllDevicesNew').mockResolvedValue({ airSystemDevices: [hall] } as never);
    const list = open({ systemType: 'air' });
    await rest();
    expect(shown(list)).toEqual(['Living · Whole house · on']);
    answer({ airSystems: [{ ...record, onOff: false }, { ...record, index: 2, uid: 'record-3', systemType: 'orvane', name: '', groupId: 1 }, { ...record, index: -1 }] });
    await rest();
    expect(shown(list)).toEqual(['Sofa · Lounge · on', '2 · Lounge', '1(Hall) · Whole house']);
    expect(list.units.map(({ id, uid, type }) => [id, uid, type])).toEqual([[1, 'record-1', 'iracc'], [2, 'record-3', 'ovd8'], [1, undefined, 'iracc']]);
  });

  test('keep the room from the gateway if the server has none yet', async () => {
    jest.spyOn(climateGateway.names, 'read').mockResolvedValue([{ id: 1, name: 'Living', roomId: 1 }]);
    writeHome('homeAirSystemDevices', { airSystems: [{ ...record, groupId: -1 }] });
    const list = open({ systemType: 'air' });
    await rest();
    expect(shown(list)).toEqual(['Sofa · Lounge · on']);
  });

  test('show the latest answer, and keep values that the gateway doesn\'t report', async () => {
    const answers: ((units: object[] | undefined) => void)[] = [];
    jest.spyOn(climateGateway, 'units').mockImplementation(() => new Promise(resolve => answers.push(resolve as never)));
    const list = open({ systemType: 'air' });
    await rest();
    list.refresh();
    list.refresh();
    answers[0]([{ id: 1, name: 'Living', type: 'iracc' }]);
    await rest();
    expect(list.units[0]).toMatchObject({ onOff: false, mode: 8, settingTemperature: 16, environmentTemperature: 26 });
    answers[1]([{ ...living, onoff: false }]);
    await rest();
    expect([shown(list)[0], answers.length]).toEqual(['Sofa · Lounge', 2]);
    list.refresh();
    answers[2](undefined);
    await rest();
    expect(list.units[0]).toMatchObject({ name: 'Sofa', mode: 8, settingTemperature: 24 });
  });

  test('show stored values while the gateway doesn\'t answer, then those of the server', async () => {
    let fail = () => {};
    jest.spyOn(climateGateway, 'units').mockReturnValue(new Promise(resolve => { fail = () => resolve(undefined); }));
    jest.spyOn(climateGateway, 'units2').mockResolvedValue(undefined);
    const list = open({ systemType: 'air' });
    await rest(500);
    expect(shown(list)).toEqual(['Sofa · Lounge', '1(Hall) · Whole house']);
    jest.spyOn(AirSystemService, 'getAllDevices').mockResolvedValue({ airSystems: [{ ...record, onOff: true }] } as never);
    jest.spyOn(AirSystemService, 'getAllSystem2').mockResolvedValue({ airSystems: [] } as never);
    jest.spyOn(AirSystemService, 'getAllDevicesNew').mockResolvedValue({ airSystemDevices: [] } as never);
    fail();
    await rest();
    expect(shown(list)).toEqual(['Sofa · Lounge · on']);
  });

  test('keep a changed value despite an older answer of the server, and follow later ones', async () => {
    const list = open({ systemType: 'air' });
    await rest();
    jest.spyOn(climateGateway, 'units').mockResolvedValue(undefined);
    jest.spyOn(climateGateway, 'units2').mockResolvedValue(undefined);
    let answer = (_: object) => {};
    jest.spyOn(AirSystemService, 'getAllDevices').mockReturnValue(new Promise(resolve => { answer = resolve as never; }));
    jest.spyOn(AirSystemService, 'getAllSystem2').mockResolvedValue({ airSystems: [] } as never);
    jest.spyOn(AirSystemService, 'getAllDevicesNew').mockResolvedValue({ airSystemDevices: [] } as never);
    list.refresh();
    await rest();
    events.emit('update_air_setting', { unit: list.units[0], taken: { settingTemperature: 25 } });
    answer({ airSystems: [record] });
    await rest();
    expect(list.units[0].settingTemperature).toBe(25);

    for (const [isOnLan, onOff] of [[false, false], [true, true]]) {
      RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = isOnLan;
      writeHome('homeAirSystemDevices', { airSystems: [{ ...record, onOff }] });
      list.refresh();
      await rest();
      expect(list.units[0].onOff).toBe(onOff);
    }
  });

  test('keep their order even if they have the same number', async () => {
    const gateways = ['Attic', 'Hall'].map(name => ({ name, iraccDeviceStatus: [{ ...state, id: 1, name: '' }] }));
    writeHome('homeAirSystemDevices', { airSystems: [hall, { ...hall, airSystemName: 'Attic' } as HomeAirDevice] });
    jest.spyOn(climateGateway, 'units').mockResolvedValue([]);
    jest.spyOn(climateGateway, 'units2').mockImplementation(() => new Promise(resolve => setTimeout(resolve, 1000, gateways)));
    const list = open({ systemType: 'air' });
    await rest(500);
    expect(shown(list)).toEqual(['1(Attic) · Whole house', '1(Hall) · Whole house']);
    await rest(500);
    expect(shown(list)).toEqual(['1(Attic) · Whole house · on', '1(Hall) · Whole house · on']);
  });

  test('ignore an answer that is older than a change by the user', async () => {
    const answers: ((units: object[] | undefined) => void)[] = [];
    jest.spyOn(climateGateway, 'units').mockImplementation(() => new Promise(resolve => answers.push(resolve as never)));
    const told = jest.fn<void, [readonly AirUnit[]]>();
    const end = events.on('air_change', told);
    const list = open({ systemType: 'air' });
    answers[0]([living]);
    await rest();
    list.refresh();
    told.mockClear();
    events.emit('update_air_setting', { unit: { ...list.units[0], mode: 1 }, taken: { settingTemperature: 25 } });
    answers[1]([living]);
    await rest();
    answers[2]([{ ...living, settingTemperature: 25, windSpeed: 3 }]);
    await rest();
    expect(told.mock.calls.map(([[unit]]) => [unit.settingTemperature, unit.windSpeed])).toEqual([[25, 2], [25, 3]]);
    end();
  });

  test.each([
    ['an owner with a list from the gateway', 'owner', [living], true, 1],
    ['a member without rights', 'user', [living], true, 0],
    ['an empty list', 'owner', [], true, 0],
    ['a failed request', 'owner', undefined, true, 0],
    ['records of the server', 'owner', [living], false, 0],
  ])('are only synced to the server by an owner with a list from the gateway: %s', async (_, AUTHORITY, units, isOnLan, times) => {
    Object.assign(AppGlobals, { AUTHORITY });
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = isOnLan;
    jest.spyOn(climateGateway, 'units').mockResolvedValue(units);
    const list = open({ systemType: 'air' });
    await rest();
    list.refresh();
    await rest();
    expect([jest.mocked(AirSystemService.syncDevices).mock.calls.length, shown(list)[0].split(' ·')[0]]).toEqual([times, 'Sofa']);
  });

  test('are requested from a new gateway until it has them, also through the cloud', async () => {
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
    const attic = { name: 'Attic', iraccDeviceStatus: undefined as object[] | undefined };
    const ask = jest.spyOn(climateGateway, 'units2').mockImplementation(async () => [{ ...attic }] as never);
    const list = open({ systemType: 'air', awaited: 'Attic' });
    await rest(2000);
    expect([list.isWaiting, jest.mocked(AirSystemService.syncDevicesNew).mock.calls.length]).toEqual([true, 0]);
    attic.iraccDeviceStatus = [{ ...state, id: 1, name: '' }, { ...state, id: 2, name: 'Desk', bind: true }];
    await rest(1000);
    const asked = ask.mock.calls.length;
    await rest(5000);
    expect([list.isWaiting, ask.mock.calls.length, shown(list)]).toEqual([false, asked, ['Sofa · Lounge · on', '1(Attic) · Whole house · on', '1(Hall) · Whole house']]);
    expect(AirSystemService.syncDevicesNew).toHaveBeenCalledTimes(1);
    ConfigStore.putValue('advancedSettings', '1');
    list.refresh();
    await rest();
    expect(shown(list)).toContain('Desk · Whole house · on');
  });

  test.each(['system1', 'system2'])('end the offline warning of a new gateway when they arrive late: %s', async type => {
    const hasMany = type === 'system2';
    writeHome('homeAirSystem', { airSystems: [{ uid: 'attic', name: 'Attic', systemType: 'air', type }] } as never);
    const told = jest.spyOn(climateGateway, hasMany ? 'units2' : 'units').mockResolvedValue([]);
    const list = open({ systemType: 'air', awaited: 'Attic' });
    await rest(25_000);
    expect([list.isWaiting, list.silentGateway]).toEqual([false, 'Attic']);
    told.mockResolvedValue((hasMany ? [{ name: 'Attic', iraccDeviceStatus: [{ ...state, id: 1, name: '' }] }] : [living]) as never);
    await rest(2000);
    const asked = told.mock.calls.length;
    await rest(25_000);
    expect([list.isWaiting, list.silentGateway, told.mock.calls.length]).toEqual([false, undefined, asked]);
    list.refresh();
    expect(list.isWaiting).toBe(!list.units.length);
  });
});

describe('air units of panels', () => {
  const records = (pid: number, units: number[]) => writeHome('homeDeviceUnitGroups', {
    deviceUnits: units.map(number => ({ bdAddr: PANEL, unit: number, name: 'Hall', appearanceType: 'HVAC', visible: true, pid, cid: 32771, group: [64, 65] }) as DeviceUnit),
  });
  const join = (pid: number) => joinMesh([unit({ pid, apperanceType: 'HVAC', group: [64] })]);

  test('are in the list of each air type that the panel controls', async () => {
    records(122, [0, 1, 2]);
    join(122);
    const lists = [1, 2, 3].map(airType => open({ systemType: 'HVAC', airType }));
    report(1, 0, 3, 0, 7, 0, 1, 8, 0, 215);
    await rest();
    expect(lists.map(shown)).toEqual([['Hall · Lounge'], ['Hall · Lounge · on'], []]);
    expect(lists[1].units[0]).toMatchObject({ airIndex: 1, mode: 1, settingTemperature: 21.5, airTypeData: [1, 2] });
    report(1, 0, 0, 1);
    await rest();
    expect(lists.map(shown)).toEqual([['Hall · Lounge'], [], []]);
  });

  test('are requested again if the panel\'s answer was lost', async () => {
    records(122, [0]);
    join(122);
    open({ systemType: 'HVAC', airType: 1 });
    await rest(3000);
    report(1, 1, 0, 1);
    await rest(9000);
    expect(frames()).toEqual([[0], [0]]);
  });

  test('get their groups back if the panel has lost them', () => {
    records(122, [0]);
    joinMesh([unit({ pid: 122, apperanceType: 'HVAC' })]);
    open({ systemType: 'HVAC', airType: 1 });
    expect(bridge.sent()[0]).toEqual(['setGroups', LAMP_BYTES, 0, [64, 65]]);
  });

  test('are those that a gateway panel reports, except those that another panel controls', async () => {
    records(211, [...Array(64).keys(), 255]);
    join(211);
    const list = open({ systemType: 'HVAC', airType: 1 });
    const told = jest.fn<void, [readonly AirUnit[]]>();
    const end = events.on('air_change', told);
    await rest();
    expect([shown(list), frames()]).toEqual([['Hall · Lounge'], [[0], [144]]]);
    report(163, ...[0, 1, 2].flatMap(index => [index, Number(index === 1), 0, 2, 0, 240, 0, 225]));
    await rest(1000);
    expect([shown(list), frames()]).toEqual([['0(Hall) · Lounge', '1(Hall) · Lounge · on', '2(Hall) · Lounge', 'Hall · Lounge · on'], [[149]]]);
    told.mockClear();
    report(160, 0, 0, 0, 0, 0, 0, 254, 0, 2, 4, 0, 250);
    await rest();
    expect(told.mock.calls.map(([units]) => units.map(({ airIndex, settingTemperature }) => [airIndex, settingTemperature]))).toEqual([[[2, 25], [255, 25]]]);
    reportFrom([6, 5, 4, 3, 2, 1], 151, 254, 1, ...LAMP_BYTES, 1);
    report(151, 1);
    await rest();
    expect([shown(list), frames()]).toEqual([['0(Hall) · Lounge', '2(Hall) · Lounge', 'Hall · Lounge'], []]);
    events.emit('delete_device', '01:02:03:04:05:06');
    await rest();
    expect(shown(list)).toHaveLength(4);
    report(151, 0);
    expect(frames()).toEqual([[149]]);
    end();
  });

  test('are requested from a new panel even if all are hidden, and listed before they have records', async () => {
    records(122, [0, 1, 2]);
    editHome('homeDeviceUnitGroups', ({ deviceUnits }) => deviceUnits.forEach(unit => Object.assign(unit, { visible: false })));
    join(122);
    const plain = open({ systemType: 'HVAC', airType: 1 });
    expect(frames()).toEqual([[0]]);
    // The panel's report makes hidden units visible without setting their state, so the panel is asked again.
    records(122, [0, 1, 2]);
    events.emit('home_device_unit_group', { action: 'update' });
    await rest(1000);
    expect([shown(plain), frames()]).toEqual([['Hall · Lounge'], [[0]]]);
    for (let change = 0; change < 9; change++) events.emit('aircondition_change', 1);
    joinMesh([]);
    tellUnits();
    await rest();
    expect([plain.units.map(({ isLine }) => isLine), frames()]).toEqual([[false], [[0]]]);
    join(122);
    tellUnits();
    await rest();
    expect([plain.units.map(({ isLine }) => isLine), frames()]).toEqual([[true], [[0]]]);

    records(211, [255]);
    join(211);
    const list = open({ systemType: 'HVAC', airType: 1 });
    report(163, ...[0, 1].flatMap(index => [index, 1, 0, 2, 0, 240, 0, 225]));
    const names = async () => {
      events.emit('home_device_unit_group', { action: 'update' });
      await rest();
      return list.units.map(({ name }) => name);
    };
    expect(await names()).toEqual(['Hall', '0', '1']);
    records(211, [0, 1, 2, 255]);
    expect(await names()).toEqual(['0(Hall)', '1(Hall)', 'Hall']);
    editHome('homeDeviceUnitGroups', ({ deviceUnits }) => deviceUnits.at(-1)!.name = 'Office');
    expect(await names()).toEqual(['0(Hall)', '1(Hall)', 'Office']);
  });
});
