import { DeviceButtonService } from '../../../cloud/services/DeviceButtonService';
import { LumenoSwitchBtnConfig } from '../../../commands/LumenoSwitchBtnConfig';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { HomeChange } from '../../../core/HomeChange';
import { writeHome } from '../../../core/homeDocuments';
import type { ParamsOf, RouteName } from '../../../core/routes';
import { storeHome } from '../../../core/store.fixture';
import type { GatewayScenes } from '../../../core/types/gateway';
import { MeshUtil } from '../../../home/MeshUtil';
import { gatewayScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { finishRules } from '../../../home/scenes/keyRules';
import { deletePlainScene } from '../../../home/scenes/plainScenes';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../../../mesh/control/fakeMesh';
import { writeDemoHome } from '../../../mesh/demo/demoHome';
import { COMPANY, product, useProducts } from '../../../mesh/devices/catalogue.fixture';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { buttonRecords } from '../../../mesh/frames/buttonTable';
import { BTN_FUNC_BTN_CONFIG_GET, BTN_FUNC_GET, BTN_FUNC_RET, BTN_FUNC_SET, VENDOR_OP_LUMENO, vendorOpcode } from '../../../mesh/frames/operations';
import { SW_SET_BTN_NAME_OP_CODE } from '../../../mesh/frames/panelOperations';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { network } from '../../../platform/network';
import { recordingNavigator } from '../../screen.fixture';
import { SwitchButtonSetting } from './SwitchButtonSetting';

const { BTN_FUNC_ON: ON, BTN_FUNC_OFF: OFF, BTN_FUNC_ONOFF_TOGGLE: TOGGLE, BTN_FUNC_SCENE: SCENE } = AppGlobals;
const BATTERY = 11;
const OTHER = [1, 2, 3, 4, 5, 6];
const lamp = { controlId: LAMP, index: 0, isGroup: false, apperanceType: 'light' as const };

let page: SwitchButtonSetting;
let navigator: ReturnType<typeof recordingNavigator>;
let pickers: { [Name in RouteName]?: ParamsOf<Name> };
let document: GatewayScenes;
let deaf: () => void;
const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
const toast = () => feedback.get().toast?.text;
/** Frames sent to the panel for this operation since the last call. */
const sent = (operation: number) => bridge.sent().filter(call => call[0] === 'vendorSend' && call[3] === operation).map(call => call[4] as number[]);
const TABLE = buttonRecords.get();

async function answer(opcode: number, data: number[], addr = LAMP_BYTES): Promise<void> {
  bridge.report('onVendorDataReceived', { opcode: (opcode << 16) >> 16, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr, data });
  await pass();
}

async function open(pid: number, buttonChoose = 1): Promise<void> {
  navigator = Object.assign(recordingNavigator(), { navigate: (route: RouteName, params: object) => void Object.assign(pickers, { [route]: params }) });
  page = new SwitchButtonSetting({ btAddr: LAMP, pid, cid: COMPANY, buttonChoose }, navigator);
  page.mount();
  await pass();
}

const choose = (func: number) => {
  page.chooseFunction();
  pickers.SwitchBtnFunction!.callback(func);
};

beforeEach(async () => {
  jest.useFakeTimers();
  joinMesh([unit({ name: 'Lamp' })]);
  Object.assign(AppGlobals, { AUTHORITY: 'owner', JOIN_MESH: 1, HOMEKIT_IP: '', HOMEKIT_BTADDR: '' });
  useProducts(product(BATTERY, AppGlobals.APPEARANCE_MOTORIZED_SWITCH, [], { lowPower: true }));
  storeHome('home', {
    homeGroup: { groups: [] }, homeScene: { scenes: [{ sceneId: 7, name: 'Evening' }] }, meshAdvanceSceneDetail: { advancedScene: [], schedule: [], devices: [] },
    unfinishedRecords: [],
    homeDeviceUnitGroups: { deviceUnits: [{ bdAddr: LAMP, unit: 0, name: 'Lamp', appearanceType: 'light', visible: true, group: [], pid: 9, cid: COMPANY }] },
  });
  document = { advancedScene: [], schedule: [], devices: [] };
  pickers = {};
  deaf = QxBleApi.on('onVendorDataReceived', reply => MeshUtil.onVendorDataReceived(reply));
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  jest.spyOn(DeviceButtonService, 'getDeviceButtonList').mockResolvedValue({ deviceButtons: [{ index: 1, name: 'Reading' }] } as never);
  jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValue({} as never);
  jest.spyOn(gatewayScenes, 'change').mockImplementation(async edit => {
    const changed = edit(structuredClone(document));
    document = changed ?? document;
    return changed;
  });
  await pass();
});
afterEach(() => {
  page.unmount();
  deaf();
  hideToast();
  AppGlobals.MESH_DEMO = 0;
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('a sleeping panel is asked each second until somebody presses it', async () => {
  await open(BATTERY);
  expect(page.state.dialog).toBe('press');
  await pass(2000);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [255], OTHER);
  expect([page.state.dialog, sent(VENDOR_OP_LUMENO).filter(data => String(data) === String(TABLE)).length]).toEqual(['press', 3]);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [255]);
  await pass(3000);
  expect([page.state.dialog, sent(VENDOR_OP_LUMENO)]).toEqual([undefined, []]);
});

test('each button is read in the format that the panel reports for it, and shows its own name', async () => {
  await open(82);
  const old = { func: 8, isAck: 1, targetType: 0, target: [...LAMP_BYTES, 1], scene: 0, para: 0 };
  await answer(vendorOpcode(VENDOR_OP_LUMENO), buttonRecords.answer.make({ unused: 0, buttons: [old, old, old] }));
  sent(BTN_FUNC_GET);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [5, 255, 0]);
  expect(sent(BTN_FUNC_GET)).toEqual([[0]]);
  page.open(2);
  expect([page.job.func, page.name, sent(BTN_FUNC_GET)]).toEqual([OFF, 'Reading', []]);
  page.open(3);
  expect([page.job.func, page.name, sent(BTN_FUNC_GET)]).toEqual([0, '3', [[2]]]);
  // A late answer for the first one.
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(0, [lamp], ON, 3, true));
  expect(page.job.func).toBe(0);
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(2, [lamp], ON, 3, true));
  expect(page.job).toMatchObject({ func: ON, targets: [{ controlId: LAMP, name: 'Lamp' }] });
});

test('no late answer replaces a choice, and no choice goes to another button', async () => {
  await open(82);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [0, 255]);
  choose(TOGGLE);
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(0, [lamp], ON, 3, true));
  expect(page.job.func).toBe(TOGGLE);
  page.open(2);
  expect(page.job.func).toBe(0);
});

test('the page closes when somebody deletes the panel', async () => {
  await open(82);
  page.focus();
  events.emit('delete_device', LAMP);
  expect(navigator.visited).toEqual(['back 1']);
});

test('the button is read again when another phone has changed it', async () => {
  await open(82);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [0]);
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(0, [lamp], ON, 3, true));
  sent(VENDOR_OP_LUMENO);
  await answer(BTN_FUNC_RET, [0]);
  expect([page.job.func, sent(VENDOR_OP_LUMENO)]).toEqual([ON, [TABLE]]);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [0]);
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdScene(0, 7, true, SCENE, true, false));
  expect([page.job.sceneId, toast()]).toEqual([7, undefined]);
});

test.each([
  ['before the panel has reported it', async () => {}],
  ['right after another phone has changed it', async () => {
    await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(0, [lamp], ON, 3, true));
    await answer(BTN_FUNC_RET, [0]);
  }],
])('renaming a button does not overwrite its function %s', async (_, happen) => {
  await open(82);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [0]);
  await happen();
  bridge.sent();
  page.rename('Door');
  void page.confirm();
  await pass(100);
  expect([sent(BTN_FUNC_SET), toast()]).toEqual([[], undefined]);
  await pass(10_000);
  expect(jest.mocked(DeviceButtonService.updateDeviceButton).mock.calls).toHaveLength(1);
});

test('a button can be renamed before the groups and rooms of the home are loaded', async () => {
  writeHome('homeGroup', undefined as never);
  await open(82);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [0]);
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(0, [lamp], ON, 3, true));
  page.rename('Door');
  await page.confirm();
  expect([toast(), jest.mocked(DeviceButtonService.updateDeviceButton).mock.calls.length]).toEqual([undefined, 1]);
});

test('a later change by another phone replaces the function that was saved here', async () => {
  await open(82);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [0]);
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(0, [lamp], ON, 3, true));
  choose(TOGGLE);
  void page.confirm();
  await pass();
  expect(sent(BTN_FUNC_SET)[0]).toEqual(LumenoSwitchBtnConfig.oneCmdDevicesGroups(0, [lamp], TOGGLE, 3, true));
  await answer(BTN_FUNC_RET, [0]);
  await answer(BTN_FUNC_RET, [9]);
  await pass(6000);
  expect([page.job.func, page.state.isSaving]).toEqual([TOGGLE, false]);
  // Once more the same, as the user may want to be sure.
  sent(BTN_FUNC_SET);
  void page.confirm();
  await pass();
  expect(sent(BTN_FUNC_SET)).toHaveLength(2);
  for (const status of [0, 9]) await answer(BTN_FUNC_RET, [status]);
  await pass(6000);
  await answer(BTN_FUNC_RET, [0]);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [0]);
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdScene(0, 7, true, SCENE, true, false));
  expect(page.job.sceneId).toBe(7);
});

describe('a button that starts a gateway scene', () => {
  const rules = () => document.devices.map(({ key, sceneID }) => [key, sceneID]);
  const begin = async () => {
    AppGlobals.HOMEKIT_IP = '10.0.0.5';
    document.devices = [{ mac: LAMP.replaceAll(':', ''), key: 0, func: 'toggle', sceneID: 10_001 }];
    document.advancedScene = [10_001, 10_002].map(id => ({ id, name: '', actionLoopCounter: 0, actionRoundEndTime: 0 }));
    storeHome('home', { meshAdvanceSceneDetail: document });
    await open(82);
    await answer(BTN_FUNC_BTN_CONFIG_GET, [255]);
  };
  const chooseScene = (sceneId: number) => {
    choose(SCENE);
    page.setState({ changed: { ...page.job, sceneId } });
    sent(BTN_FUNC_SET);
  };

  test.each([['another gateway scene', 10_002], ['a scene stored on the devices', 7]])('keeps its scene when the panel refuses %s', async (_, sceneId) => {
    await begin();
    chooseScene(sceneId);
    const saved = page.confirm();
    await pass();
    expect(rules()).toEqual(sceneId === 7 ? [] : [[0, 10_002]]);
    expect(sent(BTN_FUNC_SET)).toHaveLength(2);
    for (const status of [9, 9]) await answer(BTN_FUNC_RET, [status]);
    await saved;
    expect(rules()).toEqual([[0, 10_001]]);
    expect(toast()).toContain('Configuration failed');
  });

  test('does not get a scene that somebody has deleted meanwhile', async () => {
    await begin();
    document.advancedScene.pop();
    chooseScene(10_002);
    await page.confirm();
    expect([rules(), sent(BTN_FUNC_SET), toast()]).toEqual([[[0, 10_001]], [], 'Operation failed']);
  });

  test.each([['can\'t get another gateway scene', 10_002, 0], ['can get a scene stored on the devices', 7, 2]])('%s while the gateway doesn\'t answer', async (_, sceneId, frames) => {
    await begin();
    jest.mocked(gatewayScenes.change).mockResolvedValue(undefined);
    chooseScene(sceneId);
    const saved = page.confirm();
    await pass();
    expect(sent(BTN_FUNC_SET)).toHaveLength(frames);
    expect(toast()).toBe(frames ? undefined : 'Operation failed');
    if (!frames) return;
    await answer(BTN_FUNC_RET, [0]);
    await saved;
    expect(toast()).toBe('Successful operation');
    expect([page.job.sceneId, rules()]).toEqual([7, [[0, 10_001]]]);
  });

  test.each([['loses its old rule', 10_001, []], ['keeps a rule that another phone has set meanwhile', 10_002, [[0, 10_002]]]])('%s once the gateway answers again', async (_, sceneID, left) => {
    await begin();
    const change = jest.mocked(gatewayScenes.change).getMockImplementation()!;
    jest.mocked(gatewayScenes.change).mockResolvedValue(undefined);
    chooseScene(7);
    const saved = page.confirm();
    await pass();
    await answer(BTN_FUNC_RET, [0]);
    await saved;
    document.devices[0].sceneID = sceneID;
    await finishRules();
    expect(rules()).toEqual([[0, sceneID]]);
    jest.mocked(gatewayScenes.change).mockImplementation(change);
    await finishRules();
    expect(rules()).toEqual(left);
  });
});

test('saving the big key of a remote also writes its hidden buttons, and its function is fixed', async () => {
  useProducts(product(BATTERY, AppGlobals.APPEARANCE_MOTORIZED_SWITCH, [], { panel: { layout: 'layout1Switch6' } }));
  await open(BATTERY, 6);
  await answer(BTN_FUNC_BTN_CONFIG_GET, Array<number>(6).fill(0));
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(5, [lamp], TOGGLE, 3, true));
  page.chooseFunction();
  expect([pickers, page.isPrinted]).toEqual([{}, true]);
  void page.confirm();
  await pass();
  const told: number[] = [];
  for (let more = sent(BTN_FUNC_SET); more.length; more = sent(BTN_FUNC_SET)) {
    told.push(...more.map(([button]) => button));
    await answer(BTN_FUNC_RET, [0]);
  }
  expect(told).toEqual([5, 255, 6, 7, 8, 9]);
});

test('a key with a printed function can be given devices if it has none, or none any more', async () => {
  useProducts(product(BATTERY, AppGlobals.APPEARANCE_MOTORIZED_SWITCH, [], { panel: { layout: 'layout1Switch6' } }));
  await open(BATTERY, 6);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [255, 255, 255, 255, 0, 255]);
  page.chooseDevices('light');
  expect(pickers.SwitchChooseDevice).toMatchObject({ buttonFun: TOGGLE, chooseData: [] });
  page.open(5);
  // Its group was deleted.
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdScene(4, -1, true, AppGlobals.BTN_FUNC_NO_USE));
  expect(page.job).toMatchObject({ func: AppGlobals.BTN_FUNC_RHYTHM_MODE, targets: [] });
});

test('saving the big key of a remote fails if the remote falls asleep before its hidden buttons are written', async () => {
  useProducts(product(BATTERY, AppGlobals.APPEARANCE_MOTORIZED_SWITCH, [], { panel: { layout: 'layout1Switch6' } }));
  await open(BATTERY, 6);
  await answer(BTN_FUNC_BTN_CONFIG_GET, Array<number>(6).fill(0));
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(5, [lamp], TOGGLE, 3, true));
  void page.confirm();
  await pass();
  await answer(BTN_FUNC_RET, [0]);
  expect(toast()).toBeUndefined();
  await pass(5000);
  expect(toast()).toBe('Operation failed');
});

test('saving a button sends nothing more after the user has switched to another home', async () => {
  useProducts(product(BATTERY, AppGlobals.APPEARANCE_MOTORIZED_SWITCH, [], { panel: { layout: 'layout1Switch6' } }));
  await open(BATTERY, 6);
  await answer(BTN_FUNC_BTN_CONFIG_GET, Array<number>(6).fill(0));
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(5, [lamp], TOGGLE, 3, true));
  const saved = page.confirm();
  await pass();
  await answer(BTN_FUNC_RET, [0]);
  sent(BTN_FUNC_SET);
  jest.mocked(DeviceButtonService.updateDeviceButton).mockClear();
  AppGlobals.UUID = 'other';
  events.emit('create', HomeChange.SWITCHED);
  await pass(60_000);
  await saved;
  expect([sent(BTN_FUNC_SET), jest.mocked(DeviceButtonService.updateDeviceButton).mock.calls]).toEqual([[], []]);
});

test('saving fails if the panel doesn\'t acknowledge the new type of a key', async () => {
  await open(215);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [255, 255]);
  await answer(vendorOpcode(VENDOR_OP_LUMENO), [170, 254, 0, 0]);
  page.chooseType();
  pickers.SwitchBtnType!.callback(AppGlobals.BTN_TYPE_PULSED);
  choose(AppGlobals.BTN_FUNC_NO_USE);
  void page.confirm();
  await pass(5000);
  expect([toast(), sent(BTN_FUNC_SET)]).toEqual(['Operation failed', []]);
});

test('scenes that are still loading are not reported as missing, and get their names once loaded', async () => {
  writeHome('homeScene', {} as never);
  await open(82);
  choose(SCENE);
  page.chooseScene();
  expect([!!pickers.SwitchChooseScene, toast()]).toEqual([true, undefined]);
  writeHome('homeScene', { scenes: [{ sceneId: 7, name: 'Evening' }] } as never);
  events.emit('create', HomeChange.SCENES);
  pickers.SwitchChooseScene!.callback(7 as never, 'scene');
  expect(page.sceneName).toBe('Evening');
});

test('a new button name is saved even if the function is incomplete', async () => {
  await open(82, 2);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [255, 255]);
  page.rename('Cinema');
  await page.confirm();
  expect(toast()).toBe('Please select a device');
  expect(jest.mocked(DeviceButtonService.updateDeviceButton).mock.calls).toEqual([[expect.objectContaining({ index: 1 }), { name: 'Cinema' }]]);
});

test('a new name isn\'t drawn on the panel while the names of the other buttons are unknown, as it would erase them', async () => {
  useProducts(product(BATTERY, AppGlobals.APPEARANCE_MOTORIZED_SWITCH, [], { panel: { layout: SwitchLayoutConst.SWITCH_LAYOUT_WITH_SCREEN } }));
  jest.mocked(DeviceButtonService.getDeviceButtonList).mockResolvedValue({ error: 'no answer' } as never);
  await open(BATTERY);
  page.rename('Sofa');
  const saved = page.confirm();
  await pass(10_000);
  await saved;
  expect(sent(SW_SET_BTN_NAME_OP_CODE)).toEqual([]);
});

test('on a panel without a screen, a new name doesn\'t wait for those of the other buttons', async () => {
  jest.mocked(DeviceButtonService.getDeviceButtonList).mockReturnValue(new Promise(() => {}));
  await open(82, 2);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [255, 255]);
  page.rename('Cinema');
  void page.confirm();
  await pass(1000);
  expect(jest.mocked(DeviceButtonService.updateDeviceButton).mock.lastCall?.[1]).toEqual({ name: 'Cinema' });
});

test('a new button name stays when the user looks at another button, even if the server doesn\'t answer', async () => {
  await open(82, 2);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [255, 255]);
  const silence = { error: 'unreachable', failure: 'unreachable' } as never;
  jest.mocked(DeviceButtonService.getDeviceButtonList).mockResolvedValue(silence);
  jest.mocked(DeviceButtonService.updateDeviceButton).mockResolvedValue(silence);
  page.rename('Cinema');
  await page.confirm();
  page.open(1);
  page.open(2);
  expect(page.name).toBe('Cinema');
});

test('the virtual panel stores the name and function of a button, and drops a deleted scene', async () => {
  Object.assign(AppGlobals, { MESH_DEMO: 1, UUID: '1111', AUTHORITY: AppGlobals.ADMIN });
  writeDemoHome();
  const params = { btAddr: '11:11:22:22:33:33', pid: 16, cid: COMPANY, buttonChoose: 3 };
  const enter = async () => {
    page = new SwitchButtonSetting(params, recordingNavigator());
    page.mount();
    await pass();
  };
  await enter();
  page.rename('Cinema');
  page.setState({ changed: { ...page.job, func: SCENE, sceneId: 256 } });
  await page.confirm();
  expect(toast()).toBe('Successful operation');
  page.unmount();
  await enter();
  expect([page.name, page.job]).toMatchObject(['Cinema', { func: SCENE, sceneId: 256 }]);
  page.unmount();
  await deletePlainScene({ sceneId: 256, name: '', groupId: 0 });
  await enter();
  expect(page.sceneName).toBe('Please select');
});

test('a visitor sees the group and room names from the share code', async () => {
  Object.assign(AppGlobals, { AUTHORITY: AppGlobals.VISITER, VISITER_GROUPS: [{ groupId: 160, name: 'Ceiling' }], VISITER_ROOMS: [{ roomId: 33, name: 'Lounge' }] });
  await open(82);
  await answer(BTN_FUNC_BTN_CONFIG_GET, [0]);
  const groups = [160, 33].map(controlId => ({ controlId, index: 0, isGroup: true }));
  await answer(BTN_FUNC_RET, LumenoSwitchBtnConfig.oneCmdDevicesGroups(0, groups, ON, 3, true));
  expect([page.name, page.job.targets]).toMatchObject(['1', [{ name: 'Ceiling', apperanceType: 'light' }, { name: 'Lounge', apperanceType: 'curtain' }]]);
});

test('a member without the right to change the home can view the buttons but not change them', async () => {
  await open(82);
  AppGlobals.AUTHORITY = AppGlobals.USER;
  page.open(2);
  page.rename('Mine');
  page.chooseFunction();
  await page.confirm();
  expect([page.state.button, page.name, pickers, sent(BTN_FUNC_SET)]).toEqual([2, 'Reading', {}, []]);
});
