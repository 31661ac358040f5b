import { feedback } from '../../core/feedback';
import { bridge, LAMP } from '../../mesh/control/fakeMesh';
import { makeUnitTarget } from '../../mesh/frames/buttonTable';
import type { ScheduleEntry } from '../../mesh/QxBleApi/events';
import { openSetting } from '../setting.fixture';
import { EditSocketTimer } from './EditSocketTimer/EditSocketTimer';
import { SocketTimer } from './SocketTimer/SocketTimer';

jest.useFakeTimers();
afterEach(() => void jest.runOnlyPendingTimers());

const FAILED = 'Operation failed';
const timer: ScheduleEntry = {
  scheduleType: 3, controlTargetType: 3, controlTarget: makeUnitTarget(LAMP, 0), action: 2, onoff: 1, dayOfWeek: 62, hour: 22, minute: 0, actionPara: 0, actionTransitionTime: 0,
};
const calls = () => bridge.sent().map(([name]) => name);
const empty = { ...timer, scheduleType: 0 };
const ofOther = { ...timer, controlTarget: makeUnitTarget('11:22:33:44:55:66', 0) };
const tell = (part: number, ...scheduleList: ScheduleEntry[]) => bridge.report('onScheduleList', { part, scheduleList });

test('a socket is asked until it has reported both parts of its timers; none can be added before', async () => {
  const { page, pass, visited } = await openSetting(SocketTimer, { unitIndex: 0 });
  await pass(5000);
  expect([calls(), page.own]).toEqual([['scheduleGet', 'scheduleGet'], undefined]);
  page.add();
  expect([feedback.get().toast?.text, visited]).toEqual(['Currently, up to 20 timings are supported', []]);
  tell(0, empty, ofOther);
  expect(page.own).toBeUndefined();
  tell(1);
  tell(0, timer);
  page.add();
  await pass(20_000);
  expect([calls(), page.own?.map(({ id }) => id), visited]).toEqual([[], [0], ['EditSocketTimer']]);
});

test('a one-time timer is read again when it has run', async () => {
  jest.setSystemTime(new Date(2026, 0, 1, 21, 59));
  const { pass } = await openSetting(SocketTimer, { unitIndex: 0 });
  tell(0, { ...timer, scheduleType: 1, dayOfWeek: 0 });
  tell(1);
  await pass(60_000);
  expect(calls()).toHaveLength(1);
  await pass(5000);
  expect(calls()).toContain('scheduleGet');
});

test('switching a timer shows at once, and is reverted if the socket doesn\'t confirm it', async () => {
  const { page, pass, toast } = await openSetting(SocketTimer, { unitIndex: 0 });
  tell(0, timer);
  tell(1);
  calls();
  const isEnabled = () => page.own![0].isEnabled;
  void page.turn(page.own![0]);
  void page.turn(page.own![0]);
  expect([calls(), isEnabled()]).toEqual([['scheduleOnoff', 'scheduleGet'], false]);
  tell(0, timer);
  expect(isEnabled()).toBe(false);
  await pass(5000);
  expect([isEnabled(), toast()]).toEqual([true, FAILED]);
});

test('several timers can be switched before a slow socket confirms the first', async () => {
  const { page, pass, toast } = await openSetting(SocketTimer, { unitIndex: 0 });
  tell(0, timer, timer);
  tell(1);
  calls();
  for (const one of page.own!) void page.turn(one);
  expect(calls()).toEqual(['scheduleOnoff', 'scheduleGet', 'scheduleOnoff', 'scheduleGet']);
  const off = { ...timer, onoff: 0 };
  tell(0, off, timer);
  await pass();
  expect(page.own!.map(({ isEnabled }) => isEnabled)).toEqual([false, false]);
  tell(0, off, off);
  await pass(5000);
  expect([page.own!.map(({ isEnabled }) => isEnabled), toast()]).toEqual([[false, false], undefined]);
});

describe('the page of one timer', () => {
  const open = (days?: number[]) => openSetting(EditSocketTimer, { unitIndex: 0, timerId: 0, days, hour: 22, minute: 0, isOn: false });

  test('requires days for a new timer, and closes once the socket reports it', async () => {
    const { page, pass, toast, visited } = await open();
    await page.save();
    expect([toast(), calls()]).toEqual(['Please configure repeated execution mode', []]);
    page.change({ days: [1, 2, 3, 4, 5] });
    void page.save();
    // Another phone has filled the first slot meanwhile.
    const others = { ...timer, hour: 7 };
    tell(0, others);
    await pass();
    expect(bridge.sent().map(([name, , , id]) => [name, id])).toEqual([['scheduleGet', undefined], ['scheduleSet', 1], ['scheduleGet', undefined]]);
    // The answer to an earlier question, and another part.
    tell(0, others);
    tell(1, empty, timer);
    await pass();
    expect(visited).toEqual([]);
    tell(0, others, timer);
    await pass();
    expect([toast(), visited]).toEqual(['Successful operation', ['back']]);
  });

  test.each([
    ['the same slot if the socket has stored it without answering', timer, 0],
    ['another slot if another phone has filled the first one', { ...timer, hour: 7 }, 1],
  ])('retries a new timer in %s', async (_, stored, slot) => {
    const { page, pass, toast } = await open();
    page.change({ days: [1, 2, 3, 4, 5] });
    void page.save();
    tell(0);
    await pass(5000);
    expect(toast()).toBe(FAILED);
    void page.save();
    tell(0, stored);
    await pass();
    expect(bridge.sent().flatMap(([name, , , id]) => (name === 'scheduleSet' ? [id] : []))).toEqual([0, slot]);
  });

  test('stays open while the socket still reports a deleted timer', async () => {
    const { page, pass, toast, visited } = await open([0]);
    void page.remove();
    expect(calls()).toEqual(['scheduleDel', 'scheduleGet']);
    tell(0, timer);
    await pass(5000);
    expect([toast(), visited]).toEqual([FAILED, []]);
    void page.remove();
    tell(0);
    await pass();
    expect(visited).toEqual(['back']);
  });
});
