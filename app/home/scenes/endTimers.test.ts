import { AppGlobals } from '../../core/AppGlobals';
import { bridge, joinMesh, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { makeUnitTarget } from '../../mesh/frames/buttonTable';
import type { ScheduleEntry } from '../../mesh/QxBleApi/events';
import { withOwnClock } from '../hub/clock.fixture';
import { endTimers } from './endTimers';

withOwnClock();

const MUSIC_LAMP = { pid: 107, cid: 0x800a };
const SOCKET = '11:22:33:44:55:66';
const empty: ScheduleEntry = {
  scheduleType: 0, controlTargetType: 0, controlTarget: [0, 0, 0, 0, 0, 0, 0], action: 0, onoff: 0, dayOfWeek: 0, hour: 0, minute: 0, actionPara: 0, actionTransitionTime: 0,
};
const begins = (actionPara: number, actionTransitionTime = 0) =>
  ({ ...empty, scheduleType: 3, controlTargetType: 2, controlTarget: [255, 0, 0, 0, 0, 0, 0], action: 4, onoff: 1, dayOfWeek: 127, actionPara, actionTransitionTime });
/** Since the lamp's timer was created, the socket keeps a timer of its own in that slot. */
const own = { ...begins(0), controlTargetType: 3, controlTarget: makeUnitTarget(SOCKET, 0), action: 2 };

/** The lamp's timers, and what the socket has in the same slots. */
function open(slots: ScheduleEntry[], ofSocket: ScheduleEntry[]): void {
  joinMesh([unit({ controlId: SOCKET }), unit(MUSIC_LAMP)]);
  const tell = (scheduleList: ScheduleEntry[]) => [0, 1].forEach(part => bridge.report('onScheduleList', { part, scheduleList: part ? [] : scheduleList }));
  bridge.answer('scheduleGet', address => {
    tell(slots);
    if (address === AppGlobals.BROADCAST_ADDR) tell(ofSocket);
  });
  bridge.answer('scheduleDel', (_, __, id) => void (slots[id] = empty));
}

const removed = () => bridge.sent().filter(([name]) => name === 'scheduleDel').map(([, address, , id]) => [address, id]);

test('the timers of a deleted scene are removed from the music lamp, and all other timers stay', async () => {
  const slots = [begins(7), begins(7, 1), begins(8), begins(7)];
  open(slots, [own]);
  await endTimers(7, () => true);
  expect(removed()).toEqual([[LAMP_BYTES, 0], [AppGlobals.BROADCAST_ADDR, 3]]);
  expect(slots).toEqual([empty, begins(7, 1), begins(8), empty]);
});

test('if the lamp has no timer for the scene, no other device is asked', async () => {
  open([begins(8)], []);
  await endTimers(7, () => true);
  expect(bridge.sent()).toEqual([['scheduleGet', LAMP_BYTES, 0]]);
});

test('a timer stays if it may already belong to a new scene with the same id', async () => {
  let isFree = true;
  open([begins(7)], []);
  const ending = endTimers(7, () => isFree);
  isFree = false;
  await ending;
  expect(removed()).toEqual([]);
});
