import { hillcrest } from '../../../sim/data/homes';
import { serverCatalogue } from '../../../sim/data/products';
import { join, phoneBridge } from '../../../sim/mesh/inProcess';
import { MeshWorld } from '../../../sim/mesh/MeshWorld';
import { initAllDevicesData } from '../../mesh/devices/allDevices';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { replaceBridge } from '../../mesh/QxBleApi';
import { endMusic } from './endMusic';

const none = { sceneId: -1, delayTime: 65535 };
const plays = (...sceneIds: number[]) => sceneIds.map(sceneId => ({ sceneId, delayTime: 100 }));
const list = (...scenes: object[]) => ({ count: scenes.length, cycleCount: 3, scenes });

test('scenes deleted at the same time are removed from the music, and all others stay', async () => {
  const world = new MeshWorld([hillcrest], { paceMs: 1 });
  replaceBridge(phoneBridge(world));
  loadProducts(serverCatalogue());
  await join('1002', '2580');
  const devices = [...world.meshes.get('1002')!.devices.values()];
  initAllDevicesData(devices.map(device => device.record()));
  const kept = (name: string) => devices.find(({ state }) => state.name === name)!.state.settings;
  const [tracks, older] = [kept('Record player'), kept('Dinner music')];
  Object.assign(tracks, { tracks: 2, music: [list({ sceneId: 7, delayTime: 0 }, ...plays(8, 9)), list(none, ...plays(9))] });
  Object.assign(older, { music: [list(none, ...plays(8, 7, 9, 7))] });

  await Promise.all([endMusic(7, () => true), endMusic(8, () => true), endMusic(9, () => false)]);
  expect([tracks.music, older.music]).toMatchObject([[list(none, ...plays(9)), list(none, ...plays(9))], [list(none, ...plays(9))]]);
});
