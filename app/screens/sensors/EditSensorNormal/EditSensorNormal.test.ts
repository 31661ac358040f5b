import { oneCmdDevicesGroupsNormal } from '../../../commands/SensorUtil/linkFrames';
import { AppGlobals } from '../../../core/AppGlobals';
import type { ButtonDeviceTarget } from '../../../core/types/vendor';
import { gatewayScenes } from '../../../home/scenes/AdvanceSceneUtil';
import * as records from '../../../home/sensors/actionRecords';
import { btAddr2Str } from '../../../mesh/BleUtil/addresses';
import { bridge, LAMP, LAMP_BYTES } from '../../../mesh/control/fakeMesh';
import { BTN_FUNC_RET, BTN_FUNC_SET, vendorOperation } from '../../../mesh/frames/operations';
import { network } from '../../../platform/network';
import { keyOf, type Target } from '../../choice/targets';
import { noJob } from '../../buttons/SwitchButtonSetting/button';
import { openSetting } from '../../setting.fixture';
import { EditSensorNormal } from './EditSensorNormal';
import { MOVEMENT, NO_MOVEMENT } from './sensorKeys';

const { BTN_FUNC_ON: ON, BTN_FUNC_OFF: OFF, BTN_FUNC_SCENE: SCENE } = AppGlobals;
const desk: ButtonDeviceTarget = { controlId: 'C0:00:00:00:00:01', index: 0, isGroup: false };
const targets = new Map([[keyOf(desk), { ...desk, name: 'Desk lamp', apperanceType: 'light' } as Target]]);

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  jest.spyOn(records, 'saveActionRecords').mockResolvedValue(true);
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

async function open(more: object = {}) {
  const callback = jest.fn();
  const opened = await openSetting(EditSensorNormal, { unitIndex: 0, pid: 6, cid: 32771, version: '', constantIllumination: [], isNormalMode: true, callback, ...more });
  return {
    ...opened, callback,
    answerKey: (frame: number[]) => opened.answer(frame, LAMP_BYTES, vendorOperation(BTN_FUNC_RET)),
    written: () => bridge.sent().filter(call => call[3] === BTN_FUNC_SET),
  };
}

test('saving keeps the stored functions, and is refused before the home\'s devices are loaded', async () => {
  const { page, pass, answer, answerKey, written, toast, callback } = await open();
  await answerKey(oneCmdDevicesGroupsNormal(NO_MOVEMENT, [desk], OFF));
  await answerKey(oneCmdDevicesGroupsNormal(MOVEMENT, [desk], ON));
  bridge.report('onSensorMotionActiveLimit', {
    status: 254, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES,
    limits: [{ mac: [0, 0, 0, 0, 0, 1], type: 0, luxLimit: 50, startHour: 22, startMinute: 5, endHour: 6, endMinute: 30 }],
  });
  await pass();
  page.home.set({});
  void page.save();
  expect([page.jobOf(MOVEMENT), written(), toast()]).toEqual([undefined, [], 'Operation failed']);

  page.home.set({ targets });
  expect(page.jobOf(MOVEMENT)).toMatchObject({ func: ON, targets: [{ name: 'Desk lamp' }] });
  void page.save();
  await pass();
  const calls = bridge.sent();
  const hours = [50, [0, 0, 0, 0, 0, 1], 22, 5, 6, 30];
  expect(calls.filter(([call]) => call === 'sensorMotionActiveLimitAdd').map(call => call.slice(4, 10))).toEqual([[0, [0, 0, 0, 0, 0, 2], 0, 0, 0, 0], hours]);
  expect(calls.filter(call => call[3] === BTN_FUNC_SET)).toEqual([]);
  expect(callback).not.toHaveBeenCalled();
  await answer([25, 0]);
  expect([toast(), callback.mock.calls]).toEqual(['Successful operation', [[4, []]]]);
  const place = { destBdAddr: desk.controlId, timeType: 0 };
  expect(jest.mocked(records.saveActionRecords).mock.calls[0][2]).toMatchObject([
    { ...place, function: OFF, step1Time: NO_MOVEMENT, luxLimit: 0, endHour: 0 }, { ...place, function: ON, step1Time: MOVEMENT, luxLimit: 50, startHour: 22, endMinute: 30 },
  ]);
  page.unmount();
});

test('a gateway scene is neither written to the sensor nor recorded if the gateway refuses it', async () => {
  jest.spyOn(gatewayScenes, 'change').mockResolvedValue(undefined);
  const { page, pass, written, toast, callback } = await open({ isNewMode: true, data: [{ controlId: LAMP, index: 0, isGroup: false }] });
  page.home.set({ targets, scenes: [1, 2, 3].map(sceneId => ({ sceneId, name: '' })) });
  page.changeKey(NO_MOVEMENT, { changed: { ...noJob, func: SCENE, sceneId: 10_000 } });
  await page.save();
  await pass();
  expect([written(), toast(), callback.mock.calls, jest.mocked(records.saveActionRecords).mock.calls]).toEqual([[], 'Operation failed', [], []]);
  page.unmount();
});

test('saving is refused if the gateway can\'t drop the old scene of an action without a function', async () => {
  const change = jest.spyOn(gatewayScenes, 'change').mockResolvedValue(undefined);
  const { page, written, toast } = await open({ isNewMode: true, data: [] });
  AppGlobals.HOMEKIT_IP = '10.0.0.2';
  page.home.set({ targets, gateway: { advancedScene: [], schedule: [], devices: [{ mac: btAddr2Str(LAMP)!, key: NO_MOVEMENT, func: 'toggle', sceneID: 10_000 }] } });
  page.changeKey(MOVEMENT, { changed: { ...noJob, func: ON, targets: [desk] } });
  await page.save();
  AppGlobals.HOMEKIT_IP = '';
  expect([change.mock.calls.length, written(), toast()]).toEqual([1, [], 'Operation failed']);
  page.unmount();
});
