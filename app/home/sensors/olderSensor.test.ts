import { AppGlobals } from '../../core/AppGlobals';
import type { SensorTarget } from '../../core/types/vendor';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { vendorNumbers as Vendor } from '../../core/AppGlobals/protocol';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import type { SensorSettings } from './sensorSettings';
import { noLimit } from './loadSensorSettings';
import { calledLight, lightOfCall, programOlderSensor, recordsOf } from './olderSensor';

const SENSOR = '11:12:13:14:15:16';
const SENSOR_BYTES = [0x16, 0x15, 0x14, 0x13, 0x12, 0x11];
const sensor = { btAddr: SENSOR, unitIndex: 0, pid: 5, cid: 32771 };

const lamp: SensorTarget = { controlId: LAMP, index: 1, isGroup: false, isCtl: true, level: 50, temperature: 300, hue: -1 };
const group = (controlId: number): SensorTarget => ({ controlId, index: 0, isGroup: true, isLevel: true, level: 100 });
const scene: SensorTarget = { controlId: 12, index: 0, isGroup: false, apperanceType: 'scene' };
const work = (...targets: SensorTarget[]): SensorSettings => ({ targets, offTime: 30, interval: 10, limit: { ...noLimit, timeType: 1, startHour: 7, startMinute: 5, endHour: 22, endMinute: 30, luxLimit: 100 } });

beforeEach(() => joinMesh([unit({ index: 1, group: [0, 2] }), unit({ controlId: SENSOR, apperanceType: 'sensor', group: [64] })]));

/** Returns the commands, without those that only delete earlier settings. */
function program(now: SensorSettings, former: SensorTarget[]) {
  programOlderSensor(sensor, recordsOf(now), former);
  return bridge.sent().filter(([call]) => !call.startsWith('sensorMotionActiveLimitDel') && !call.startsWith('dynamicDayNight'));
}

const calls = (sent: unknown[][], ...names: string[]) => sent.filter(([call]) => names.includes(String(call))).map(([, ...values]) => values);

test('a lamp gets its state and hours, and an older sensor the target that it triggers', () => {
  const sent = program(work(lamp), []);
  expect(calls(sent, 'sensorMotionStepSettingSet')).toEqual([[LAMP_BYTES, 1, 1, 30, 4, 32750, 300, 0, 10, 32750, 0, 10, 1]]);
  expect(calls(sent, 'sensorMotionActiveLimitAdd')).toEqual([[LAMP_BYTES, 1, 1, 100, SENSOR_BYTES, 7, 5, 22, 30, 0]]);
  expect(calls(sent, 'clientControlTargetSet')).toEqual([[SENSOR_BYTES, 0, 1, [...LAMP_BYTES, 2], 1]]);
});

test('both units of a music lamp are set and triggered, though it appears as one light', () => {
  joinMesh([unit({ pid: 107, cid: 32778 })]);
  const sent = program(work({ ...lamp, index: 0 }), []);
  const addressed = ['sensorMotionStepSettingSet', 'sensorMotionActiveLimitAdd'].map(call => calls(sent, call)[0][1]);
  expect([addressed, calls(sent, 'clientControlTargetSet')[0][3]]).toEqual([[AppGlobals.UNIT_MASK_ALL, AppGlobals.UNIT_MASK_ALL], [...LAMP_BYTES, 255]]);
});

const links = (sent: unknown[][]) => calls(sent, 'vendorSend').map(values => values.at(-1) as number[]).filter(([operation]) => operation === Vendor.SENSOR_MODE_SET);

test.each<[string, SensorSettings, SensorTarget[], number[], number, number[][]]>([
  ['three groups', work(group(5), group(6), group(160)), [], [3, 5, 6, 160, 0, 0, 0], 2, []],
  ['a scene', work(scene), [], [1, 0, 0, 0, 0, 0, 0], 2, [[24, 1, 12, 0]]],
  ['nothing any more', work(), [lamp], [0, 0, 0, 0, 0, 0, 0], 1, []],
  ['a group in place of a scene', work(group(5)), [scene], [1, 5, 0, 0, 0, 0, 0], 2, [[24, 0, 12, 0]]],
])('an older sensor triggers %s', (_, now, former, bytes, type, linked) => {
  const sent = program(now, former);
  expect(calls(sent, 'clientControlTargetSet')).toEqual([[SENSOR_BYTES, 0, type, bytes, 1]]);
  expect(links(sent)).toEqual(linked);
});

test('lamps learn when it is night for a scene that is only recalled then', () => {
  programOlderSensor(sensor, recordsOf({ ...work(scene), limit: { ...noLimit, timeType: 3 } }), []);
  expect(calls(bridge.sent(), 'dynamicDayNightSetGroup')).toEqual([[0, ...sunTimesOfYear(), 0]]);
});

test('all former hours of a lamp and its sensor are deleted, even if the lamp is no longer a target', () => {
  for (const now of [work(lamp), work(group(5))]) {
    programOlderSensor({ ...sensor, unitIndex: 2 }, recordsOf(now), [lamp]);
    expect(calls(bridge.sent(), 'sensorMotionActiveLimitDel').map(values => values.slice(0, 4)))
      .toEqual([[SENSOR_BYTES, 2], [LAMP_BYTES, 1]].flatMap(place => [32, 33, 34, 35].map(id => [...place, SENSOR_BYTES, id])));
  }
});

test.each<[string, SensorTarget]>([
  ['colour', { ...lamp, isHsl: true, level: 100, hue: 40_000, saturation: 65_535, temperature: -1 }],
  ['white', { ...lamp, isHsl: true, level: 40, hue: -1, temperature: 60_000 }],
  ['level only', { ...lamp, isHsl: true, level: 1, hue: undefined, temperature: undefined }],
])('the light of a triggered lamp reads back as written: %s', (_, target) => {
  expect(target).toMatchObject(lightOfCall(calledLight(target)));
});
