import { newSensor } from '../../../sim/cloud/rest/devices';
import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { LumenoSwitchBtnConfig } from '../../commands/LumenoSwitchBtnConfig';
import { AppGlobals } from '../../core/AppGlobals';
import { feedback, hideToast } from '../../core/feedback';
import { bridge, joinMesh, unit } from '../../mesh/control/fakeMesh';
import { BTN_FUNC_GET, BTN_FUNC_RET, BTN_FUNC_SET } from '../../mesh/frames/operations';
import { type CloudHomeFixture, openCloudHome, settled, store } from '../cloudHome.fixture';
import { ServerUtil } from '../data/ServerUtil';
import { actionRecord, saveActionRecords } from '../sensors/actionRecords';
import { noLimit } from '../sensors/loadSensorSettings';
import { keepButton, keepButtonName, readButtonNames, sceneDestination } from './buttonRecord';
import { finishRecords } from './finishRecords';

const SENSOR = 'C8:2B:03:E9:00:19';
const PANEL = 'C8:2B:03:E9:00:0D';
const silent = { error: 'Please check the network!', failure: 'timeout' } as never;

let at: CloudHomeFixture;
beforeEach(async () => {
  at = await openCloudHome();
  await ServerUtil.loadHomeUnits();
  hideToast();
});
afterEach(() => {
  jest.restoreAllMocks();
  return at.close();
});

test('a sensor record that timed out is saved at the next start, without an error message', async () => {
  at.home.sensors = [{ ...newSensor, uid: 'old', bdAddr: SENSOR, unit: 0 } as never];
  const list = jest.spyOn(DeviceSensorService, 'getDeviceSensorList').mockResolvedValueOnce(silent);
  const scene = actionRecord({ controlId: 5, index: 0, isGroup: false, apperanceType: 'scene' }, noLimit, {});
  await saveActionRecords({ btAddr: SENSOR, unitIndex: 0, pid: 6, cid: 32771 }, 1, [scene]);
  expect([at.home.sensors.map(({ uid }) => uid), feedback.get().toast]).toEqual([['old'], undefined]);
  finishRecords();
  await settled();
  expect(at.home.sensors).toMatchObject([{ bdAddr: SENSOR, destScene: 5, sensorMode: 'exists' }]);
  list.mockClear();
  finishRecords();
  expect(list).not.toHaveBeenCalled();
});

test('if a key changes again before it was recorded, the latest change is recorded, with its name', async () => {
  const update = jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValueOnce(silent).mockResolvedValueOnce(silent);
  keepButton(PANEL, 1, 1, []);
  await settled();
  expect(await keepButtonName(PANEL, 1, 'Reading')).toBeUndefined();
  expect((await readButtonNames(PANEL))![1]).toBe('Reading');
  update.mockClear().mockResolvedValue({} as never);
  keepButton(PANEL, 1, 2, []);
  await settled();
  finishRecords();
  expect(update.mock.calls).toEqual([[expect.objectContaining({ bdAddr: PANEL, index: 1 }), { name: 'Reading', cmds: [{ dests: [], function: 2 }], actionTime: 0 }]]);
});

test('a key record that the server rejects shows its error', async () => {
  jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValueOnce({ error: 'refused' } as never);
  keepButton(PANEL, 1, 1, []);
  await settled();
  expect(feedback.get().toast?.text).toBe('refused');
});

describe('a scene key that is only recorded at the next start', () => {
  const { BTN_FUNC_SCENE: SCENE, BTN_FUNC_NO_USE: NOTHING } = AppGlobals;
  let now: number[];

  beforeEach(async () => {
    jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValueOnce(silent);
    joinMesh([unit({ controlId: PANEL, apperanceType: 'switch', pid: 82, cid: 32771 })]);
    Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner' });
    store('homeScene', { scenes: structuredClone(at.home.scenes) });
    at.home.buttons = [{ bdAddr: PANEL, index: 2, action: 'normal', name: 'Door', cmds: [] }];
    bridge.answer('vendorSend', (address, _, operation, data) => {
      const addr = [...address];
      const answer = operation === BTN_FUNC_GET ? now : operation === BTN_FUNC_SET ? [0] : undefined;
      if (answer && data[0] === 2) bridge.report('onVendorDataReceived', { srcType: 2, addr, opcode: BTN_FUNC_RET, data: answer });
    });
  });

  test.each<[string, number, number, number[]]>([
    ['is recorded with its scene', 1, 1, [SCENE, 1]],
    ['keeps a change that another phone has made since', 1, 2, []],
    ['is cleared if the scene has been deleted since', 99, 99, [NOTHING]],
  ])('%s', async (_, sceneId, present, expected) => {
    keepButton(PANEL, 2, SCENE, [sceneDestination(sceneId)]);
    await settled();
    now = LumenoSwitchBtnConfig.oneCmdScene(2, present, true, SCENE, true, false);
    finishRecords();
    await settled();
    expect(at.home.buttons[0].cmds.flatMap(({ function: func, dests }) => [func, ...dests.map(({ sceneId: id }) => id)])).toEqual(expected);
  });
});
