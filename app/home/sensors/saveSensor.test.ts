import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { feedback } from '../../core/feedback';
import { storeHome } from '../../core/store.fixture';
import { readHome } from '../../core/homeDocuments';
import { AppGlobals } from '../../core/AppGlobals';
import { bridge, joinMesh, LAMP as SENSOR, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { saveSensor } from './saveSensor';

const sensor = { btAddr: SENSOR, unitIndex: 0, cid: 32771 };
const ok = { error: '' } as never;

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => {
  joinMesh([unit({ apperanceType: 'sensor', group: [64, 65] })]);
  storeHome('home', { homeDeviceUnitGroups: { deviceUnits: [0, 2].map(index => ({ bdAddr: SENSOR, unit: index, name: 'Eye', group: [64, 65] })) } });
});

test.each([
  ['of a mains-powered one, which also gets its name on the mesh', 6, 0, true],
  ['of a battery one, which gets no name on the mesh', 14, 0, false],
  ['of a convertible one, whose record follows those of the switch', 68, 2, false],
])('the name and sensitivity of a sensor are saved in its record: %s', async (_, pid, recorded, isNamed) => {
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({ attr: { panel: { bgLevel: 5 }, sensor: { luxLimit: 7 } } } as never);
  const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValue(ok);
  bridge.answer('sensorSettingSensitivitySet', (_addr, _unit, sensorProperty) =>
    bridge.report('onSensorSettingChanged', { sensorProperty, sensitivity: 0, onoff: 1 }));
  await saveSensor({ ...sensor, pid, name: 'Hall', sensitivity: 65535 });
  bridge.answer('sensorSettingSensitivitySet', () => {});
  const calls = bridge.sent().map(([call]) => call);
  expect([calls.includes('sensorSettingSensitivitySet'), calls.includes('deviceNameSet')]).toEqual([true, isNamed]);
  const saved = [{ name: 'Hall' }, { attr: { panel: { bgLevel: 5 }, sensor: { luxLimit: 7, sensitivity: 65535 } } }];
  expect(update.mock.calls.slice(-2)).toEqual(saved.map(changes => [SENSOR, recorded, changes]));
  expect(readHome('homeDeviceUnitGroups')!.deviceUnits.find(({ unit: index }) => index === recorded)!.name).toBe('Hall');
});

test('the name of a sensor is recorded at once, and its sensitivity only if the sensor answers', async () => {
  jest.useFakeTimers();
  const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockClear().mockResolvedValue(ok);
  const saving = saveSensor({ ...sensor, pid: 6, name: 'Hall', sensitivity: 6550 });
  const named = [[SENSOR, 0, { name: 'Hall' }]];
  await jest.advanceTimersByTimeAsync(100);
  expect(update.mock.calls).toEqual(named);
  await jest.advanceTimersByTimeAsync(5000);
  await saving;
  expect([update.mock.calls, feedback.get().toast?.text]).toEqual([named, 'Operation failed']);
  jest.useRealTimers();
});

test('a new room is recorded once the sensor confirms it, and an error of the server is shown', async () => {
  const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnitGroups').mockResolvedValue(ok);
  jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValue({ error: 'No such unit' } as never);
  const saving = saveSensor({ ...sensor, pid: 6, name: 'Hall', roomId: 66 });
  await new Promise(resolve => setTimeout(resolve));
  expect([update.mock.calls, feedback.get().toast?.text]).toEqual([[], 'No such unit']);
  bridge.report('allDevicesGroup', { [SENSOR]: [{ unit: 0, groups: [64, 66] }] });
  await saving;
  expect([update.mock.calls, bridge.sent().find(([call]) => call === 'setGroups')]).toEqual([[[SENSOR, 0, [64, 66]]], ['setGroups', LAMP_BYTES, 0, [64, 66]]]);
});

test('the later of two names wins, even if the server is slow with the first, and a room doesn\'t wait for it', async () => {
  const answers: (() => void)[] = [];
  const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockClear().mockImplementation(() => new Promise(resolve => answers.push(() => resolve(ok))));
  jest.spyOn(DeviceUnitService, 'updateDeviceUnitGroups').mockResolvedValue({ error: 'No such room' } as never);
  const pass = () => new Promise(resolve => setTimeout(resolve));
  const savings = [saveSensor({ ...sensor, pid: 14, name: 'Hall', roomId: 66 }), saveSensor({ ...sensor, pid: 14, name: 'Stairs' })];
  await pass();
  expect([update.mock.calls.length, feedback.get().toast?.text]).toEqual([1, 'No such room']);
  answers[0]();
  await pass();
  answers[1]();
  await Promise.all(savings);
  expect(update.mock.calls.map(([, , { name }]) => name)).toEqual(['Hall', 'Stairs']);
});
