import { AppGlobals } from '../../core/AppGlobals';
import { joinMesh, LAMP as SENSOR, unit } from '../../mesh/control/fakeMesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { loadSensorSettings } from './loadSensorSettings';

const GONE = { controlId: 'BB:00:00:00:00:01', index: 0, isGroup: false, step1Time: 60 };

test.each([
  ['unknown while its only lamp has no power', [GONE], { offTime: 60, interval: undefined }],
  ['zero without a lamp', [], { offTime: 0, interval: 0 }],
])('the interval of a sensor is %s', async (_, targets, work) => {
  jest.useFakeTimers();
  loadProducts(AppGlobals.APPERANCE);
  joinMesh([unit({ apperanceType: 'sensor', pid: 61 })]);
  const reading = loadSensorSettings({ btAddr: SENSOR, unitIndex: 0, pid: 61, cid: 32771 }, targets);
  await jest.advanceTimersByTimeAsync(10_000);
  expect(await reading).toMatchObject(work);
  jest.useRealTimers();
});
