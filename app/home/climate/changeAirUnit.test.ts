import { AirSystemService } from '../../cloud/services/AirSystemService';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import type { AirValue } from '../../commands/changePanelUnit';
import { climateGateway } from '../../commands/climateGateway';
import { AppGlobals } from '../../core/AppGlobals';
import { feedback, hideToast } from '../../core/feedback';
import type { AirUnit } from '../../core/types/air';
import { bridge, joinMesh, LAMP as PANEL, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { airUnit } from './airUnit.fixture';
import { changeAirUnit } from './changeAirUnit';

const toast = () => feedback.get().toast?.text;
beforeEach(() => {
  jest.restoreAllMocks();
  hideToast();
});

describe('an air unit behind the home gateway', () => {
  const second: Partial<AirUnit> = { versionType: 'system2', airSystemName: 'Hall' };
  const orvane: Partial<AirUnit> = { type: 'ovd8', systemType: 'orvane' };

  test.each<[string, Partial<AirUnit>, AirValue, number, object, unknown[]]>([
    ['cooling', {}, 'mode', 2, { action: 'mode', value: 2, type: 'iracc' }, ['record', 2, true, 2, 2, 0, 'system1', '', 'mode']],
    ['off', orvane, 'mode', 8, { action: 'onoff', value: 0, type: 'ovd8' }, ['record', 0, false, 8, 0, 0, 'system1', '', 'onOff']],
    ['wind speed', second, 'windSpeed', 5, { action: 'windSpeed', value: 5, name: 'Hall' }, [3, 1, true, 5, 5, 0, 'system2', 'Hall', 'windSpeed']],
    ['temperature', second, 'settingTemperature', 26, { action: 'temperature', value: 26, name: 'Hall' }, [3, 3, true, 0, 0, 26, 'system2', 'Hall', 'settingTemperature']],
  ])('is controlled by its number on the LAN, otherwise through the server: %s', async (_, own, name, value, command, control) => {
    const item = { ...airUnit, id: 3, ...own };
    const direct = jest.spyOn(climateGateway, own === second ? 'control2' : 'control').mockResolvedValue(true);
    const server = jest.spyOn(AirSystemService, 'controlSystem').mockResolvedValue({});
    const record = jest.spyOn(HomeApiV5Table, 'airSystemGetByParam').mockResolvedValue({ uid: 'record' } as never);
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
    expect([await changeAirUnit(item, name, value), toast()]).toEqual([true, 'Successful operation']);
    expect([direct.mock.calls, server.mock.calls]).toEqual([[[{ id: 3, ...command }]], []]);
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
    await changeAirUnit(item, name, value);
    expect([direct.mock.calls.length, server.mock.calls]).toEqual([1, [control]]);
    await changeAirUnit({ ...item, uid: 'known' }, name, value);
    expect(record).toHaveBeenCalledTimes(own === second ? 0 : 1);
  });

  test('shows the error text of the server if a change is rejected', async () => {
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
    jest.spyOn(climateGateway, 'control').mockResolvedValue(false);
    expect([await changeAirUnit(airUnit, 'mode', 1), toast()]).toEqual([false, 'Operation failed']);
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
    const control = jest.spyOn(AirSystemService, 'controlSystem').mockResolvedValue({ error: 'The unit is locked' });
    expect([await changeAirUnit({ ...airUnit, uid: 'known' }, 'mode', 1), toast()]).toEqual([false, 'The unit is locked']);
    jest.spyOn(HomeApiV5Table, 'airSystemGetByParam').mockResolvedValue({ error: 'air system not found' });
    expect([await changeAirUnit(airUnit, 'mode', 1), toast(), control.mock.calls.length]).toEqual([false, 'air system not found', 1]);
  });
});

test.each([['changed', 2, true], ['unchanged', 1, false]])('if the gateway doesn\'t confirm a change, its later state decides: %s', async (_, mode, isTaken) => {
  jest.useFakeTimers();
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  jest.spyOn(climateGateway, 'control').mockImplementation(async () => (RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false));
  const before = { id: 1, name: '', type: 'iracc', onoff: true, mode: 1, windSpeed: 1, settingTemperature: 24, environmentTemperature: 20 };
  jest.spyOn(climateGateway, 'units').mockResolvedValueOnce([before]).mockResolvedValue([{ ...before, mode }]);
  const outcome = changeAirUnit(airUnit, 'mode', 2);
  await jest.advanceTimersByTimeAsync(3000);
  expect([await outcome, toast()]).toEqual([isTaken, isTaken ? 'Successful operation' : 'Operation failed']);
  jest.useRealTimers();
});

test('a change fails soon if the gateway can\'t be reached in any way', async () => {
  jest.useFakeTimers();
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  jest.spyOn(climateGateway, 'control').mockImplementation(async () => (RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false));
  const asked = jest.spyOn(climateGateway, 'units').mockResolvedValue(undefined);
  const outcome = changeAirUnit(airUnit, 'mode', 2);
  await jest.advanceTimersByTimeAsync(1000);
  expect([await outcome, toast(), asked.mock.calls.length]).toEqual([false, 'Operation failed', 1]);
  jest.useRealTimers();
});

describe('an air unit behind a panel', () => {
  const panel: AirUnit = { ...airUnit, id: PANEL, type: 'HVAC', systemType: 'HVAC', versionType: 'HVAC', onOff: false, mode: 8 };
  const frames = () => bridge.sent().map(call => call.at(-1));
  const answer = (data: number[]) => bridge.report('onVendorDataReceived', { opcode: 0xffb0, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, data });

  beforeEach(() => void jest.useFakeTimers());
  afterEach(() => void jest.useRealTimers());

  test.each<[string, number, Partial<AirUnit>, AirValue, number, number[][], ...reports: number[][]]>([
    ['cooling, which also switches it on', 122, {}, 'mode', 2, [[2, 2, 0, 0], [2, 1, 0, 1]], [1, 2, 0, 0], [1, 1, 0, 1]],
    ['floor heating', 122, { airType: 2, airIndex: 1 }, 'mode', 1, [[2, 7, 0, 1]], [1, 1, 0, 0, 7, 0, 1]],
    ['fresh air', 122, { airType: 3, airIndex: 2 }, 'windSpeed', 3, [[2, 13, 0, 3]], [1, 13, 0, 3]],
    ['one indoor unit', 211, { airIndex: 3 }, 'settingTemperature', 26, [[168, 3, 4, 1, 4]], [160, 0, 0, 0, 0, 0, 0, 254, 0, 3, 4, 1, 4]],
    ['all indoor units', 211, { airIndex: 255, mode: 2 }, 'mode', 8, [[167, 255, 255, 0, 0, 0x7f, 0x44]], [160, 0, 0, 0, 0, 0, 0, 254, 0, 1, 1, 0, 0]],
  ])('is changed once the panel confirms it: %s', async (_, pid, own, name, value, expected, ...reports) => {
    joinMesh([unit({ pid, cid: 32771 })]);
    const outcome = changeAirUnit({ ...panel, ...own }, name, value);
    expect(frames()).toEqual(expected);
    reports.forEach(answer);
    expect([await outcome, toast()]).toEqual([true, 'Successful operation']);
  });

  test('isn\'t changed if the panel doesn\'t confirm it after another request', async () => {
    joinMesh([unit({ pid: 122, cid: 32771 })]);
    const outcome = changeAirUnit(panel, 'mode', 2);
    answer([1, 1, 0, 0, 2, 0, 0]);
    await jest.advanceTimersByTimeAsync(1500);
    expect(frames()).toEqual([[2, 2, 0, 0], [2, 1, 0, 1], [0]]);
    await jest.advanceTimersByTimeAsync(5000);
    expect([await outcome, toast()]).toEqual([false, 'Operation failed']);
  });
});
