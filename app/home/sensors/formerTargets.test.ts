import type { SensorTarget } from '../../core/types/vendor';
import { bridge, joinMesh, LAMP, unit } from '../../mesh/control/fakeMesh';
import { resetFormer } from './formerTargets';
import { setLimit, TimeType } from './limits';

const sensor = { btAddr: '11:12:13:14:15:16', unitIndex: 1 };
const lamp: SensorTarget = { controlId: LAMP, index: 0, isGroup: false };
const group: SensorTarget = { controlId: 161, index: 0, isGroup: true };
const scene: SensorTarget = { controlId: 5, index: 0, isGroup: false, apperanceType: 'scene' };

const ofVersions = (sensorVer: number, lampVer: number) =>
  joinMesh([unit({ controlId: sensor.btAddr, index: 1, profileVer: sensorVer }), unit({ group: [0, 161], profileVer: lampVer })]);

/** Returns the commands that were sent, with the kinds of time that they concern. */
const sent = () => bridge.sent().map(([call, ...values]) => (
  call === 'sensorMotionActiveLimitDel' ? `drop ${values[3]}`
    : call === 'sensorMotionActiveLimitDelGroup' ? `drop ${values[2]} of ${values[0]}`
      : call === 'sensorMotionStepSettingSet' || call === 'sensorMotionStepSettingSetGroup' ? 'steps' : call
));

const allKinds = [16, 17, 18, 19];

test.each<[string, number, number, SensorTarget[], SensorTarget[], string[]]>([
  ['hours and steps of an old lamp', 1, 0, [lamp], [], [...allKinds.map(kind => `drop ${kind}`), 'steps']],
  ['hours and steps of a new lamp, stored while the version of the sensor was unknown', 1, 1, [lamp], [], [...allKinds.map(kind => `drop ${kind}`), 'steps']],
  ['hours and steps of a group with an old lamp', 1, 0, [group], [lamp], [...allKinds.map(kind => `drop ${kind} of 161`), 'steps']],
  ['hours and link of a scene', 1, 0, [scene], [{ ...lamp, controlId: 5 }], [...allKinds.map(kind => `drop ${kind} of 0`), 'vendorSend']],
  ['nothing of targets that stay', 0, 0, [lamp, group], [group, lamp], []],
])('settings for former targets of a sensor are deleted: %s', (_, sensorVer, lampVer, former, staying, expected) => {
  ofVersions(sensorVer, lampVer);
  resetFormer(sensor, former, staying);
  expect(sent()).toEqual(expected);
});

test('new hours replace all earlier ones, and only a custom period contains times', () => {
  ofVersions(1, 1);
  const hours = { startHour: 22, startMinute: 5, endHour: 6, endMinute: 30, luxLimit: 300 };
  for (const timeType of [TimeType.HOURS, TimeType.NIGHT]) {
    setLimit(sensor, { ...hours, timeType });
    const calls = bridge.sent();
    expect(calls.slice(0, -1).map(([call, , , , kind]) => [call, kind])).toEqual(allKinds.map(kind => ['sensorMotionActiveLimitDel', kind]));
    expect(calls.at(-1)!.slice(2, 5).concat(calls.at(-1)!.slice(6, 10))).toEqual([1, 16 + timeType, 300, ...(timeType === TimeType.HOURS ? [22, 5, 6, 30] : [0, 0, 0, 0])]);
  }
  setLimit(sensor, { ...hours, timeType: TimeType.DAY }, lamp);
  expect(sent()).toEqual(allKinds.map(kind => `drop ${kind}`));
});
