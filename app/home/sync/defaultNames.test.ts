import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { storeHome } from '../../core/store.fixture';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { updateDeviceName } from '../configuration/configurationDevices';
import { updateAllName } from './defaultNames';

test('a new device that the user has renamed before the cloud has its default name keeps the user\'s name', async () => {
  RecordingBridge.install();
  const lamps = ['AA:BB:CC:00:00:01', 'AA:BB:CC:00:00:02'].map(controlId => ({ controlId, appId: 61748, pid: 1, cid: 1 }) as DeviceUnitRecord);
  AppGlobals.UUID = 'home';
  storeHome('home', { homeDeviceUnitGroups: { deviceUnits: lamps.map(({ controlId: bdAddr }) => ({ bdAddr, unit: 0 })) } });
  const saved = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValue({});
  const naming = updateAllName(lamps, Promise.resolve(), () => true);
  updateDeviceName(lamps[1].controlId, 'Kitchen');
  expect(await naming).toBe(true);
  expect(saved.mock.calls).toEqual([[lamps[0].controlId, 0, { name: 'Spotlight1' }]]);
});
