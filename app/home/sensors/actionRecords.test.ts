import { newSensor } from '../../../sim/cloud/rest/devices';
import { feedback, hideToast } from '../../core/feedback';
import type { DeviceSensor } from '../../core/types/cloud';
import { COMPANY, product, useProducts } from '../../mesh/devices/catalogue.fixture';
import { type CloudHomeFixture, openCloudHome } from '../cloudHome.fixture';
import { actionRecord, saveActionRecords } from './actionRecords';
import { noLimit } from './loadSensorSettings';

const SENSOR = 'C8:2B:03:E9:00:19';
/** A sensor that can also be a switch, whose two units come before it in the records. */
const convertible = { btAddr: SENSOR, unitIndex: 0, pid: 2, cid: COMPANY };
const record = (uid: string, unit: number) => ({ ...newSensor, uid, bdAddr: SENSOR, unit }) as DeviceSensor;

let at: CloudHomeFixture;
beforeEach(async () => {
  at = await openCloudHome();
  useProducts(product(1, 1218), product(2, 1344, [], { convertibleProductIds: [1, 2] }));
  at.home.sensors = [record('other unit', 0), record('a', 2), record('b', 2)];
  hideToast();
});
afterEach(() => at.close());

const scene = actionRecord({ controlId: 5, index: 0, isGroup: false, apperanceType: 'scene', level: 50, onOff: true }, noLimit, { step1Time: 1 }, true);

test.each([[1, 'exists'], [2, 'nobody'], [3, 'normal'], [4, 'constantIllumination']])('mode %i replaces the former actions of the unit, as "%s"', async (mode, sensorMode) => {
  expect(await saveActionRecords(convertible, mode, [scene])).toBe(true);
  expect(at.home.sensors).toEqual([expect.objectContaining({ uid: 'other unit' }), expect.objectContaining({ unit: 2, sensorMode, destScene: 5, level: 0, onOff: false })]);
});

test('an error of the server stops the saving, and is shown', async () => {
  at.installation.faults.push({ route: 'DELETE /api-home/v5/homes/devices/sensors/b', kind: 'error', value: 'Not yours' });
  expect(await saveActionRecords(convertible, 1, [scene])).toBe(false);
  expect([at.home.sensors.map(({ uid }) => uid), feedback.get().toast?.text]).toEqual([['other unit', 'b'], 'Not yours']);
});
