import { afterItems, readIndoorUnits } from '../../app/commands/airReports';
import { addAirScene } from '../../app/commands/airScene';
import { AirUtil, ALL_INDOOR_UNITS } from '../../app/commands/AirUtil';
import { AppGlobals } from '../../app/core/AppGlobals';
import { events } from '../../app/core/events';
import type { DeviceUnitRecord } from '../../app/core/types/mesh';
import { MeshUtil } from '../../app/home/MeshUtil';
import { ask, write } from '../../app/mesh/control/ask';
import { airUnitView } from '../../app/mesh/devices/unitViews';
import { airPanelBacklight, BOUND_TO_UNIT, indoorUnitChanged, panelAirTypes, panelBindings, readAirStatus } from '../../app/mesh/frames/airPanels';
import { QxBleApi, replaceBridge } from '../../app/mesh/QxBleApi';
import { homes } from '../data/homes';
import { join, phoneBridge } from './inProcess';
import { changeClimate } from './kinds/airPanel';
import { MeshWorld } from './MeshWorld';
import type { Phone } from './Phone';

const world = new MeshWorld(homes, { paceMs: 1 });
let phone: Phone;
const device = (name: string) => [...world.meshes.get('1004')!.devices.values()].find(({ state }) => state.name === name)!;
const panel = device('Wall thermostat').btAddr;
const gateway = device('Air conditioning').btAddr;

const replies: number[][] = [];
const answers = () => new Promise<number[][]>(resolve => setTimeout(() => resolve(replies.splice(0)), 5));

beforeAll(async () => {
  replaceBridge(phoneBridge(world, taken => { phone = taken; }));
  QxBleApi.on('onVendorDataReceived', reply => MeshUtil.onVendorDataReceived(reply));
  events.on('air_hvac_setting', reply => void replies.push(reply.data));
  await join('1004', '8642');
  AppGlobals.ALL_DEVICES_UNITS = [{ controlId: panel, pid: 122, cid: 32771 }, { controlId: gateway, pid: 211, cid: 32771 }] as DeviceUnitRecord[];
});

afterAll(() => phone.switchOff());

const record = { controlId: panel, version: '', appId: 0, pid: 122, cid: 32771, bright: 0, motionOnOff: false };
const conditioner = (data: number[]) => afterItems(airUnitView(record, { name: '', group: [], index: 0, airIndex: 0, airType: 1 }), readAirStatus(data) ?? []);

test('an air panel follows commands, keeps its settings and recalls scenes', async () => {
  AirUtil.acMode(panel, 0, 0);
  AirUtil.acOnOff(panel, 1, 0);
  AirUtil.setAcTemperature(panel, 265, 1, 0);
  expect(conditioner((await answers()).at(-1)!)).toMatchObject({ onOff: true, mode: 2, settingTemperature: 26.5 });

  addAirScene(panel, 9, [{ airType: 1, airIndex: 0, mode: 1, settingTemperature: 22.5, windSpeed: 3 }]);
  changeClimate(device('Wall thermostat'), { type: AirUtil.TYPE_AC_ONOFF, value: 0 });
  expect(conditioner((await answers()).at(-1)!)).toMatchObject({ onOff: false, mode: 8 });
  QxBleApi.sceneRecall([255, 255, 255, 255], -1, 9, 0, 0, 0);
  expect(conditioner((await answers()).at(-1)!)).toMatchObject({ onOff: true, mode: 1, settingTemperature: 22.5, windSpeed: 3 });

  expect(await write(panel, airPanelBacklight, { bgLevel: 35 })).toBe(true);
  expect(await write(panel, panelAirTypes, { workMode: { airTypes: [1, 3], isChangeWorkMode: true } })).toBe(true);
  expect([await ask(panel, airPanelBacklight), await ask(panel, panelAirTypes)]).toEqual([{ bgLevel: 35 }, { workMode: { airTypes: [1, 3], isChangeWorkMode: true } }]);

  const bindings = [{ type: BOUND_TO_UNIT, btAddr: gateway, index: 2 }];
  expect(await ask(panel, panelBindings)).toEqual({ bindings: [] });
  expect(await write(panel, panelBindings, { bindings })).toBe(true);
  expect(await ask(panel, panelBindings)).toEqual({ bindings });
});

test('indoor units behind a gateway are controlled one by one or together, also by scenes', async () => {
  const units = async () => {
    await answers();
    AirUtil.getAirsIraccSetting();
    return (await answers()).flatMap(readIndoorUnits);
  };
  AirUtil.acOnOff(gateway, 1, 2);
  AirUtil.setAcTemperature(gateway, 215, 1, 2);
  expect((await units()).map(({ onOff, settingTemperature }) => [onOff, settingTemperature])).toEqual([[false, 24], [false, 24], [true, 21.5], [false, 24]]);

  AirUtil.acMode(gateway, 1, ALL_INDOOR_UNITS);
  expect((await answers()).map(data => indoorUnitChanged.read(data)?.items[0])).toEqual([0, 1, 2, 3].map(value => ({ type: AirUtil.TYPE_INDEX, value })));
  expect((await units()).map(({ mode, windSpeed, settingTemperature }) => [mode, windSpeed, settingTemperature])).toEqual([[1, 2, 24], [1, 2, 24], [1, 2, 21.5], [1, 2, 24]]);

  const setting = { airType: 1, settingTemperature: 26, windSpeed: 1 };
  addAirScene(gateway, 10, [{ ...setting, airIndex: 0, mode: 8 }, { ...setting, airIndex: 1, mode: 2 }]);
  QxBleApi.sceneRecall([255, 255, 255, 255], -1, 10, 0, 0, 0);
  expect((await units()).map(({ mode, settingTemperature }) => [mode, settingTemperature])).toEqual([[8, 24], [2, 26], [1, 21.5], [1, 24]]);
  addAirScene(gateway, 11, [{ ...setting, airIndex: ALL_INDOOR_UNITS, mode: 1 }]);
  QxBleApi.sceneRecall([255, 255, 255, 255], -1, 11, 0, 0, 0);
  expect((await units()).map(({ mode, settingTemperature }) => [mode, settingTemperature])).toEqual(Array(4).fill([1, 26]));
});
