import { AppGlobals } from '../../../core/AppGlobals';
import * as constantLight from '../../../home/sensors/constantLight';
import { TimeType } from '../../../home/sensors/limits';
import { constantIllumination } from '../../../mesh/frames/sensors';
import { network } from '../../../platform/network';
import { position } from '../../../platform/position';
import { openSetting } from '../../setting.fixture';
import { EditSensorConstantIlluminance } from './EditSensorConstantIlluminance';

const stored = constantIllumination.set({ ...constantIllumination.unset, targetLux: 300, timeType: TimeType.HOURS, startMinutes: 425, endMinutes: 1110, intervalTenths: 20 }).slice(1);
const desk = { controlId: 'C0:00:00:00:00:01', index: 0, isGroup: false };
let written: jest.SpyInstance;

beforeEach(() => {
  jest.useFakeTimers();
  written = jest.spyOn(constantLight, 'setConstantLight').mockResolvedValue(true);
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  jest.spyOn(position, 'read').mockResolvedValue(undefined);
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

const home = { LONGITUDE: 8, LATITUDE: 50 };
const nowhere = { LONGITUDE: 0, LATITUDE: 0 };

test.each<[string, params: object, globals: Partial<typeof AppGlobals>, toast: string, lights: object[]]>([
  ['unchanged settings are written as they were read', { data: [desk] }, home, 'Successful operation',
    [{ targets: [desk], targetLux: 300, interval: 2, period: { timeType: TimeType.HOURS, startHour: 7, startMinute: 5, endHour: 18, endMinute: 30 } }]],
  ['nothing is written before the lamps are known', {}, home, 'Operation failed', []],
  ['a new mode begins without lamps', { data: [desk], isNewMode: true }, home, 'Successful operation', [{ targets: [], targetLux: 300 }]],
  ['a brightness is required', { isNewMode: true, constantIllumination: [] }, home, 'Sets the target illuminance value', []],
  ['a location is required for the sunrise', { data: [desk] }, nowhere, 'Please turn on targeting', []],
])('saving a constant brightness: %s', async (_, params, globals, text, lights) => {
  const callback = jest.fn();
  const { page, pass, toast } = await openSetting(EditSensorConstantIlluminance, {
    unitIndex: 0, pid: 6, cid: 32771, version: '', constantIllumination: stored, isNormalMode: true, callback, ...params,
  }, globals);
  await pass(5000);
  void page.save();
  await pass();
  expect([toast(), written.mock.calls.map(([, sent]) => sent)]).toMatchObject([text, lights]);
  expect(callback).toHaveBeenCalledTimes(lights.length);
  page.unmount();
});
