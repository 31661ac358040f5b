import { climateGateway } from '../../../commands/climateGateway';
import { AppGlobals } from '../../../core/AppGlobals';
import { feedback, hideToast } from '../../../core/feedback';
import type { ParamsOf } from '../../../core/routes';
import type { AirUnit } from '../../../core/types/air';
import { airUnit } from '../../../home/climate/airUnit.fixture';
import * as mesh from '../../../mesh/control/ask';
import { BOUND_TO_UNIT } from '../../../mesh/frames/airPanels';
import { recordingNavigator } from '../../screen.fixture';
import { HvacAssociate } from './index';

const PANEL = 'C8:2B:03:E9:00:0F';
const group = { type: 2, btAddr: '00:00:00:00:00:41', index: 0 };
const indoor = { type: BOUND_TO_UNIT, btAddr: 'C8:2B:03:E9:00:30', index: 3 };
const { bindings, bindings2 } = climateGateway;
let write: jest.SpyInstance;

beforeEach(() => {
  Object.assign(AppGlobals, { HOMEKIT_IP: '192.168.1.2', AUTHORITY: 'owner' });
  hideToast();
  jest.spyOn(mesh, 'ask').mockResolvedValue({ bindings: [group, indoor] });
  write = jest.spyOn(mesh, 'write').mockResolvedValue(true);
  for (const document of [bindings, bindings2]) {
    jest.spyOn(document, 'read').mockResolvedValue([]);
    jest.spyOn(document, 'change').mockResolvedValue([]);
  }
});
afterEach(() => void jest.restoreAllMocks());

async function open(data?: () => AirUnit[]) {
  const navigator = recordingNavigator();
  const page = new HvacAssociate({ btAddr: PANEL, data }, navigator);
  page.mount();
  await new Promise(resolve => setTimeout(resolve));
  return { page, seen: () => [feedback.get().toast?.text, navigator.visited] };
}

test('binding units to a panel keeps its other bindings, and reports a failure of the gateway', async () => {
  const { page, seen } = await open();
  expect(page.state.driven).toMatchObject([{ id: indoor.btAddr, airIndex: 3, name: '3' }]);
  jest.mocked(bindings2.change).mockResolvedValueOnce(undefined);
  await page.done();
  expect(seen()).toEqual(['Operation failed', []]);
  page.setState({ driven: [{ ...page.state.driven[0], airIndex: 255 }] });
  await page.done();
  expect(seen()).toEqual(['Successful operation', ['back']]);
  expect(write.mock.calls.map(([, , value]) => value)).toEqual([{ bindings: [group, indoor] }, { bindings: [group, { ...indoor, index: 255 }] }]);
});

test('nothing is written to a gateway or panel whose current bindings couldn\'t be read', async () => {
  jest.mocked(mesh.ask).mockResolvedValueOnce(undefined);
  jest.mocked(bindings.read).mockResolvedValueOnce(undefined);
  const { page } = await open();
  expect(page.silent).toEqual(['HVAC', 'system1']);
  await page.done();
  expect([write, bindings.change, bindings2.change].map(change => jest.mocked(change).mock.calls.length)).toEqual([0, 0, 1]);
  await page.load();
  expect([page.silent, page.state.driven.length, jest.mocked(bindings2.read).mock.calls.length]).toEqual([[], 1, 1]);
});

test('units whose list answers while others are being chosen stay bound', async () => {
  jest.mocked(mesh.ask).mockResolvedValueOnce(undefined);
  const { page } = await open(() => [airUnit]);
  const navigate = jest.spyOn(page.navigation, 'navigate');
  page.choose();
  await page.load();
  const { airData, callback } = navigate.mock.lastCall![1] as unknown as ParamsOf<'OrvaneChooseAir'>;
  callback(airData!);
  expect(page.state.driven.map(({ id }) => id)).toEqual([airUnit.id, indoor.btAddr]);
});

test('units that come into the list of the home while the page is open can be chosen, too', async () => {
  let units: AirUnit[] = [];
  const { page } = await open(() => units);
  const navigate = jest.spyOn(page.navigation, 'navigate');
  units = [airUnit, { ...airUnit, id: indoor.btAddr, type: 'HVAC', pid: 211, cid: 32771, airIndex: indoor.index, name: 'Study' }];
  page.choose();
  const { airData, data } = navigate.mock.lastCall![1] as unknown as ParamsOf<'OrvaneChooseAir'>;
  expect([airData, data]).toEqual([units, [units[1]]]);
});
