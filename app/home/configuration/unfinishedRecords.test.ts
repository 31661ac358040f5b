import { newSensor } from '../../../sim/cloud/rest/devices';
import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { feedback, hideToast } from '../../core/feedback';
import { type CloudHomeFixture, openCloudHome, settled } from '../cloudHome.fixture';
import { ServerUtil } from '../data/ServerUtil';
import { actionRecord, saveActionRecords } from '../sensors/actionRecords';
import { noLimit } from '../sensors/readLampWork';
import { keepButton, keepButtonName } from './buttonRecord';
import { finishRecords } from './unfinishedRecords';

const SENSOR = 'C8:2B:03:E9:00:19';
const PANEL = 'C8:2B:03:E9:00:0D';
const silent = { error: 'Please check the network!', failure: 'timeout' } as never;

let at: CloudHomeFixture;
beforeEach(async () => {
  at = await openCloudHome();
  await ServerUtil.loadHomeUnits();
  hideToast();
});
afterEach(() => at.close());

test('what a sensor does while the server is silent is recorded at the next start, and nobody reads of a failure', async () => {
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

test('of a key that was changed again meanwhile the latest counts, with its name', async () => {
  const update = jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValueOnce(silent).mockResolvedValueOnce(silent);
  keepButton(PANEL, 1, 1, []);
  await settled();
  expect(await keepButtonName(PANEL, 1, 'Reading')).toBeUndefined();
  update.mockClear().mockResolvedValue({} as never);
  keepButton(PANEL, 1, 2, []);
  await settled();
  finishRecords();
  expect(update.mock.calls).toEqual([[expect.objectContaining({ bdAddr: PANEL, index: 1 }), { name: 'Reading', cmds: [{ dests: [], function: 2 }], actionTime: 0 }]]);
});
