import { startInstallation, type RunningInstallation } from '../../sim/start';
import { AppGlobals } from '../core/AppGlobals';
import { settings } from '../core/settings';
import { RemoteUtil } from '../mesh/transport/RemoteUtil';
import { bindingMac, climateGateway } from './climateGateway';

let running: RunningInstallation;

beforeAll(async () => {
  running = await startInstallation();
  Object.assign(settings, running.settings);
  Object.assign(AppGlobals, { UUID: 'lakeside', MESH_DEMO: 0, HOMEKIT_IP: '127.0.0.1' });
});
afterAll(() => running.installation.stop());
beforeEach(() => {
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
});

const { units, control, names, panels, bindings, iraccAddress, orvaneAddress, setAddress, gateways2, units2, control2, names2, bindings2, freshAir, controlFreshAir } = climateGateway;

test.each<[string, () => Promise<unknown>, read: () => Promise<unknown>, unknown]>([
  ['a unit', () => control({ id: 2, type: 'iracc', action: 'temperature', value: 21 }), units, [{}, { id: 2, settingTemperature: 21 }, {}]],
  ['a unit\'s name', () => names.change(list => list.map(one => ({ ...one, name: 'Loft' }))), names.read, [{ id: 1, name: 'Loft', roomId: 1 }, { name: 'Loft' }]],
  ['a panel\'s name', () => panels.change(list => [...list, { id: 2, name: 'Attic', roomId: 3 }]), panels.read, [{ id: 1 }, { id: 2, name: 'Attic' }]],
  ['a binding', () => bindings.change(list => [...list, { type: 'ovd8', index: 1, iraccIndex: [2] }]), bindings.read, [{ iraccIndex: [2] }]],
  ['an address', () => setAddress({ ip: '192.168.1.7', port: '80', type: 'ovd8' }), orvaneAddress, { ip: '192.168.1.7', port: '80', status: true }],
  ['an empty address', () => setAddress({ ip: '', port: '', type: 'iracc' }), iraccAddress, { ip: '', status: false }],
  ['a named gateway', () => gateways2.change(list => [...list, { name: 'Attic', ip: '192.168.1.8', port: '502' }]), gateways2.read, [{ name: 'Hall' }, { name: 'Attic', conn: true }]],
  ['a unit behind a named gateway', () => control2({ name: 'Hall', id: 2, action: 'windSpeed', value: 5 }), units2, [{ name: 'Hall', iraccDeviceStatus: [{}, { id: 2, windSpeed: 5 }] }, {}]],
  ['the name of a unit behind a named gateway', () => names2.change(list => list.slice(0, 0)), names2.read, []],
  ['the binding of a unit behind a named gateway', () => bindings2.change(() => [{ type: 'tcMesh', mac: 'a1b2c3d4e5f6', iraccs: [{ name: 'Hall', id: [2] }] }]), bindings2.read, [{ iraccs: [{ id: [2] }] }]],
  ['fresh air', () => controlFreshAir({ id: 1, action: 'mode', value: 3 }), freshAir, [{ id: 1, onoff: true, mode: 3 }, {}]],
])('%s is written to the climate gateway and read back', async (_, write, read, expected) => {
  expect(await write()).toBeTruthy();
  expect(await read()).toMatchObject(expected as object);
});

test('an empty text is read as an empty list, but a failed request as no list', async () => {
  running.lan.gateways.get('lakeside')!.services.airSystems.bind = '' as never;
  expect(await bindings.read()).toEqual([]);
  running.installation.faults.push({ route: '/lan/lakeside/9090/3rd', kind: 'status', value: 500 });
  expect([await bindings.read(), await bindings.change(() => []), await control({ id: 2, type: 'iracc', action: 'onoff', value: 0 })]).toEqual([undefined, undefined, false]);
});

test('if the gateway refuses to return a list, the list doesn\'t count as empty and isn\'t written back', async () => {
  const fetched = jest.spyOn(globalThis, 'fetch').mockResolvedValue({ status: 200, text: async () => '{"success":false}' } as Response);
  const added = await gateways2.change(list => [...list, { name: 'Loft', ip: '192.168.1.9', port: '502' }]);
  const methods = fetched.mock.calls.map(([, request]) => request?.method);
  fetched.mockRestore();
  expect([added, methods]).toEqual([undefined, ['GET']]);
});

test('the address of a panel is normalised to lower case without colons', () => {
  expect(['A1:B2:C3:D4:E5:F6', 'a1b2c3d4e5f6'].map(bindingMac)).toEqual(['a1b2c3d4e5f6', 'a1b2c3d4e5f6']);
});
