import { DeviceButtonService } from '../../../cloud/services/DeviceButtonService';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { storeHome } from '../../../core/store.fixture';
import { gatewayScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { LAMP, LAMP_BYTES } from '../../../mesh/control/fakeMesh';
import { buttonRecords } from '../../../mesh/frames/buttonTable';
import { BTN_FUNC_RET, VENDOR_OP_BLE_MODULE, vendorOperation } from '../../../mesh/frames/operations';
import { learnedAnswer, serialEvents } from '../../../mesh/frames/serialModules';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { openSetting } from '../../setting.fixture';
import { Module485EventSetting } from './Module485EventSetting';

const source = { srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES };
const own = { button: 1, heard: [1, 3], name: 'Start' };
const other = { button: 2, heard: [1, 6], name: 'Stop' };

let rename: jest.SpyInstance;

/** `rules`: the buttons for which the gateway has a scene. */
async function open(rules: number[] = [], isOld = false) {
  const devices = rules.map(key => ({ mac: LAMP.replaceAll(':', ''), key, func: 'toggle', sceneID: 10_000 }));
  storeHome('home', { homeScene: { scenes: [] }, homeGroup: { groups: [] }, homeDeviceUnitGroups: { deviceUnits: [] }, meshAdvanceSceneDetail: { advancedScene: [], schedule: [], devices } });
  const opened = await openSetting(Module485EventSetting, { pid: 215, cid: 32771, event: own, events: [own, other] }, { HOMEKIT_IP: '10.0.0.5' });
  if (isOld) events.emit('get_button_settings', { ...source, buttonSettings: [] });
  else events.emit('get_button_config', { ...source, config: [255, 255, 255] } as never);
  opened.frames();
  return { ...opened, say: (data: number[]) => opened.answer(data, LAMP_BYTES, VENDOR_OP_BLE_MODULE) };
}

beforeEach(() => {
  jest.useFakeTimers();
  rename = jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValue({} as never);
});
afterEach(() => {
  AppGlobals.HOMEKIT_IP = '';
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('an event without a function is not renamed either, even while the home is loading', async () => {
  const { page, toast, frames, visited } = await open();
  page.setState({ home: {} });
  page.rename('Doorbell');
  await page.confirm();
  expect([toast(), frames(), rename.mock.calls, visited]).toEqual(['Please select a device', [], [], []]);
  page.unmount();
});

test('an event can be renamed while its gateway scene is still loading', async () => {
  jest.replaceProperty(RemoteUtil, 'GET_ADVANCE_SCHEDULE_BY_GATEWAY', true);
  jest.spyOn(gatewayScenes, 'read').mockReturnValue(new Promise(() => {}));
  const { page, toast, visited } = await open([1]);
  events.emit('get_button_config', { ...source, config: [255, 0, 255] } as never);
  events.emit('get_button_setting', { ...source, buttonSetting: [{ btn: 1, func: AppGlobals.BTN_FUNC_SCENE, scene: 10_000 }] } as never);
  page.rename('Doorbell');
  await page.confirm();
  expect([toast(), rename.mock.lastCall?.[1], visited]).toEqual([undefined, { name: 'Doorbell' }, ['back']]);
  page.unmount();
});

test('an event with custom values can hold lamps and scenes together, chosen in any order', async () => {
  const { page } = await open();
  const lamp = { controlId: LAMP, index: 0, isGroup: false, name: 'Desk', apperanceType: 'light' };
  const scenes = [7, 8].map((sceneId, sort) => ({ sceneId, name: '', apperanceType: 'scene', sort, delayTime: 0 }));
  const opened = jest.spyOn(page.navigation, 'navigate');
  const answer = (...chosen: unknown[]) => (opened.mock.lastCall![1] as unknown as { callback: (...chosen: unknown[]) => void }).callback(...chosen);
  page.chooseFunction();
  answer(AppGlobals.BTN_FUNC_CUSTOM);
  page.chooseDevices('light');
  answer([lamp], 'light');
  answer(scenes, 'scene');
  expect(page.job.targets).toEqual([...scenes, lamp]);
  answer([lamp], 'light');
  expect(page.job.targets).toEqual([lamp, ...scenes]);
  page.unmount();
});

test('an event takes a frame that no event has, once the module has accepted it', async () => {
  const { page, pass, say, toast, frames } = await open();
  const learn = (heard: number[], text: string) => {
    page.learning.start();
    events.emit('ble_module_485', { ...source, data: learnedAnswer(heard) } as never);
    page.learning.choose(text);
    void page.learn();
    return pass();
  };
  await learn([1, 6], '01 06');
  expect(toast()).toBe('The current key has been in the event --Stop');
  page.learning.stop();
  for (const [status, heard] of [[3, [1, 3]], [0, [7, 7]]] as const) {
    frames();
    await learn([7, 7], '07 07');
    expect(frames()).toEqual([[1, 1], [1, 0], [4, 1, 7, 7]]);
    await say(serialEvents.answerStatus(status));
    expect(page.state.heard).toEqual(heard);
  }
  // The event's previous frame is free again.
  await learn([1, 3], '01 03');
  expect(frames().at(-1)).toEqual([4, 1, 1, 3]);
  page.unmount();
});

test('deleting an event of an older module also clears its function', async () => {
  const { page, pass, answer, say, toast, frames, visited } = await open([], true);
  const deleted = page.delete();
  await pass();
  expect(frames()).toEqual([[0, 1, 8, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0]]);
  await answer(buttonRecords.answer.make({ unused: 0, buttons: [] }));
  expect([toast(), frames()]).toEqual([undefined, [[4, 1]]]);
  await say(serialEvents.answerStatus(0));
  await deleted;
  expect([toast(), visited]).toEqual(['Successful operation', ['back']]);
  page.unmount();
});

test.each([['fails while the gateway still has a scene for it', [1], false], ['succeeds if a silent gateway has no scene for it', [2], true]])('deleting an event %s', async (_, rules, isGone) => {
  const { page, pass, answer, say, toast, frames, visited } = await open(rules);
  jest.spyOn(gatewayScenes, 'change').mockResolvedValue(undefined);
  const deleted = page.delete();
  await pass();
  if (isGone) {
    expect(frames()).toEqual([expect.arrayContaining([1]), [255, 0]]);
    await answer([0], LAMP_BYTES, vendorOperation(BTN_FUNC_RET));
    expect(frames()).toEqual([[4, 1]]);
    await say(serialEvents.answerStatus(0));
  }
  await deleted;
  expect([toast(), frames(), visited]).toEqual(isGone ? ['Successful operation', [], ['back']] : ['Operation failed', [], []]);
  page.unmount();
});
