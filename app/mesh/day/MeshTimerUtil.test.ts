import { AppGlobals } from '../../core/AppGlobals';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../control/fakeMesh';
import type { ScheduleEntry } from '../QxBleApi/events';
import { freeSlot, MeshTimerUtil, ownTimers } from './MeshTimerUtil';

const everywhere = [-1, -1, -1, -1];
const self = { kind: 'self', btAddr: LAMP, unit: 0, isOn: true } as const;
const at = (...days: number[]) => ({ days, hour: 22, minute: 5 });

beforeEach(() => joinMesh([]));

test.each<[string, () => void, unknown[]]>([
  ['that runs once', () => MeshTimerUtil.addMeshTimer(3, true, at(), self), [LAMP_BYTES, 0, 3, 1, 1, 0, 22, 5, 3, [...LAMP_BYTES, 1], 1, 0, 0, 1]],
  ['on working days', () => MeshTimerUtil.addMeshTimer(3, false, at(1, 2, 3, 4, 5), { ...self, unit: 2, isOn: false }), [LAMP_BYTES, 2, 3, 0, 3, 62, 22, 5, 3, [...LAMP_BYTES, 4], 2, 0, 0, 1]],
  ['for one unit, stored by all devices', () => MeshTimerUtil.addMeshTimer(0, true, at(0, 6), { ...self, kind: 'single' }), [everywhere, 0, 0, 1, 3, 65, 22, 5, 1, [...LAMP_BYTES, 1], 1, 0, 0, 1]],
  ['for a group', () => MeshTimerUtil.addMeshTimer(0, true, at(0), { kind: 'group', groupId: 161, isOn: false }), [everywhere, 0, 0, 1, 3, 1, 22, 5, 2, [1, 161, 0, 0, 0, 0, 0], 2, 0, 0, 1]],
  ['for a scene', () => MeshTimerUtil.addMeshTimer(0, true, at(0), { kind: 'all', sceneId: 7, flag: 1 }), [everywhere, 0, 0, 1, 3, 1, 22, 5, 2, [255, 0, 0, 0, 0, 0, 0], 4, 7, 1, 1]],
])('a timer %s is sent in the right format', (_, add, expected) => {
  add();
  expect(bridge.sent()).toEqual([['scheduleSet', ...expected]]);
});

test('if a device needs a timer slot itself, the others are sent to one by one, music lamps first', async () => {
  jest.useFakeTimers();
  const address = (last: number) => `AA:BB:CC:DD:EE:0${last}`;
  joinMesh([0, 1, 2, 3, 4].map(last => unit({ controlId: address(last), ...(last === 3 && { pid: 107, cid: 0x800a }) })));
  const told = () => bridge.sent().map(([, bytes]) => (bytes as number[])[0]);
  MeshTimerUtil.deleteMeshTimer(5, [address(1)]);
  expect(told()).toEqual([3]);
  await jest.advanceTimersByTimeAsync(100);
  expect(told()).toEqual([0, 2]);
  AppGlobals.UUID = 'another';
  await jest.advanceTimersByTimeAsync(1000);
  expect(told()).toEqual([]);
  jest.useRealTimers();
});

const empty: ScheduleEntry = { scheduleType: 0, controlTargetType: 0, controlTarget: [0, 0, 0, 0, 0, 0, 0], action: 0, onoff: 0, dayOfWeek: 0, hour: 0, minute: 0, actionPara: 0, actionTransitionTime: 0 };
const own: ScheduleEntry = { ...empty, scheduleType: 3, controlTargetType: 3, controlTarget: [...LAMP_BYTES, 8], action: 2, onoff: 1, dayOfWeek: 65, hour: 8, minute: 30 };
const others: ScheduleEntry[] = [{ ...own, controlTarget: [...LAMP_BYTES, 1] }, { ...own, controlTarget: [1, 2, 3, 4, 5, 6, 8] }, { ...own, controlTargetType: 1 }];

test('a unit\'s own timers are found in both parts of the schedule, among other timers', () => {
  const timer = { isEnabled: true, days: [0, 6], hour: 8, minute: 30, isOn: false };
  const once = { ...own, scheduleType: 1, dayOfWeek: 0, onoff: 0, action: 1 };
  expect(ownTimers([[empty, own, ...others], [empty, empty, once]], LAMP, 3))
    .toEqual([{ id: 1, ...timer }, { id: 12, ...timer, isEnabled: false, days: [], isOn: true }]);
  expect(ownTimers([undefined, [own]], LAMP, 3)).toEqual([{ id: 10, ...timer }]);
});

/** A part of the schedule with these slots taken and the others empty. */
const part = (...taken: number[]) => Array.from({ length: 10 }, (_, index) => (taken.includes(index) ? others[index % 3] : empty));
const full = part(0, 1, 2, 3, 4, 5, 6, 7, 8, 9);

test.each<[string, Parameters<typeof freeSlot>[0], number | undefined]>([
  ['the first one if none is taken', [part(), part()], 0],
  ['a gap between taken slots', [part(0, 1, 3), part()], 2],
  ['the first one if only later ones are taken', [part(1, 2), part()], 0],
  ['the second one if the device omits empty slots', [[own], []], 1],
  ['one in the second part if the first is full', [full, part(0)], 11],
  ['unknown until the second part has arrived', [full, undefined], undefined],
  ['none if all are taken', [full, full], undefined],
  ['unknown if nothing was reported', [undefined, undefined], undefined],
])('the next free timer slot: %s', (_, slots, expected) => expect(freeSlot(slots)).toBe(expected));
