import * as gateway from '../../../cloud/askGateway';
import { AirSystemService } from '../../../cloud/services/AirSystemService';
import { HomeApiV5Table } from '../../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../../core/AppGlobals';
import { feedback, hideToast } from '../../../core/feedback';
import type { AirUnitName } from '../../../core/types/gateway';
import * as airSystems from '../../../home/data/ServerUtil/airSystems';
import { recordingNavigator } from '../../screen.fixture';
import { OrvaneIpSetting } from '../OrvaneIpSetting';
import { OrvaneSetting } from '../OrvaneSetting/OrvaneSetting';
import { OrvaneGateWaySetting } from './OrvaneGateWaySetting';

const [hall, attic] = [{ id: 2, name: 'Hall', roomId: 5 }, { id: 7, name: 'Attic', roomId: 3 }];
const bound = (index: number, ...iraccIndex: number[]) => ({ type: 'ovd8', index, iraccIndex });
const onMesh = { type: 'tcMesh', index: 0, mac: 'c82b03e90011', iraccIndex: [4] };
const item = { uid: 'own', index: -1, type: 'system1', systemType: 'orvane', name: 'Panels', gatewayIp: '10.0.0.1', port: '80' };

/** What the home gateway holds. */
let kept: { devices: object[]; bind: object[]; ip: string };
let isSilent: boolean;
/** What the server was told. */
let recorded: unknown[];
let navigator: ReturnType<typeof recordingNavigator>;

const settled = () => new Promise(setImmediate);

beforeEach(() => {
  [kept, isSilent, recorded, navigator] = [{ devices: [hall, attic], bind: [onMesh, bound(2, 1), bound(7, 3, 5)], ip: '10.0.0.1' }, false, [], recordingNavigator()];
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', HOMEKIT_IP: '192.168.1.2' });
  hideToast();
  jest.spyOn(gateway, 'askGateway').mockImplementation(async (path, body) => {
    if (isSilent) return undefined;
    Object.assign(kept, body);
    return structuredClone({ success: true, status: true, port: '80', ...kept, ...(path.includes('iracc') && { devices: [{ id: 3, name: 'Study' }] }) }) as never;
  });
  jest.spyOn(gateway, 'tellGateway').mockImplementation(async (_, body) => !isSilent && !!Object.assign(kept, body));
  const record = async (...sent: unknown[]) => (recorded.push(sent), { uid: 'new' }) as never;
  for (const name of ['addOrvane', 'addOrvaneGateway', 'updateOrvaneGateway', 'deleteDeviceById', 'deleteSystemDevices'] as const) jest.spyOn(AirSystemService, name).mockImplementation(record);
  jest.spyOn(HomeApiV5Table, 'airSystemDelete').mockImplementation(record);
});

async function openPanel(panel?: AirUnitName) {
  const answers: unknown[] = [];
  const page = new OrvaneSetting({ item: panel, taken: [hall.id], callback: saved => void answers.push(saved) }, navigator);
  page.mount();
  await settled();
  return { page, answers };
}

test('a panel is saved under its number, with its room, and the other bindings stay', async () => {
  const { page, answers } = await openPanel(attic);
  expect(page.state.units).toEqual([{ id: 3, name: 'Study' }, { id: 5, name: '5' }]);
  page.setState({ units: [{ id: 5, name: '5' }], name: 'Loft' });
  kept.bind.push(bound(9, 9));
  await page.done();
  expect(kept.bind).toEqual([onMesh, bound(2, 1), bound(7, 5), bound(9, 9)]);
  expect([answers, recorded, navigator.visited]).toEqual([[{ ...attic, name: 'Loft' }], [[7, 'Loft', 3]], ['back']]);

  const { page: added } = await openPanel();
  added.setState({ name: 'Porch', deviceId: 'x' });
  await added.done();
  expect(feedback.get().toast?.text).toBe('Please enter the device ID');
  added.setState({ deviceId: '02' });
  await added.done();
  expect(feedback.get().toast?.text).toBe('The device ID already exists, please re-enter');
  // The panels on the mesh have this number too.
  added.setState({ deviceId: '0' });
  await added.done();
  expect(kept.bind).toEqual([onMesh, bound(2, 1), bound(7, 5), bound(9, 9), bound(0)]);
  expect(kept.devices).toEqual([hall, { ...attic, name: 'Loft' }, { id: 0, name: 'Porch', roomId: 0 }]);
});

test('the panel that was opened is deleted, whatever number is typed', async () => {
  const { page, answers } = await openPanel(attic);
  page.setState({ deviceId: '2' });
  await page.delete();
  expect([kept.bind, kept.devices, answers]).toEqual([[onMesh, bound(2, 1)], [hall], [undefined]]);
  expect(recorded).toEqual([[7, 'orvane']]);
});

test('an Orvane panel can\'t be saved or deleted while the home gateway doesn\'t answer', async () => {
  isSilent = true;
  const { page, answers } = await openPanel(attic);
  await page.done();
  expect(page.state.hasLoadFailed).toBe(true);
  isSilent = false;
  await page.load();
  isSilent = true;
  await page.done();
  await page.delete();
  expect([feedback.get().toast?.text, answers, recorded, navigator.visited]).toEqual(['Operation failed', [], [], []]);
  expect([kept.bind, kept.devices]).toEqual([[onMesh, bound(2, 1), bound(7, 3, 5)], [hall, attic]]);
});

test('a new Orvane gateway shows the panels that were saved, and gets a record with its address', async () => {
  const opened: Record<string, (saved?: object) => void> = {};
  const page = new OrvaneGateWaySetting({ systemType: 'orvane' }, { ...navigator, navigate: (route: string, params: never) => void (opened[route] = (params as { callback: () => void }).callback) } as never);
  page.mount();
  page.setState({ name: 'Panels' });
  page.openAddress();
  opened.OrvaneIpSetting({ ip: '10.0.0.2', port: '80' });
  page.openPanel(attic);
  opened.OrvaneSetting({ ...attic, name: 'Loft' });
  page.openPanel();
  opened.OrvaneSetting({ id: 8, name: 'Porch', roomId: 0 });
  expect(page.state.panels).toEqual([{ ...attic, name: 'Loft' }, { id: 8, name: 'Porch', roomId: 0 }]);
  await page.done();
  expect([recorded, navigator.visited]).toEqual([[['Panels', '10.0.0.2', '80']], ['back']]);
});

test('a deleted gateway takes its panels along, and only once the server has agreed', async () => {
  const page = new OrvaneGateWaySetting({ item, systemType: 'orvane' }, navigator);
  page.mount();
  await settled();
  AppGlobals.AUTHORITY = 'user';
  await page.delete();
  expect(recorded).toEqual([]);
  AppGlobals.AUTHORITY = 'owner';
  isSilent = true;
  await page.delete();
  expect(recorded).toEqual([]);
  isSilent = false;
  const before = structuredClone(kept);
  jest.spyOn(airSystems, 'loadHomeAirSystems').mockResolvedValue({ gateways: [item] } as never);
  jest.mocked(HomeApiV5Table.airSystemDelete).mockResolvedValueOnce({ error: 'The home is locked' });
  await page.delete();
  expect([feedback.get().toast?.text, kept]).toEqual(['The home is locked', before]);
  await page.delete();
  expect([recorded, kept, navigator.visited]).toEqual([[[{ uid: 'own' }], ['orvane']], { devices: [], bind: [onMesh], ip: '', port: '', type: 'ovd8' }, ['back']]);
});

test('an address that is typed counts for the gateway page at once, and a late answer does not replace it', async () => {
  const callback = jest.fn();
  const page = new OrvaneIpSetting({ ip: '', port: '', isAdd: false, callback }, navigator);
  page.mount();
  page.show({ ip: '10.0.0.9' });
  await settled();
  expect([page.state, callback.mock.lastCall]).toMatchObject([{ ip: '10.0.0.9', isOnline: true }, [{ ip: '10.0.0.9', port: '' }]]);
});
