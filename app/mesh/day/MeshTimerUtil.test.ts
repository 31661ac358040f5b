import { AppGlobals } from '../../core/AppGlobals';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../control/fakeMesh';
import type { ScheduleEntry } from '../QxBleApi/events';
import { freeSlot, MeshTimerUtil, ownTimers } from './MeshTimerUtil';

const everywhere = [-1, -1, -1, -1];
const self = { kind: 'self', btAddr: LAMP, unit: 0, isOn: true } as const;
const at = (...days: number[]) => ({ days, hour: 22, minute: 5 });

beforeEach(() => joinMesh([]));

test.each<[string, () => void, unknown[]]>([
  ['once', () => MeshTimerUtil.addMeshTimer(3, true, at(), self), [LAMP_BYTES, 0, 3, 1, 1, 0, 22, 5, 3, [...LAMP_BYTES, 1], 1, 0, 0, 1]],
  ['on working days', () => MeshTimerUtil.addMeshTimer(3, false, at(1, 2, 3, 4, 5), { ...self, unit: 2, isOn: false }), [LAMP_BYTES, 2, 3, 0, 3, 62, 22, 5, 3, [...LAMP_BYTES, 4], 2, 0, 0, 1]],
  ['kept by all, for one unit', () => MeshTimerUtil.addMeshTimer(0, true, at(0, 6), { ...self, kind: 'single' }), [everywhere, 0, 0, 1, 3, 65, 22, 5, 1, [...LAMP_BYTES, 1], 1, 0, 0, 1]],
  ['for a group', () => MeshTimerUtil.addMeshTimer(0, true, at(0), { kind: 'group', groupId: 161, isOn: false }), [everywhere, 0, 0, 1, 3, 1, 22, 5, 2, [1, 161, 0, 0, 0, 0, 0], 2, 0, 0, 1]],
  ['for a scene', () => MeshTimerUtil.addMeshTimer(0, true, at(0), { kind: 'all', sceneId: 7, flag: 1 }), [everywhere, 0, 0, 1, 3, 1, 22, 5, 2, [255, 0, 0, 0, 0, 0, 0], 4, 7, 1, 1]],
])('a timer %s', (_, add, expected) => {
  add();
  expect(bridge.sent()).toEqual([['scheduleSet', ...expected]]);
});

test('where a socket uses the slot for itself the others are told one after another, first the music lamp, until the person leaves the home', async () => {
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

test('a unit\'s own timers are found in both parts, among others', () => {
  const timer = { isEnabled: true, days: [0, 6], hour: 8, minute: 30, isOn: false };
  const once = { ...own, scheduleType: 1, dayOfWeek: 0, onoff: 0, action: 1 };
  expect(ownTimers([[empty, own, ...others], [empty, empty, once]], LAMP, 3))
    .toEqual([{ id: 1, ...timer }, { id: 12, ...timer, isEnabled: false, days: [], isOn: true }]);
  expect(ownTimers([undefined, [own]], LAMP, 3)).toEqual([{ id: 10, ...timer }]);
});

/** A part of the schedule with these slots taken and the others empty. */
const part = (...taken: number[]) => Array.from({ length: 10 }, (_, place) => (taken.includes(place) ? others[place % 3] : empty));
const full = part(0, 1, 2, 3, 4, 5, 6, 7, 8, 9);

test.each<[string, Parameters<typeof freeSlot>[0], number | undefined]>([
  ['none taken', [part(), part()], 0],
  ['a gap, also among timers of others', [part(0, 1, 3), part()], 2],
  ['the first one', [part(1, 2), part()], 0],
  ['a device that leaves out what is empty', [[own], []], 1],
  ['in the second part', [full, part(0)], 11],
  ['not known before the second part has come', [full, undefined], undefined],
  ['all taken', [full, full], undefined],
  ['nothing told', [undefined, undefined], undefined],
])('a free slot: %s', (_, slots, expected) => expect(freeSlot(slots)).toBe(expected));
