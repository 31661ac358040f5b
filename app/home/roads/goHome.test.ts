import { getLoginAuthority, noteRoles } from '../../cloud/HttpUtil/home';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { mayEdit } from '../../mesh/devices/lookups';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { openCloudHome, settled, type CloudHomeFixture } from '../cloudHome.fixture';
import { joinMeshSyncData } from '../data/homeDataSync';
import { goHome } from './goHome';

RecordingBridge.install();

let at: CloudHomeFixture;
beforeAll(async () => {
  at = await openCloudHome();
});
afterAll(() => at.close());

/** Lamps and gateways know no roles, so only the app restricts what a member may do. */
test.each([
  ['an ordinary member', ['user'], true, 'user', false],
  ['the owner', ['user', 'manage', 'owner'], true, 'owner', true],
  ['somebody whose role the phone never learnt', ['user', 'manage', 'owner'], false, 'other', false],
])('while the server does not tell the role, %s is in the next home what they were there', async (_, authorities, isKnown, role, isEditor) => {
  at.home.members.find(({ userName }) => userName === 'demo@lumeno.example')!.authorities = authorities;
  Object.assign(AppGlobals, { UUID: 'hillcrest', AUTHORITY: 'owner', LOGIN_STATUS: 2 });
  await getLoginAuthority();
  if (!isKnown) ConfigStore.putValue('homeRoles', '0');
  at.installation.faults.push({ route: 'GET /cloud/api/homeUser/v1', kind: 'status', value: 500 });
  goHome({ uuid: 'lakeside', name: 'Lakeside' }, () => {});
  await settled();
  expect([AppGlobals.AUTHORITY, mayEdit()]).toEqual([role, isEditor]);

  at.installation.faults.length = 0;
  await getLoginAuthority();
  expect(mayEdit()).toBe(authorities.includes('owner'));
});

test('whoever serves a home of others is no provider in their own', async () => {
  Object.assign(AppGlobals, { UUID: 'hillcrest', AUTHORITY: 'manage', LOGIN_STATUS: 2 });
  noteRoles([{ homeUid: 'hillcrest', authorities: ['server'] }, { homeUid: 'lakeside', authorities: ['owner'] }]);
  goHome({ uuid: 'lakeside', name: 'Lakeside' }, () => {});
  await settled();
  expect(AppGlobals.AUTHORITY).toBe('owner');
});

test('what leads to a home far away is asked before all else', async () => {
  at.installation.log.length = 0;
  goHome({ uuid: 'lakeside', name: 'Lakeside' }, () => void joinMeshSyncData());
  await settled();
  const asked = at.installation.log.filter(entry => entry.at === 'cloud').map(({ what }) => what.split('?')[0]);
  const gateways = 'GET /api-home/v5/homes/lakeside/gateway';
  expect(asked.slice(0, 2).sort()).toEqual([gateways, 'GET /cloud/api/customer/v1/detail']);
  expect(asked.filter(what => what === gateways)).toHaveLength(1);
});
