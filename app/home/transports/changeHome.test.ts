import { getLoginAuthority, noteRoles } from '../../cloud/HttpUtil/home';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { mayEdit } from '../../mesh/devices/lookups';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { openCloudHome, settled, type CloudHomeFixture } from '../cloudHome.fixture';
import { joinMeshSyncData } from '../data/homeDataSync';
import { changeHome } from './changeHome';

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
  ['a user without a stored role', ['user', 'manage', 'owner'], false, 'other', false],
])('if the role in the next home can\'t be loaded, %s gets the stored one, or else no rights', async (_, authorities, isKnown, role, isEditor) => {
  at.home.members.find(({ userName }) => userName === 'demo@lumeno.example')!.authorities = authorities;
  Object.assign(AppGlobals, { UUID: 'hillcrest', AUTHORITY: 'owner', LOGIN_STATUS: 2 });
  await getLoginAuthority();
  if (!isKnown) ConfigStore.putValue('homeRoles', '0');
  at.installation.faults.push({ route: 'GET /cloud/api/homeUser/v1', kind: 'status', value: 500 });
  changeHome({ uuid: 'lakeside', name: 'Lakeside' }, () => {});
  await settled();
  expect([AppGlobals.AUTHORITY, mayEdit()]).toEqual([role, isEditor]);

  at.installation.faults.length = 0;
  await getLoginAuthority();
  expect(mayEdit()).toBe(authorities.includes('owner'));
});

test('the provider of another home isn\'t a provider in their own', async () => {
  Object.assign(AppGlobals, { UUID: 'hillcrest', AUTHORITY: 'manage', LOGIN_STATUS: 2 });
  noteRoles([{ homeUid: 'hillcrest', authorities: ['server'] }, { homeUid: 'lakeside', authorities: ['owner'] }]);
  changeHome({ uuid: 'lakeside', name: 'Lakeside' }, () => {});
  await settled();
  expect(AppGlobals.AUTHORITY).toBe('owner');
});

test('entering a home first loads what is needed to reach it remotely', async () => {
  at.installation.log.length = 0;
  changeHome({ uuid: 'lakeside', name: 'Lakeside' }, () => void joinMeshSyncData());
  await settled();
  const asked = at.installation.log.filter(entry => entry.at === 'cloud').map(({ what }) => what.split('?')[0]);
  const gateways = 'GET /api-home/v5/homes/lakeside/gateway';
  expect(asked.slice(0, 2).sort()).toEqual([gateways, 'GET /cloud/api/customer/v1/detail']);
  expect(asked.filter(what => what === gateways)).toHaveLength(1);
});
