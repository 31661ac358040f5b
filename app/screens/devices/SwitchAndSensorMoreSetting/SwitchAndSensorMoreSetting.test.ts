import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import type { DeviceKind } from '../../../core/deviceKinds';
import { events } from '../../../core/events';
import { hear } from '../../../home/cloudHome.fixture';
import * as removal from '../../../home/configuration/deviceRemoval';
import { bridge, LAMP, LAMP_BYTES } from '../../../mesh/control/fakeMesh';
import { product, useProducts } from '../../../mesh/devices/catalogue.fixture';
import { driverProduct } from '../../../mesh/frames/lamps';
import { controllerVersion } from '../../../mesh/frames/panels';
import { panelLocation } from '../../../mesh/frames/partnerDevices';
import { setTransport } from '../../../mesh/transport/transport';
import { position } from '../../../platform/position';
import { openSetting } from '../../setting.fixture';
import { deviceRows, workRows } from './rows';
import { SwitchAndSensorMoreSetting } from './SwitchAndSensorMoreSetting';

const cid = 32771;
const [LIGHT, CURTAIN, SWITCH, SENSOR] = [1346, 1860, 1218, 1344];
const [ON_OFF, LEVEL, CTL, HSL] = [2, 3, 4, 5];
const models = { convertibleProductIds: [45, 81, 63] };

beforeEach(() => {
  jest.useFakeTimers();
  useProducts(
    product(45, LIGHT, [LEVEL, CTL, HSL], models), product(81, LIGHT, [LEVEL, CTL], models), product(63, LIGHT, [LEVEL, HSL], models),
    product(26, LIGHT, [ON_OFF], { convertibleProductIds: [26] }), product(192, CURTAIN, [LEVEL], { curtainType: 'rollerShutterWithAngle' }),
    product(118, CURTAIN, [LEVEL], { curtainType: 'openingAndClosing' }), product(162, SWITCH, [], { MCU: true, switches: 4 }),
    product(190, SWITCH, [], { switches: 0, panel: { layout: 'qvrChumoping' } }), product(201, SWITCH, [], { switches: 0, panel: { layout: 'fnpk' } }), product(6, SENSOR, [ON_OFF]),
  );
});
afterEach(() => jest.useRealTimers());

const open = (pid: number, apperanceType: DeviceKind = 'light', more: object = {}) => openSetting(SwitchAndSensorMoreSetting, {
  pid, cid, apperanceType, version: '61901 2.4', isLine: 1, isOta: false, tag: 'DeviceSetting' as const, ...more,
});

test.each<[number, DeviceKind, string]>([
  [162, 'switch', 'lock_switch_setting panel_vibration backlight_sensing mcu_version'],
  [190, 'switch', 'homepage_settings reboot_the_device sync_setting'],
  [192, 'curtain', 'direction default_angle stroke_setting current_angle angle_settings'],
  [118, 'curtain', 'direction'],
  [6, 'sensor', 'disable_sensing indicator_led_on_off ambrel_sensor_on_off'],
  [9999, 'light', ''],
])('product %i, a %s, has %s', async (pid, kind, own) => {
  const { page } = await open(pid, kind);
  const ofAll = ['current_version', 'firmware_information', 'address', 'current_area'];
  expect(page.shown([...workRows, ...deviceRows]).map(({ name }) => name).filter(name => !ofAll.includes(name)).join(' ')).toBe(own);
  page.unmount();
});

test('reports of other devices are ignored, and a device that wakes up counts as online', async () => {
  const { page, answer, pass, toast } = await open(162, 'switch', { isLine: 0 });
  const other = [9, 9, 9, 9, 9, 9];
  const tellBattery = async (addr: number[], batteryPercent = 60) => {
    bridge.report('onBatteryStatus', { srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr, batteryPercent });
    await pass();
  };
  await answer(controllerVersion.answer({ text: [50] }), other);
  await tellBattery(other);
  expect([page.settings.values.get(), page.may('online'), toast()]).toEqual([{}, false, 'Device is offline']);
  await answer(controllerVersion.answer({ text: [49, 46, 52] }));
  await tellBattery(LAMP_BYTES);
  expect(page.settings.values.get()).toEqual({ controller: { version: '1.4' }, battery: { batteryPercent: 60 } });
  bridge.report('onLowPowerDeviceFound', { btAddr: LAMP, appid: 61904, verMajor: 3, verMinor: 1 });
  expect([page.may('online'), page.state.version]).toEqual([true, '61904 3.1']);
  // A new battery has woken the device. The report may lack its address.
  await tellBattery([], 100);
  expect(page.settings.values.get().battery).toEqual({ batteryPercent: 100 });
  // Its controller has got new firmware on a page above.
  page.focus();
  await answer(controllerVersion.answer({ text: [49, 46, 53] }));
  expect(page.settings.values.get().controller).toEqual({ version: '1.5' });
  page.unmount();
});

test.each([['a device that joins the mesh counts as online', false], ['a battery device in the mesh may still be asleep', true]])('%s', async (_, sleeps) => {
  useProducts(product(162, SWITCH, [], { lowPower: sleeps }));
  const { page } = await open(162, 'switch', { isLine: 0 });
  events.emit('devices_change', 1);
  expect(page.may('online')).toBe(!sleeps);
  page.unmount();
});

test('syncing a panel sends it the home\'s location, or nothing while that is unknown', async () => {
  const { page, pass, frames, toast } = await open(201, 'switch');
  jest.spyOn(position, 'read').mockResolvedValueOnce(undefined).mockResolvedValueOnce({ longitude: 113.956, latitude: 22.5 });
  const sync = async () => {
    frames();
    workRows.find(({ name }) => name === 'sync_setting')!.press!(page);
    await pass();
    return frames();
  };
  expect([await sync(), toast()]).toEqual([[], 'Please turn on targeting']);
  expect(await sync()).toEqual([panelLocation.make({ longitude: 113.96, latitude: 22.5 })]);
  page.unmount();
});

test('a double tap deletes once', async () => {
  const remove = jest.spyOn(removal, 'removeDevice').mockReturnValue();
  const { page, pass } = await open(6, 'sensor', { tag: 'EditSensor' as const, isLine: 0 });
  page.deletion.ask();
  void page.deletion.confirm();
  void page.deletion.confirm();
  await pass();
  expect(remove.mock.calls).toEqual([[LAMP, false]]);
  page.unmount();
  remove.mockRestore();
});

test.each([
  ['without the mesh', { JOIN_MESH: 0 }, 'Please join the network first'],
  ['until all devices have answered', { ALL_DEVICES_NUM: 2 }, 'Data synchronization, try again later'],
])('%s, a device is not deleted, as it would only lose its records', async (_, globals, told) => {
  const remove = jest.spyOn(removal, 'removeDevice').mockReturnValue();
  const { page, toast } = await open(6, 'sensor', { tag: 'EditSensor' as const });
  page.deletion.ask();
  Object.assign(AppGlobals, globals);
  await page.deletion.confirm();
  expect([toast(), remove.mock.calls, page.deletion.isAsking.get()]).toEqual([told, [], true]);
  page.unmount();
  remove.mockRestore();
});

test('a battery device can be deleted without the mesh', async () => {
  useProducts(product(162, SWITCH, [], { lowPower: true }));
  const remove = jest.spyOn(removal, 'removeDevice').mockReturnValue();
  const { page } = await open(162, 'switch', { isLine: 0 });
  AppGlobals.JOIN_MESH = 0;
  page.deletion.ask();
  await page.deletion.confirm();
  expect(remove.mock.calls).toEqual([[LAMP, false]]);
  page.unmount();
  remove.mockRestore();
});

test('a device that was unplugged while its page is open is deleted like an offline one', async () => {
  const remove = jest.spyOn(removal, 'removeDevice').mockReturnValue();
  const { page } = await open(6, 'sensor', { tag: 'EditSensor' as const });
  for (const btAddrStr of [LAMP, 'another']) {
    AppGlobals.ALL_DEVICES[0].btAddrStr = btAddrStr;
    page.deletion.ask();
    await page.deletion.confirm();
  }
  expect(remove.mock.calls).toEqual([[LAMP, true], [LAMP, false]]);
  page.unmount();
  remove.mockRestore();
});

test('a device can be deleted remotely only with a downloaded theme', async () => {
  const { page, toast } = await open(6, 'sensor', { tag: 'EditSensor' as const });
  setTransport('cloud');
  page.deletion.ask();
  expect([toast(), page.deletion.isAsking.get()]).toEqual(['Remote connection does not support configuration', false]);
  AppGlobals.IS_THEME_IMAGE_LOCAL = false;
  page.deletion.ask();
  AppGlobals.IS_THEME_IMAGE_LOCAL = true;
  expect(page.deletion.isAsking.get()).toBe(true);
  page.unmount();
});

test('the page says that somebody else has deleted its device, but not to the user who deleted it', async () => {
  jest.spyOn(removal, 'removeDevice').mockReturnValue();
  for (const told of ['Somebody else has deleted it', undefined]) {
    const { page, visited, toast } = await open(6, 'sensor', { tag: 'EditSensor' as const, isLine: 0 });
    page.deletion.ask();
    if (!told) await page.deletion.confirm();
    events.emit('delete_device', LAMP);
    expect([toast(), visited]).toEqual([told, ['back 2']]);
    page.unmount();
  }
  jest.mocked(removal.removeDevice).mockRestore();
});

test.each<[string, pid: number, verdict: number | undefined, error: string | undefined, toast: string, told: number[], closed: string[]]>([
  ['the driver has no other model', 26, undefined, undefined, 'Operation failed', [], []],
  ['the driver refuses', 45, 1, undefined, 'Operation failed', [], []],
  ['the server refuses', 45, 0, 'busy', 'busy', [], []],
  ['both accept', 45, 0, undefined, 'Successful operation', [1], ['back 2']],
])('resetting a driver to its usual model needs the driver and the server: %s', async (_, pid, verdict, error, said, told, closed) => {
  const update = jest.spyOn(DeviceUtil, 'updateDevice').mockResolvedValue({ error } as never);
  const resets = hear('reset_model_power');
  const { page, answer, frames, toast, visited } = await open(pid);
  frames();
  const resetting = page.reset();
  if (verdict !== undefined) {
    expect(frames()).toEqual([driverProduct.set({ pid: 81 })]);
    await answer(driverProduct.answerStatus(verdict));
  }
  await resetting;
  expect([toast(), resets, visited, update.mock.calls]).toEqual([said, told, closed, verdict === 0 ? [[LAMP, { pid: 81 }]] : []]);
  page.unmount();
  update.mockRestore();
});
