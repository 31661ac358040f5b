import { GroupService } from '../../cloud/services/GroupService';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { builtInCatalogue } from '../../core/catalogue';
import { feedback, hideToast } from '../../core/feedback';
import { bridge, LAMP, LAMP_BYTES } from '../../mesh/control/fakeMesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { recordingNavigator } from '../screen.fixture';
import { openSetting } from '../setting.fixture';
import { EditTime } from './EditTime/EditTime';
import { FadeTime } from './EditTime/FadeTime';
import { LightModel } from './ModelSelect/LightModel';
import { ModelSelect } from './ModelSelect/ModelSelect';
import { PinSetting } from './PinSetting';

const cid = 32771;
const callback = jest.fn();
let update: jest.SpyInstance;

beforeEach(() => {
  jest.useFakeTimers();
  loadProducts(builtInCatalogue());
  callback.mockClear();
  hideToast();
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({ attr: { light: { maxPower: 9, transitionTime: 800 } } } as never);
  update = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValue({} as never);
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

const fade = { title: '', tag: 'DeviceSetting' as const, index: 0, callback };

test.each<[string, transitionTime: number, chosen: number | undefined, sent: number, told: number]>([
  ['no fade, left unchanged', 0, undefined, 1, 0],
  ['an unusual time, left unchanged', 1550, undefined, 1550, 1500],
  ['a long time, which the lamp rounds to seconds', 800, 7500, 7500, 8000],
])('a fade time counts as saved once the lamp reports it: %s', async (_what, transitionTime, chosen, sent, told) => {
  const { page, pass, toast } = await openSetting(FadeTime, { ...fade, isGroup: false, transitionTime });
  if (chosen) page.change({ ms: chosen });
  void page.save();
  expect(bridge.sent()).toEqual([['lightDefaultTransitionTimeSet', LAMP_BYTES, 0, sent, 0], ['lightDefaultTransitionTimeGet', LAMP_BYTES, 0]]);
  const tell = (time: number) => bridge.report('onLightDefaultTransitionTimeChanged', { srcType: 2, addr: LAMP_BYTES, status: 254, time });
  tell(4000);
  await pass();
  expect([toast(), callback.mock.calls]).toEqual([undefined, []]);
  tell(told);
  await pass();
  expect([toast(), callback.mock.calls]).toEqual(['Successful operation', [[sent]]]);
  expect(update).toHaveBeenCalledWith(LAMP, 0, { attr: { light: { maxPower: 9, transitionTime: sent } } });
  page.unmount();
});

test('the fade time of a group is saved without waiting for an answer', async () => {
  const group = jest.spyOn(GroupService, 'updateGroup').mockResolvedValue({} as never);
  const { page } = await openSetting(FadeTime, { ...fade, isGroup: true, transitionTime: 2000 }, { JOIN_MESH: 1 });
  Object.assign(page, { btAddr: '161' });
  await page.save();
  expect([bridge.sent(), callback.mock.calls, group.mock.calls]).toEqual([[['lightDefaultTransitionTimeSetGroup', 161, 2000, 0]], [[2000]], [[161, { transitionTime: 2000 }]]]);
  page.unmount();
});

test('a delay in a scene is returned only once the user has decided whether other devices get it too', () => {
  const navigation = recordingNavigator();
  const open = (chooseData: object[]) => new EditTime({ title: '', transitionTime: 0, tag: 'ColorControl', type: 'delayTime', chooseData: chooseData as never, callback }, navigation);
  open([]).done();
  expect([callback.mock.calls, navigation.visited]).toEqual([[[0]], ['back']]);
  const page = open([{}]);
  page.done();
  expect([callback.mock.calls.length, page.state.isAsking]).toEqual([1, true]);
});

test('a driver gets its factory wiring back before it changes its model', async () => {
  const device = jest.spyOn(DeviceUtil, 'updateDevice').mockResolvedValue({} as never);
  PingUtil.CHANGE_PID_MAC = [];
  const { page, answer, frames, toast, pass } = await openSetting(LightModel, { tag: 'DeviceSetting', index: 0, model: 45, cid, callback });
  // The driver only receives the second request.
  await pass(6000);
  await answer([67, 254, 1, 2, 3, 4, 5, 2, 1, 3, 4, 5]);
  await answer([31, 254, 99, 0]);
  frames();
  await page.save();
  expect([toast(), frames()]).toEqual(['Please choose', []]);

  page.change({ pid: 64 });
  void page.save();
  await pass();
  expect(frames()).toEqual([[66, 1, 2, 3, 4, 5]]);
  await answer([67, 0]);
  expect([frames(), PingUtil.CHANGE_PID_MAC]).toEqual([[[30, 64, 0]], [{ btAddr: LAMP, pid: 64, isFlag: false }]]);
  expect([callback.mock.calls, device.mock.calls]).toEqual([[], []]);
  await answer([31, 0]);
  expect([callback.mock.calls, device.mock.calls, frames()]).toEqual([[[64]], [[LAMP, { pid: 64 }]], [0]]);
  expect(update).toHaveBeenCalledWith(LAMP, 0, { attr: { light: { maxPower: 9, transitionTime: 3000 } } });
  page.unmount();
});

test.each<['SwitchSetting' | 'EditSensor', number, string[], result: number | string]>([
  ['EditSensor', 1, ['Low', 'Medium', 'High'], 1],
  ['EditSensor', -1, ['Low', 'Medium', 'High'], 'Please choose'],
  ['SwitchSetting', 27, ['4-key mode', '8-key mode'], 27],
  ['SwitchSetting', 68, ['Key mode', 'Sensor mode'], 68],
])('the model list of %s returns only a model that it offers: %s', (tag, model, names, result) => {
  const page = new ModelSelect({ tag, model, cid, callback }, recordingNavigator());
  page.done();
  expect([page.choices.map(({ name }) => name), callback.mock.calls[0]?.[0] ?? feedback.get().toast?.text]).toEqual([names, result]);
});

test('the output of a light can be changed, and the new wiring copied to other lights', async () => {
  const { page, answer, frames, toast } = await openSetting(PinSetting, { index: 0, pid: 63, cid, wire: 'warm' });
  const open = jest.spyOn(page.navigation, 'navigate');
  await answer([67, 254, 1, 2, 3, 4, 5, 1, 2, 3, 4, 5]);
  frames();
  page.change({ choice: 0 });
  void page.save();
  expect(frames()).toEqual([[66, 2, 1, 3, 4, 5]]);
  await answer([67, 0]);
  expect(toast()).toBe('Successful operation');
  page.copy();
  expect(open.mock.calls[0][1]).toMatchObject({ router: 'PinSetting', pid: 63, pinData: [2, 1, 3, 4, 5] });
  page.unmount();
});
