import { AppGlobals } from '../../core/AppGlobals';
import { readHome } from '../../core/homeDocuments';
import type { DeviceRecord } from '../../core/types/cloud';
import { bridge, unit } from '../../mesh/control/fakeMesh';
import { COMPANY, product, useProducts } from '../../mesh/devices/catalogue.fixture';
import { openJoinedHome } from '../../screens/choice/home.fixture';
import { settled, store } from '../cloudHome.fixture';
import { getMeshInfo } from '../data/ServerUtil/meshes';
import { registerNewDevice } from './registration';

test('a panel added as a sensor is listed with its loads and keys, and gets no groups for a missing unit', async () => {
  const fixture = await openJoinedHome();
  const kinds = { switches: 4, convertibleProductIds: [900, 901] };
  useProducts(product(900, 1344, [2], kinds), product(901, 1218, [2], kinds));
  const panel = unit({ controlId: 'C8:2B:00:00:00:99', index: 2, pid: 900, cid: COMPANY, apperanceType: 'sensor' });
  bridge.sent();
  await registerNewDevice([panel as never], 'Hall', { groupId: 67, name: 'Hall' });
  await settled();
  const isOwn = ({ bdAddr }: { bdAddr: string }) => bdAddr === panel.controlId;
  const known = readHome('homeDeviceUnitGroups')!.deviceUnits.filter(isOwn).map(({ unit: index, appearanceType, group }) => [index, appearanceType, group]).sort();
  expect([known, fixture.home.buttons.filter(isOwn).length, bridge.sent().some(([name]) => name === 'setGroups')]).toEqual([
    [[0, 'light', []], [1, 'light', []], [2, 'sensor', [64, 67]], [4, 'switch', []]], 4, false,
  ]);
  await fixture.close();
});

test('a new device shows its area at once', async () => {
  const fixture = await openJoinedHome();
  Object.assign(AppGlobals, { MESH_ID: '1001', HOME_MESH_LIST: [{ uid: 'lakeside-1', meshId: '1001', pwd: '4711', name: 'Ground floor' }] });
  const lamp = unit({ controlId: 'C8:2B:00:00:00:98' });
  // The home had this lamp before.
  store('homeDevice', { devices: [{ bdAddr: lamp.controlId, homeMeshUid: 'attic' } as DeviceRecord] });
  await registerNewDevice([lamp as never], 'Lamp', { groupId: 3, name: 'Bedroom' });
  expect([getMeshInfo(lamp.controlId).name, readHome('homeDevice')!.devices.length]).toEqual(['Ground floor', 1]);
  await fixture.close();
});
