import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import type { CloudReply, DeviceUnit } from '../../core/types/cloud';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { openCloudHome, type CloudHomeFixture } from '../cloudHome.fixture';
import { remakeRecords } from './changedProducts';

const LAMP = 'AA:BB:CC:00:00:01';
const COMPANY = 32771;
const DESK_LAMP = 159;
const PLAIN = 8;

let at: CloudHomeFixture;
beforeEach(async () => {
  RecordingBridge.install();
  at = await openCloudHome();
  const light = (productId: number) => ({ productId, companyId: COMPANY, deviceType: '1984', functions: [3], attributes: { convertibleProductIds: [PLAIN, DESK_LAMP] } });
  loadProducts([light(PLAIN), light(DESK_LAMP)]);
});
afterEach(() => {
  jest.restoreAllMocks();
  return at.close();
});

const units = (pid: number) => [0, 1].map(index => ({
  controlId: LAMP, index, name: 'On the mesh', apperanceType: 'light', group: [0, 3], pid, cid: COMPANY, appId: 1, unitCount: 2, version: '', meshId: '1001',
}) as unknown as DeviceUnitRecord);

const own = () => at.home.units.filter(({ bdAddr }) => bdAddr === LAMP);

test.each<[pid: number, names: string[]]>([
  [DESK_LAMP, ['Desk(Up light)', 'Desk(Down light)']],
  [PLAIN, ['Desk', 'Desk']],
])('a light that became product %i keeps name, groups, place and shortcut, also when a step got no answer', async (pid, names) => {
  at.home.devices = [{ bdAddr: LAMP, name: 'Desk', appId: 1, pid: 1, cid: COMPANY, units: 2, version: '', meshId: '1001', homeMeshUid: '' }];
  at.home.units = [{ bdAddr: LAMP, unit: 0, name: 'Desk(Light)', appearanceType: 'light', sort: 4, quick: true } as DeviceUnit];
  PingUtil.CHANGE_PID_MAC = [{ btAddr: LAMP, pid, isFlag: true }];
  // The first request has arrived, but its answer has not.
  const remove = DeviceUtil.deleteDevice;
  const removed = jest.spyOn(DeviceUtil, 'deleteDevice').mockImplementation(btAddr => remove(btAddr).then(() => remove(btAddr)));
  const silence: CloudReply<DeviceUnit> = { error: 'Check the network', failure: 'timeout' };
  const create = DeviceUnitService.createDeviceUnit;
  jest.spyOn(DeviceUnitService, 'createDeviceUnit')
    .mockResolvedValueOnce(silence)
    // The request has succeeded, with only its response lost.
    .mockImplementationOnce(async (...request) => create(...request).then(() => silence));

  const left: number[] = [];
  for (let list = 0; list < 3; list++) {
    await remakeRecords(units(pid), () => true);
    left.push(PingUtil.CHANGE_PID_MAC.length);
  }
  expect([left, removed.mock.calls.length]).toEqual([[1, 1, 0], 1]);
  expect(own().map(({ unit, name }) => [unit, name])).toEqual(names.map((name, unit) => [unit, name]));
  expect(own()[0]).toMatchObject({ sort: 4, quick: true });
  expect(at.home.unitGroups.filter(({ bdAddr }) => bdAddr === LAMP).map(({ unit, groupId }) => [unit, groupId])).toEqual([[0, 0], [0, 3], [1, 0], [1, 3]]);
  expect(at.home.devices.find(({ bdAddr }) => bdAddr === LAMP)!.pid).toBe(pid);
});
