import { ask, write } from '../../app/mesh/ask';
import { lockHours } from '../../app/mesh/frames/panels';
import { MeshUtil } from '../../app/mesh/MeshUtil';
import { QxBleApi, replaceBridge } from '../../app/mesh/QxBleApi';
import { homes } from '../data/homes';
import { phoneBridge } from './inProcess';
import { MeshWorld } from './MeshWorld';
import type { Phone } from './Phone';

const world = new MeshWorld(homes, { paceMs: 1 });
let phone: Phone;
const panels = () => [...world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).filter(({ state }) => state.kind === 'switch' && state.btAddr && !state.special);

test('a panel answers what it was asked, and a silent one ends the wait', async () => {
  replaceBridge(phoneBridge(world, taken => { phone = taken; }));
  const joined = new Promise<void>(resolve => QxBleApi.on('onMeshStatus', status => status === 1 && resolve()));
  QxBleApi.on('onVendorDataReceived', reply => MeshUtil.onVendorDataReceived(reply));
  QxBleApi.switchNet('1002', '2580', 'Ground floor', true);
  await joined;
  const panel = panels().find(({ mesh }) => mesh?.meshId === '1002')!;
  const hours = { startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 };
  expect(await write(panel.btAddr, lockHours, hours)).toEqual({ status: 0 });
  const answer = await ask(panel.btAddr, lockHours);
  expect(answer?.value?.endMinute).toBe(30);
  panel.isSilent = true;
  expect(await ask(panel.btAddr, lockHours, 50)).toBeUndefined();
  phone.switchOff();
});
