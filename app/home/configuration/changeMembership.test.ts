import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { bridge, joinMesh, unit } from '../../mesh/control/fakeMesh';
import { changeMembership } from './changeMembership';

const A = unit({ controlId: 'A', group: [0] });
const B = unit({ controlId: 'B', index: 1, group: [0] });

const status = (btAddrStr: string, groups: number[][], status = 0) =>
  () => bridge.report('onGroupStatus', { status, groupId: 160, deviceBean: { btAddrStr, unitInfoList: groups.map(groupList => ({ groupList })) } });

afterEach(() => jest.useRealTimers());

test.each<[string, [atMs: number, report: () => void][], string, string, string]>([
  ['units are recorded once they report their new groups', [[50, status('A', [[0, 160]])], [90, status('B', [[0], [0, 160]])]], 'AB', '', 'A 0,160 B 0,160'],
  ['reports about another unit of the device and rejections don\'t count', [[50, status('A', [[0, 160]], 1)], [90, status('B', [[0, 160], [0]])]], 'ABABAB', 'AB', ''],
  ['a report with fewer units than the device has counts for all of them', [[50, status('A', [[160]])], [90, status('B', [[0, 160]])]], 'AB', '', 'A 160 B 0,160'],
])('%s', async (_, reports, sent, left, saved) => {
  jest.useFakeTimers();
  joinMesh([A, B]);
  const save = jest.spyOn(DeviceUnitService, 'updateDeviceUnitGroups').mockReset().mockResolvedValue({});
  const asked: string[] = [];
  const ending = changeMembership([A, B], { send: ({ controlId }) => void asked.push(controlId), isTaken: groups => groups.includes(160) });
  for (const [atMs, report] of reports) setTimeout(report, atMs);
  await jest.advanceTimersByTimeAsync(20_000);
  expect([asked.join(''), (await ending).map(({ controlId }) => controlId).join('')]).toEqual([sent, left]);
  expect(save.mock.calls.map(([address, , groups]) => `${address} ${groups}`).join(' ')).toBe(saved);
  expect(jest.getTimerCount()).toBe(0);
});

test('a lost report is found in the list of all groups before the unit is sent to again', async () => {
  jest.useFakeTimers();
  joinMesh([A]);
  jest.spyOn(DeviceUnitService, 'updateDeviceUnitGroups').mockResolvedValue({});
  bridge.answer('allDevicesGroup', () => bridge.report('allDevicesGroup', { A: [{ unit: 0, groups: [0, 160] }] }));
  const send = jest.fn();
  const ending = changeMembership([A], { send, isTaken: groups => groups.includes(160) });
  await jest.advanceTimersByTimeAsync(2900);
  expect([await ending, send.mock.calls.length]).toEqual([[], 1]);
});
