import { DeviceButtonService } from '../../app/cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../app/cloud/services/DeviceSensorService';
import { SensorModeConst } from '../../app/commands/SensorModeConst';
import { SensorUtil } from '../../app/commands/SensorUtil';
import { AppGlobals } from '../../app/core/AppGlobals';
import { events } from '../../app/core/events';
import { toastShort } from '../../app/core/feedback';
import type { ButtonDeviceTarget, ButtonSetting, ButtonTargetItem, SensorTarget, VendorReply } from '../../app/core/types/vendor';
import { ALWAYS } from '../../app/home/sensors/limits';
import { setConstantLight } from '../../app/home/sensors/constantLight';
import { LowPowerUtil } from '../../app/home/configuration/LowPowerUtil';
import { MeshUtil } from '../../app/home/MeshUtil';
import { loadProducts } from '../../app/mesh/devices/PidCidCache';
import { ambrel24GSensor, septumSensor } from '../../app/mesh/frames/sensors';
import { type BridgeEventName, QxBleApi, replaceBridge } from '../../app/mesh/QxBleApi';
import { homes } from '../data/homes';
import { join, phoneBridge } from './inProcess';
import { MeshWorld } from './MeshWorld';
import type { Phone } from './Phone';

jest.mock('../../app/core/feedback', () => ({ toastShort: jest.fn() }));

/** Whatever the app writes to a panel or a sensor must read back the same. */

const world = new MeshWorld(homes, { paceMs: 1 });
let phone: Phone;
const device = (name: string) => [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;
const lamp = device('Floor lamp').btAddr;
const curtain = device('Curtain').btAddr;
const panel = device('Door panel').btAddr;
const sensor = device('Kitchen sensor').btAddr;

type Heard = Parameters<typeof events.on>[0];

/** Sends a request and returns the first answer. */
function answer<Payload>(event: Heard, ask: () => void): Promise<Payload> {
  return new Promise(resolve => {
    const off = events.on(event, payload => {
      off();
      resolve(payload as Payload);
    });
    ask();
  });
}
const settled = () => new Promise(resolve => setTimeout(resolve, 5));

beforeAll(async () => {
  loadProducts(AppGlobals.APPERANCE);
  replaceBridge(phoneBridge(world, taken => { phone = taken; }));
  QxBleApi.on('onVendorDataReceived', reply => MeshUtil.onVendorDataReceived(reply));
  jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValue({} as never);
  await join('1001', '4711');
});

afterAll(() => phone.switchOff());

const one: ButtonDeviceTarget = { controlId: lamp, index: 0, isGroup: false, apperanceType: 'light' };
const room: ButtonDeviceTarget = { controlId: 2, index: 0, isGroup: true, apperanceType: 'light' };
const blind: ButtonDeviceTarget = { controlId: curtain, index: 0, isGroup: false, apperanceType: 'curtain' };
const own: ButtonTargetItem[] = [
  { ...one, isHsl: true, level: 40, hue: 300, saturation: 500, temperature: -1, deltaUv: 0, onOff: true },
  { ...room, isLevel: true, level: 70, onOff: true },
  { apperanceType: 'scene', sceneId: 2, name: '', delayTime: 500, sort: 1 },
];
const place = ({ controlId, index, isGroup }: ButtonDeviceTarget) => ({ controlId, index, isGroup });

test.each<[string, func: number, para: number, targets: ButtonTargetItem[], read: object]>([
  ['on', AppGlobals.BTN_FUNC_ON, 3, [one, room], { per: 3, controlData: [place(one), place(room)] }],
  ['off', AppGlobals.BTN_FUNC_OFF, 3, [room], { controlData: [place(room)] }],
  ['toggle', AppGlobals.BTN_FUNC_ONOFF_TOGGLE, 65, [one], { per: 65 }],
  ['custom values', AppGlobals.BTN_FUNC_CUSTOM, 0, own,
    { controlData: [{ controlId: lamp, level: 40, hue: 300, saturation: 500 }, { controlId: 2, isLevel: true, level: 70 }, own[2]] }],
  ['level', AppGlobals.BTN_FUNC_LEVEL_TOGGLE, 32767, [one], { per: 50 }],
  ['scene', AppGlobals.BTN_FUNC_SCENE, 2, [], { scene: 2, isClick: true, isLongClick: true, sceneAuto: true }],
  ['curtain stop', AppGlobals.BTN_FUNC_CURTAIN_STOP, 0, [blind], { controlData: [place(blind)] }],
  ['colour temperature', AppGlobals.BTN_FUNC_TEMPERATURE_TOGGLE, 65535, [one], { per: 100 }],
  ['key action', AppGlobals.BTN_FUNC_KEY_ACTION, 10001, [], {}],
  ['hue', AppGlobals.BTN_FUNC_HUE_TOGGLE, 32767, [room], { per: 50 }],
  ['level step', AppGlobals.BTN_FUNC_LEVEL, -6550, [one], { per: -10 }],
  ['colour temperature step', AppGlobals.BTN_FUNC_TEMPERATURE, 6550, [one], { per: 10 }],
  ['no function', AppGlobals.BTN_FUNC_NO_USE, -1, [], { controlData: [] }],
  ['curtain angle', AppGlobals.BTN_FUNC_CURTAIN_ANGLE, 16383, [blind], { func: AppGlobals.BTN_FUNC_LEVEL_TOGGLE, per: 25, controlData: [{ ...place(blind), index: 1 }] }],
  ['rhythm demonstration', AppGlobals.BTN_FUNC_RHYTHM_DEMO, 3, [one], {}],
  ['rhythm', AppGlobals.BTN_FUNC_RHYTHM_MODE, 3, [one], {}],
  ['scene toggle', AppGlobals.BTN_FUNC_SCENE_TOGGLE, 2, [], { scene: 2 }],
])('a button configuration reads back from the panel as written: %s', async (_, func, para, targets, expected) => {
  expect(await MeshUtil.buttonSetting(panel, 82, targets, 5, func, para, '', true, true, true, true)).toBe(true);
  const { buttonSetting } = await answer<{ buttonSetting: ButtonSetting[] }>('get_button_setting', () => MeshUtil.getSwitchButtonSetting(panel, 82, 5));
  expect(buttonSetting).toMatchObject([{ btn: 5, func, ...expected }]);
});

describe('a sensor', () => {
  const { SENSOR_MODE_EXIT: EXIST, SENSOR_MODE_NO_ONE: UNMANNED, SENSOR_MODE_CONSTANT_ILLUMINATION: ILLUMINATION } = SensorModeConst;
  const light: SensorTarget = { controlId: lamp, index: 0, isGroup: false, isLevel: true, level: 30, onOff: true };
  const kitchen: SensorTarget = { controlId: 2, index: 0, isGroup: true, isCtl: true, level: 100, temperature: 400, deltaUv: 5, onOff: true };
  const link = async (slot: number) =>
    SensorUtil.initSensorSetting(await answer<VendorReply>('get_sensor_setting', () => SensorUtil.getSensorSettingNew(sensor, 0, slot)));

  test.each<[string, slot: number, write: () => void, read: object]>([
    ['presence', 0, () => SensorUtil.sensorLinkDeviceNew(sensor, [light, kitchen], EXIST, 6, 32771, 60, 10, 32750),
      { mode: EXIST, controlData: [{ ...light, step1Time: 60 }, { ...kitchen, step1Time: 60 }] }],
    ['presence with a scene', 0, () => SensorUtil.sensorLinkSceneNew(sensor, 2, 6, 32771, 90), { mode: EXIST, controlData: [{ controlId: 2, apperanceType: 'scene', step1Time: 90 }] }],
    ['absence', 0, () => SensorUtil.sensorLinkDeviceNew(sensor, [light, kitchen], UNMANNED, 6, 32771, 300, 0, 0),
      { mode: UNMANNED, controlData: [{ ...place(light), step1Time: 300 }, { ...place(kitchen), step1Time: 300 }] }],
    ['constant illumination', 1, () => SensorUtil.sensorLinkDeviceNew(sensor, [light, kitchen], ILLUMINATION, 6, 32771, 0, 0, 0), { controlData: [place(light), place(kitchen)] }],
    ['no targets', 0, () => SensorUtil.sensorLinkDeviceNew(sensor, [], EXIST, 6, 32771, 0, 0, 0), { controlData: [] }],
  ])('returns its link as written: %s', async (_, slot, write, read) => {
    write();
    await settled();
    expect(await link(slot)).toMatchObject({ btn: slot, ...read });
  });

  test('accepts two actions for normal mode that are written right after each other', async () => {
    jest.mocked(toastShort).mockClear();
    SensorUtil.sensorNormalLinkDevice(sensor, 0, AppGlobals.BTN_FUNC_OFF, [one, room]);
    SensorUtil.sensorNormalLinkDevice(sensor, 1, AppGlobals.BTN_FUNC_SCENE, [{ controlId: 2, index: 0, isGroup: false, apperanceType: 'scene' }]);
    await settled();
    expect(jest.mocked(toastShort).mock.calls).toEqual([['Successful operation'], ['Successful operation']]);
    const read = async (slot: number) =>
      (await answer<{ buttonSetting: ButtonSetting[] }>('get_button_setting', () => MeshUtil.getSwitchButtonSetting(sensor, 6, slot))).buttonSetting;
    expect(await read(0)).toMatchObject([{ btn: 0, func: AppGlobals.BTN_FUNC_OFF, controlData: [place(one), place(room)] }]);
    expect(await read(1)).toMatchObject([{ btn: 1, func: AppGlobals.BTN_FUNC_SCENE, scene: 2 }]);
  });

  test('keeps its old link if a new one has too many colours', async () => {
    SensorUtil.sensorLinkDeviceNew(sensor, [light], EXIST, 6, 32771, 60, 10, 32750);
    const many = Array.from({ length: 9 }, (_, index) => ({ ...light, index, isHsl: true, temperature: -1, deltaUv: 0 }));
    expect(SensorUtil.sensorLinkDeviceNew(sensor, many, EXIST, 6, 32771, 60, 10, 32750)).toBe(false);
    await settled();
    expect((await link(0))?.controlData).toMatchObject([light]);
  });

  test('returns its own settings as written', async () => {
    SensorUtil.setSeptumSensor(sensor, 5, 450, 30, 12, 600, 7, 25);
    SensorUtil.setAmbrel24GSensor(sensor, 80, 300, 1, 0, 1);
    await SensorUtil.setSensorConstantIllumination(sensor, 500, 2, 150, 2, 1000, 2000, 10, 75, 1, 2000, 5000, 1, 22, 15, 6, 0);
    await settled();
    const radar = await answer<VendorReply>('septum_sensor_setting', () => SensorUtil.getSeptumSensor(sensor, 1));
    expect(septumSensor.read(radar.data)?.value).toMatchObject({ detectionRange: 450, filterTime: 12, departureDelaySetting: 600, entryDistanceIndentation: 25 });
    const wave = await answer<VendorReply>('ambrel24g_sensor_setting', () => SensorUtil.getAmbrel24GSensor(sensor, 1));
    expect(ambrel24GSensor.read(wave.data)?.value).toMatchObject({ detectionRange: 80, delayTime: 300, presence: 1, motion: 0, senseHighLow: 1 });

    const illumination = () => answer<VendorReply>('sensor_constant_illumination_mode', () => SensorUtil.getSensorConstantIllumination(sensor));
    const stored = (await illumination()).data.slice(2);
    expect(SensorUtil.initSensorConstantIllumination(stored)).toMatchObject({ targetLux: 500, timeType: 1, startHour: 22, startMinute: 15, endHour: 6, slowHighLowLux: 75 });
    SensorUtil.setSensorConstantIlluminationTargetLux(sensor, 0, stored);
    await settled();
    expect((await illumination()).data.slice(2)).toEqual([0, 0, ...stored.slice(2)]);
  });
});

test('constant illumination only drives its own lamps, and none of the previous mode', async () => {
  const isLit = (name: string) => device(name).units[0].isOn;
  const kitchen: SensorTarget = { controlId: 2, index: 0, isGroup: true, onOff: true };
  SensorUtil.sensorLinkDeviceNew(sensor, [kitchen], SensorModeConst.SENSOR_MODE_EXIT, 6, 32771, 60, 10, 32750);
  await settled();
  jest.spyOn(DeviceSensorService, 'getDeviceSensorList').mockResolvedValue({ sensors: [] });
  const recorded = jest.spyOn(DeviceSensorService, 'createDeviceSensor').mockResolvedValue({} as never);
  const isTaken = setConstantLight(
    { btAddr: sensor, unitIndex: 0, pid: 6, cid: 32771 }, { targets: [one], targetLux: 500, interval: 0, period: ALWAYS },
    { former: [kitchen], isNewMode: true, sunTimes: [480, 960, 240, 1260, 480, 960] },
  );
  expect(await isTaken).toBe(true);
  device('Kitchen sensor').walkPast();
  expect([device('Floor lamp').units[0].state.level, isLit('Kitchen ceiling')]).toEqual([Math.round(0.36 * 65535), false]);
  await settled();
  expect(recorded.mock.calls).toEqual([[sensor, expect.objectContaining({ sensorMode: 'normal', destBdAddr: lamp, luxLimit: 500, unit: 0 })]]);
});

test('a battery panel answers until it sleeps, and again when it is touched', async () => {
  const bedside = device('Bedside panel');
  const heard: BridgeEventName[] = [];
  const stored = bedside.state.buttons[0];
  const listen = (event: BridgeEventName) => QxBleApi.on(event, () => heard.push(event));
  const ends = [listen('onLowPowerDeviceFound'), listen('onVendorDataReceived')];
  const ask = async () => {
    LowPowerUtil.getLowPowerOperatingStatus(bedside.btAddr);
    await settled();
    return heard.splice(0);
  };
  expect(await ask()).toEqual(['onVendorDataReceived']);
  LowPowerUtil.setLowPowerSleep(bedside.btAddr);
  expect(await ask()).toEqual([]);
  LowPowerUtil.sendButtonSetting(bedside.btAddr, 0, 3, 123, 32771);
  expect(bedside.state.buttons[0]).toBe(stored);
  bedside.touch();
  LowPowerUtil.sendButtonSetting(bedside.btAddr, 0, 3, 123, 32771);
  await settled();
  expect(heard.splice(0)).toEqual(['onLowPowerDeviceFound', 'onVendorDataReceived']);
  expect(bedside.state.buttons[0]).not.toEqual(stored);
  for (const end of ends) end();
});
