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
  ['one with mains tells it to the mesh too', 6, 0, true],
  ['one that sleeps cannot be named', 14, 0, false],
  ['one that could be a switch has its records behind that', 68, 2, false],
])('a sensor\'s name and sensitivity come to the home\'s records: %s', async (_, pid, recorded, isNamed) => {
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({ attr: { panel: { bgLevel: 5 }, sensor: { luxLimit: 7 } } } as never);
  const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValue(ok);
  await saveSensor({ ...sensor, pid, name: 'Hall', sensitivity: 6550 });
  const calls = bridge.sent().map(([call]) => call);
  expect([calls.includes('sensorSettingSensitivitySet'), calls.includes('deviceNameSet')]).toEqual([true, isNamed]);
  expect(update).toHaveBeenCalledWith(SENSOR, recorded, { name: 'Hall', attr: { panel: { bgLevel: 5 }, sensor: { luxLimit: 7, sensitivity: 6550 } } });
  expect(readHome('homeDeviceUnitGroups')!.deviceUnits.find(({ unit: index }) => index === recorded)!.name).toBe('Hall');
});

test('a room counts once the sensor is in it, and what the server refuses is told', async () => {
  const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnitGroups').mockResolvedValue(ok);
  jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValue({ error: 'No such unit' } as never);
  const saving = saveSensor({ ...sensor, pid: 6, name: 'Hall', roomId: 66 });
  await new Promise(resolve => setTimeout(resolve));
  expect([update.mock.calls, feedback.get().toast?.text]).toEqual([[], 'No such unit']);
  bridge.report('allDevicesGroup', { [SENSOR]: [{ unit: 0, groups: [64, 66] }] });
  await saving;
  expect([update.mock.calls, bridge.sent().find(([call]) => call === 'setGroups')]).toEqual([[[SENSOR, 0, [64, 66]]], ['setGroups', LAMP_BYTES, 0, [64, 66]]]);
});

test('of two names the later one stays, however slow the server is with the first; a room waits for no name', async () => {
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
