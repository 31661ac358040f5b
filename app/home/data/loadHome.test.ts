import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { readHome, writeHome } from '../../core/homeDocuments';
import type { DeviceUnit, GroupRecord, SceneRecord } from '../../core/types/cloud';
import { store } from '../cloudHome.fixture';
import { allDevices } from '../lists/deviceLists';
import { isSceneGone } from '../scenes/plainScenes';
import { loadHome } from './loadHome';
import { SaveLocalUtil } from './SaveLocalUtil';
import { loadHomeUnits } from './ServerUtil/unitGroups';

const list = (...ids: number[]) => ({ scenes: ids.map(sceneId => ({ sceneId }) as SceneRecord) });

test('a scene that is made while an older list is on its way does not count as deleted', async () => {
  Object.assign(AppGlobals, { UUID: 'lakeside', MESH_DEMO: 0 });
  store('homeScene', list(1));
  const ask = jest.spyOn(SceneService, 'getSceneList').mockResolvedValue(list(1, 2) as never).mockResolvedValueOnce(list(1) as never);
  const reading = loadHome('homeScene');
  store('homeScene', list(1, 2));
  await reading;
  expect([isSceneGone(2), ask.mock.calls.length]).toEqual([false, 2]);
  // A second load with the same result is no reason to ask again.
  store('homeScene', undefined);
  await Promise.all([loadHome('homeScene'), loadHome('homeScene')]);
  expect([readHome('homeScene'), ask.mock.calls.length]).toEqual([list(1, 2), 4]);
});

test('while the cloud doesn\'t answer, reports of the lamps start no further attempts to load the missing records', () => {
  Object.assign(AppGlobals, { UUID: 'lakeside', MESH_DEMO: 0 });
  const ask = jest.spyOn(DeviceUnitService, 'getDeviceUnitList').mockReturnValue(new Promise(() => {}));
  for (let report = 0; report < 3; report++) allDevices([]);
  expect(ask).toHaveBeenCalledTimes(1);
});

test('on the first visit, a lamp that was moved before the records arrive stays in its new room', async () => {
  Object.assign(AppGlobals, { UUID: 'cabin', MESH_DEMO: 0 });
  const links = jest.spyOn(DeviceUnitService, 'getDeviceUnitGroupList').mockResolvedValueOnce({ deviceUnitGroups: [{ bdAddr: 'A', unit: 0, groupId: 1 }] });
  jest.spyOn(DeviceUnitService, 'getDeviceUnitList').mockImplementation(async () => {
    writeHome('homeGroup', { groups: [1, 2].map(groupId => ({ groupId }) as GroupRecord) });
    links.mockResolvedValue({ deviceUnitGroups: [{ bdAddr: 'A', unit: 0, groupId: 2 }] });
    return { deviceUnits: [{ bdAddr: 'A', unit: 0, name: 'Lamp' } as DeviceUnit] };
  });
  await loadHomeUnits();
  expect(readHome('homeDeviceUnitGroups')!.deviceUnits).toMatchObject([{ group: [2] }]);
});

test('lamps and groups that the user changes or deletes while the groups are loading stay as the user left them', async () => {
  Object.assign(AppGlobals, { UUID: 'lakeside', MESH_DEMO: 0 });
  store('homeGroup', { groups: [5, 160].map(groupId => ({ groupId }) as GroupRecord) });
  const lamps = ['A', 'B', 'C', 'D'].map(bdAddr => ({ bdAddr, unit: 0, name: 'Lamp' }) as DeviceUnit);
  jest.spyOn(DeviceUnitService, 'getDeviceUnitList').mockResolvedValue({ deviceUnits: lamps });
  jest.spyOn(DeviceUnitService, 'getDeviceUnitGroupList').mockImplementation(async () => {
    SaveLocalUtil.saveDeviceName('A', 0, 'Kitchen');
    SaveLocalUtil.saveDeviceGroups('B', 0, [0, 9]);
    SaveLocalUtil.deleteDevice('C');
    SaveLocalUtil.deleteGroup(160);
    return { deviceUnitGroups: lamps.flatMap(({ bdAddr, unit }) => [5, 160].map(groupId => ({ bdAddr, unit, groupId }))) };
  });
  await loadHomeUnits();
  expect(readHome('homeDeviceUnitGroups')!.deviceUnits.map(({ name, group }) => [name, group])).toEqual([['Kitchen', [5]], ['Lamp', [0, 9]], ['Lamp', [5]]]);
});
