import { lakeside } from '../../../sim/data/homes';
import type { Fault } from '../../../sim/installation';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import { feedback } from '../../core/feedback';
import { homeKeys, type AppKey, type HomeKeyName } from '../../core/storedKeys';
import { MeshUtil } from '../MeshUtil';
import { openHome, until } from './home.fixture';

const meshes = `GET /api-home/v5/homes/${lakeside.uid}/meshs$`;
const { btAddr } = lakeside.meshes[0].devices.find(({ name }) => name === 'Ceiling lamp')!;

test.each<[whose: string, Fault, stored: Partial<Record<AppKey, string>> | undefined]>([
  ['all services of the last home fail', { route: '/api-home', kind: 'error' }, undefined],
  ['the meshes of a new home load slowly', { route: meshes, kind: 'slow', value: 1500 }, { homeUid: '0', using: '0' }],
  ['a new home is only known after the start', { route: 'GET /cloud/api/home/v1', kind: 'slow', value: 3500 }, { homeUid: '0', using: '0', homeList: '[]' }],
])('lamps respond within seconds and the user stays logged in when %s', async (_, fault, stored) => {
  for (const name of Object.keys(homeKeys)) ConfigStore.putValue(homeKey(lakeside.uid, name as HomeKeyName), '0');
  const { page, running, toasts, close } = await openHome(stored, { prepare: ({ installation }) => installation.faults.push(fault) });
  await until(() => page.state.isJoinMesh && AppGlobals.ALL_DEVICES_UNITS.some(({ controlId }) => controlId === btAddr));
  MeshUtil.onOff(btAddr, 0, true);
  await until(() => running.world.device(btAddr).units[0].isOn);
  expect([toasts, feedback.get().busy, AppGlobals.LOGIN_STATUS]).toEqual([['Joined successful'], undefined, 2]);
  await close();
}, 15_000);
