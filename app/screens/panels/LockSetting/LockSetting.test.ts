import { ALL_DAY, type Period } from '../../../components/PeriodRow';
import { openSetting } from '../../setting.fixture';
import { LockSetting } from '.';

const midnight: Period = { ...ALL_DAY, endHour: 0 };

test.each<[told: number[], changes: Partial<{ isOn: boolean; period: Period }>[], written: number[]]>([
  [[0, 0, 0, 0], [{ isOn: true }], [0, 0, 24, 0]],
  [[0, 0, 24, 0], [], [0, 0, 24, 0]],
  [[22, 0, 6, 30], [{ isOn: false }], [0, 0, 0, 0]],
  [[22, 0, 6, 30], [{ isOn: false }, { isOn: true }], [22, 0, 6, 30]],
  [[22, 0, 6, 30], [{ period: midnight }], [0, 0, 24, 0]],
])('lock hours %j, changed by %j, are sent as %j', async (told, changes, written) => {
  jest.useFakeTimers();
  const { page, answer, frames } = await openSetting(LockSetting, {});
  await answer([70, 254, ...told]);
  for (const change of changes) page.change(change);
  frames();
  void page.save();
  expect(frames()).toEqual([[72, 255], [69, ...written]]);
  page.unmount();
  jest.useRealTimers();
});

test('the lock is saved once this panel has confirmed it and reports the new hours', async () => {
  jest.useFakeTimers();
  const { page, answer, visited, toast } = await openSetting(LockSetting, {});
  await answer([70, 0, 22, 0, 6, 30]);
  page.change({ period: { ...midnight, startHour: 21 } });
  for (const kept of [[22, 0, 6, 30], [21, 0, 0, 0]]) {
    void page.save();
    await answer([73, 0], [1, 2, 3, 4, 5, 6]);
    await answer([73, 254]);
    await answer([70, 0, 21, 0, 0, 0]);
    expect(visited).toEqual([]);
    await answer([73, 0]);
    await answer([70, 254, ...kept]);
    if (!visited.length) expect(toast()).toBe('Operation failed');
  }
  expect([visited, toast()]).toEqual([['back'], 'Successful operation']);
  page.unmount();
  jest.useRealTimers();
});
