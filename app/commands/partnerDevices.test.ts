import { encrypt } from '../cloud/tokenCipher';
import { AppGlobals } from '../core/AppGlobals';
import { copyLogTo } from '../core/log';
import { MessageCatalog } from '../core/MessageCatalog';
import { FennickSwitchUtil } from '../home/gateway/FennickSwitchUtil';
import { MeshUtil } from '../home/MeshUtil';
import { bridge, joinMesh, LAMP, LAMP_BYTES, LAMP_VIRTUAL, unit } from '../mesh/control/fakeMesh';
import { COMPANY, product, useProducts } from '../mesh/devices/catalogue.fixture';
import { DeviceFunctionTable } from '../mesh/devices/DeviceFunctionTable';
import { KorrantUtil } from './KorrantUtil';
import { RuverizUtil } from './RuverizUtil';
import { TesmireUtil } from './TesmireUtil';

const UNKNOWN = '99:99:99:99:99:99';

beforeEach(() => {
  joinMesh([unit({ group: [0, 160] })]);
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = false;
});

const steps = (motionOn: boolean, step1Level: number) => () =>
  RuverizUtil.sensorSetTimeAndLevelByKorrant(LAMP, 1, motionOn, 30.5, 4, step1Level, 40, 5, 7);
const sceneMode = (isGroup: boolean, functionId: number, transition?: number, delay?: number) => () =>
  KorrantUtil.sceneAddModeKorrant(isGroup, isGroup ? '' : LAMP, 1, 33, functionId, 12, transition, delay);

test.each<[step: string, run: () => void, ...call: unknown[]]>([
  ['Tesmire mode', () => TesmireUtil.tesmireModeSet(LAMP, 1, '2'), 'vendorSend', LAMP_BYTES, 1, 5, [51, 2]],
  ['Tesmire mode of a group', () => TesmireUtil.tesmireModeGroupSet('33', 0), 'vendorSendGroup', 33, 5, [51, 0]],
  ['reading the Tesmire mode', () => TesmireUtil.tesmireModeGet(LAMP, 1), 'vendorSend', LAMP_BYTES, 1, 5, [50]],
  ['rhythm mode', () => TesmireUtil.tempRhythmicModeSet(LAMP, 0, 3), 'vendorSend', LAMP_BYTES, 0, 5, [87, 3]],
  ['rhythm mode of a group', () => TesmireUtil.tempRhythmicModeGroupSet(33, 1), 'vendorSendGroup', 33, 5, [87, 1]],
  ['reading the rhythm mode', () => TesmireUtil.tempRhythmicModeGet(LAMP, 0), 'vendorSend', LAMP_BYTES, 0, 5, [86]],

  ['reading the measured light', () => RuverizUtil.getKorrantLux(LAMP), 'vendorSend', LAMP_BYTES, 0, 5, [93]],
  ['setting the measured light without a value', () => RuverizUtil.setKorrantLux(LAMP), 'vendorSend', LAMP_BYTES, 0, 5, [94]],
  ['motion steps', steps(true, 55), 'sensorMotionStepSettingSet', LAMP_BYTES, 1, 1, 30, 4, 36025, 26200, 0, 10, 17685, 3275, 7, 0],
  ['motion steps at full light', steps(false, 100), 'sensorMotionStepSettingSet', LAMP_BYTES, 1, 0, 30, 4, -1, 26200, 0, 10, 32750, 3275, 7, 0],
  ['level', () => RuverizUtil.setKorrantlevel(LAMP, 1, 1), 'levelSet', LAMP_BYTES, 1, 1, 100, 0, 2],
  ['full level', () => RuverizUtil.setKorrantlevel(LAMP, 1, 100), 'levelSet', LAMP_BYTES, 1, -1, 100, 0, 2],
  ['motion sensing', () => RuverizUtil.sensorSettingOnOffByKorrant(LAMP, 0, true, 1), 'sensorSettingOnoffSet', LAMP_BYTES, 0, 1, 1, 0],
  ['reading the light sensing', () => RuverizUtil.sensorGetOnOffByKorrant(LAMP, 0, 2), 'sensorSettingGet', LAMP_BYTES, 0, 2],

  ['Korrant mode', () => KorrantUtil.setSceneMode(false, LAMP, 1, 3), 'vendorSend', LAMP_VIRTUAL, 1, 5, [92, 3]],
  ['Korrant mode of a group', () => KorrantUtil.setSceneMode(true, 33, 0, 1), 'vendorSendGroup', 33, 5, [92, 1]],
  ['Korrant mode in a scene', sceneMode(false, 8, 800, 1500), 'sceneAddWithParameter', LAMP_BYTES, 1, 12, 32768, [2, 0, 0, 0, 0, 0], 800, 15, 1],
  ['Korrant mode in a scene, without a delay', sceneMode(false, 7), 'sceneAddWithParameter', LAMP_BYTES, 1, 12, 32768, [1, 0, 0, 0, 0, 0], 0, 0, 1],
  ['Korrant mode in a scene, for a group', sceneMode(true, 9, 0, 1), 'sceneAddWithParameterGroup', 33, 12, 32768, [3, 0, 0, 0, 0, 0], 0, 1, 0],

  ['restart of a panel', () => FennickSwitchUtil.resetPanel(LAMP), 'vendorSend', LAMP_BYTES, 0, 5, [54]],
])('the command to a partner device is right: %s', (_, run, ...call) => {
  run();
  expect(bridge.sent()).toEqual([call]);
});

test('commands to the desk lamp include the resulting group states too', () => {
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = true;
  AppGlobals.SLIDER_IS_MOVE = true;
  RuverizUtil.setKorrantlevel(LAMP, 0, 0);
  expect(bridge.sent()).toEqual([['levelSetWithGroups', LAMP_BYTES, 0, 0, 100, 0, 2, [0, 0, 160, 0]]]);
  expect(AppGlobals.SLIDER_IS_MOVE).toBe(false);
});

test('modes are named in the language of the moment', () => {
  const { locale } = MessageCatalog;
  expect(TesmireUtil.TEMP_RHYTHMIC_MODE).toEqual(['Auto mode', 'Manual mode', 'Human factor lighting', 'Standard mode']);
  MessageCatalog.locale = 'zh-TW';
  expect(TesmireUtil.TESMIRE_MODE).toEqual(['自動模式', '白天模式', '夜晚模式']);
  MessageCatalog.locale = locale;
});

describe('a switch with its own cloud connection', () => {
  const SWITCH = 200;
  const token = 'token-1234';
  const server = [27, 3, 2, 109, 49, 11, 3, ...Buffer.from(token)];
  const nowhere = [84, 0, 0, 0, 0, 0, 0, 0, 0];
  // 113.96 and 22.5 as floats
  const here = [84, 0x85, 0xeb, 0xe3, 0x42, 0, 0, 0xb4, 0x41];
  const frames = () => bridge.sent().map(([, address, unitIndex, operation, frame]) => {
    expect([address, unitIndex, operation]).toEqual([LAMP_BYTES, 0, 5]);
    return frame;
  });

  beforeEach(() => {
    useProducts(product(SWITCH, 1218, [], { panel: { layout: 'fnpk' } }), product(201, 1218, [], { panel: { layout: 'qvrChumoping' } }));
    AppGlobals.ALL_DEVICES_UNITS = [unit({ pid: SWITCH, cid: COMPANY, apperanceType: 'switch', meshId: '1001' })];
    Object.assign(AppGlobals, { MESH_UID: 'm1', MESH_ID: '1001', SKYFERN_ID: encrypt(token), LONGITUDE: 0, LATITUDE: 0 });
  });

  test('gets the token and the position', () => {
    FennickSwitchUtil.setFennickSwitch(LAMP);
    Object.assign(AppGlobals, { LONGITUDE: 113.956, LATITUDE: 22.5 });
    FennickSwitchUtil.setFennickLocation(LAMP);
    expect(frames()).toEqual([server, nowhere, here]);
  });

  test('gets the token and the position again when it asks for them', () => {
    const ask = () => MeshUtil.onVendorDataReceived({ opcode: -32763, data: [28, 254, 1], addr: LAMP_BYTES, srcType: 2 });
    ask();
    expect(frames()).toEqual([server, nowhere]);
    AppGlobals.ALL_DEVICES_UNITS = [unit({ pid: 201, cid: COMPANY, apperanceType: 'switch' })];
    ask();
    expect(frames()).toEqual([]);
  });

  test('the token goes to no other device, and to no log', () => {
    const lines: string[] = [];
    const stop = copyLogTo(line => lines.push(line));
    const [own] = AppGlobals.ALL_DEVICES_UNITS;
    for (const units of [[], [{ ...own, meshId: '2002' }], [{ ...own, pid: 201 }], [{ ...own, pid: 999 }]]) {
      AppGlobals.ALL_DEVICES_UNITS = units;
      FennickSwitchUtil.setFennickSwitch(LAMP);
    }
    FennickSwitchUtil.setFennickSwitch(UNKNOWN);
    expect(bridge.sent()).toEqual([]);
    AppGlobals.ALL_DEVICES_UNITS = [own];
    FennickSwitchUtil.setFennickSwitch(LAMP);
    AppGlobals.AUTHORITY = AppGlobals.VISITER;
    FennickSwitchUtil.setFennickSwitch(LAMP);
    Object.assign(AppGlobals, { AUTHORITY: AppGlobals.OWNER, SKYFERN_ID: '' });
    FennickSwitchUtil.setFennickSwitch(LAMP);
    stop();
    expect(frames()).toEqual([server, nowhere, nowhere, nowhere]);
    const logged = lines.join('\n');
    expect(logged).toContain('setFennickSwitch');
    for (const secret of [token, server.slice(7).join(',')]) expect(logged).not.toContain(secret);
  });
});
