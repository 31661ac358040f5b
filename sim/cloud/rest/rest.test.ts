import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Installation } from '../../installation';
import { serveCloud, type Change, type CloudOptions } from '.';

const HOME = '/api-home/v5/homes/lakeside';
const LAMP = `${HOME}/meshs/devices/bdAddr/AA:BB:CC:00:00:01`;
const OWNER = { name: 'demo@lumeno.example', pwd: 'demo1234' };
const MEMBER = { name: 'member@lumeno.example', pwd: 'demo1234' };

type Json = Record<string, unknown> & { body?: unknown };

const running: Installation[] = [];
afterEach(() => Promise.all(running.splice(0).map(installation => installation.stop())));

async function start(options?: CloudOptions) {
  const installation = new Installation();
  running.push(installation);
  const { cloud } = serveCloud(installation, options);
  const changes: Change[] = [];
  cloud.onChange(change => changes.push(change));
  await installation.listen(0);

  const send = (token: string, method: string, path: string, body?: object) =>
    fetch(installation.url + path, { method, headers: { 'skyfern-id': token }, body: body && JSON.stringify(body) });
  const client = (token = '') => async (method: string, path: string, body?: object) => (await (await send(token, method, path, body)).json()) as Json;
  const logIn = async (account: object) => {
    const reply = await send('', 'POST', '/cloud/api/login/v2', account);
    return { token: reply.headers.get('skyfern-id') ?? '', reply: (await reply.json()) as Json };
  };
  const clientOf = async (account: object) => client((await logIn(account)).token);
  const code = async (account: string) => {
    await client()('POST', '/api/v1/captchas/captcha', { name: account });
    return (await client()('GET', '/sim/codes'))[account];
  };
  return { installation, changes, send, client, logIn, clientOf, code };
}

async function withLamp() {
  const started = await start();
  const ask = await started.clientOf(OWNER);
  await ask('POST', `${HOME}/meshs/devices`, { bdAddr: 'AA:BB:CC:00:00:01', pid: 9, cid: 32771, meshId: '1001' });
  await ask('POST', `${LAMP}/units`, { unit: 0, name: 'Lamp', attr: { light: { current: 5, transitionTime: 3000 } } });
  return { ...started, ask };
}

it('the cloud merges an update by field, but replaces attr, items and groups as a whole', async () => {
  const { ask } = await withLamp();
  await ask('PUT', `${LAMP}/units/unit/0`, { visible: false, attr: { light: { current: 7 } } });
  expect(await ask('GET', `${LAMP}/units/unit/0`)).toMatchObject({ bdAddr: 'AA:BB:CC:00:00:01', name: 'Lamp', visible: false, pid: 9, attr: { light: { current: 7 } } });
  expect((await ask('GET', `${LAMP}/units/unit/0`)).attr).toEqual({ light: { current: 7 } });

  await ask('PUT', `${LAMP}/units/unit/0/groups`, { groupIds: [0, 3] });
  await ask('PUT', `${LAMP}/units/unit/0/groups`, { groupIds: [4] });
  expect(await ask('GET', `${HOME}/meshs/devices/units/groups?homeUid=lakeside&bdAddr=AA:BB:CC:00:00:01`)).toMatchObject({ deviceUnitGroups: [{ unit: 0, groupId: 4 }] });

  const { sceneId } = await ask('POST', `${HOME}/scenes`, {});
  await ask('PUT', `${HOME}/scenes/sceneId/${sceneId}`, { name: 'Evening', items: [{ unit: 0 }, { unit: 1 }] });
  await ask('PUT', `${HOME}/scenes/sceneId/${sceneId}/items`, { items: [{ unit: 1 }] });
  expect(await ask('GET', `${HOME}/scenes/sceneId/${sceneId}`)).toMatchObject({ name: 'Evening', items: [{ unit: 1 }] });
});

it('a new room gets an id that is free for all three group types, and a new group one above the rooms', async () => {
  const { ask } = await withLamp();
  const { groups } = (await ask('GET', `${HOME}/groups`)) as { groups: { groupId: number }[] };
  const taken = new Set(groups.map(({ groupId }) => groupId % 32));
  const { groupId } = (await ask('POST', `${HOME}/groups`, { groupType: 'lightGroupType', name: 'Attic' })) as { groupId: number };
  expect(taken.has(groupId)).toBe(false);
  expect(await ask('POST', `${HOME}/groups`, { groupType: 'curtainGroupType', groupId: groupId + 32 })).not.toHaveProperty('error');
  expect((await ask('POST', `${HOME}/groups/group`, { parentGroupId: groupId })).groupId).toBeGreaterThanOrEqual(160);
});

it('deleting an area deletes all records of its devices', async () => {
  const { ask } = await withLamp();
  await ask('PUT', `${LAMP}/units/unit/0/groups`, { groupIds: [4] });
  await ask('POST', `${HOME}/devices/bdAddr/AA:BB:CC:00:00:01/sensors`, {});
  const records = async () => JSON.stringify([await ask('GET', `${HOME}/meshs/devices/units/groups`), await ask('GET', `${HOME}/devices/sensors`)]);
  expect((await records()).split('AA:BB:CC:00:00:01')).toHaveLength(3);
  await ask('DELETE', `${HOME}/meshs/meshId/1001`);
  expect(await records()).not.toContain('AA:BB:CC:00:00:01');
});

it('the older API uses the same records', async () => {
  const { ask } = await withLamp();
  await ask('PUT', '/cloud/v3/homeDeviceUnitGroup', { bdAddr: 'AA:BB:CC:00:00:01', unit: 0, groupIds: [5], homeUid: 'lakeside', meshId: '1001' });
  const query = 'homeUid=lakeside&meshId=1001&destType=unit&bdAddr=AA:BB:CC:00:00:01&unit=0';
  expect(await ask('GET', `/cloud/v3/homeDeviceUnitGroup?${query}`)).toMatchObject({ homeDeviceUnitGroupS: [{ groupId: 5 }] });
  expect(await ask('GET', `${HOME}/meshs/devices/units/groups?groupId=5&bdAddr=AA:BB:CC:00:00:01`)).toMatchObject({ deviceUnitGroups: [{ unit: 0 }] });
});

it('every write is reported with its writer and with what it changed', async () => {
  const { changes, logIn, client } = await start();
  const { token } = await logIn(MEMBER);
  await client(token)('PUT', HOME, { name: 'Seaside' });
  await client(token)('GET', HOME);
  await client(token)('PUT', `${HOME}/groups/groupId/1`, { name: 'Parlour' });
  expect(changes).toEqual([
    { resourceType: 'Home', action: 'update', homeUid: 'lakeside', writer: token },
    { resourceType: 'Group', action: 'update', homeUid: 'lakeside', writer: token, groupId: 1 },
  ]);
});

it.each([
  [{ name: 'nobody@lumeno.example', pwd: 'x' }, 'user not found'],
  [{ ...OWNER, pwd: 'wrong' }, 'user password error'],
])('a rejected log-in returns the reason and no token: %p', async (account, error) => {
  const { logIn } = await start();
  expect(await logIn(account)).toEqual({ token: '', reply: { result: false, error } });
});

it('the cloud returns 403 after a log-out, and denies access to homes of other users', async () => {
  const { send, logIn, code, client, clientOf } = await start();
  const { token } = await logIn(OWNER);
  await send(token, 'GET', '/cloud/v3/login/logout');
  expect((await send(token, 'GET', HOME)).status).toBe(403);

  await client()('POST', '/cloud/api/user/v1/register', { name: '13800000001', password: 'secret', captcha: await code('13800000001') });
  const stranger = await clientOf({ name: '13800000001', pwd: 'secret' });
  expect(await stranger('GET', `${HOME}/groups`)).toMatchObject({ error: 'home not found' });
  expect(await stranger('PUT', HOME, { name: 'Mine' })).toMatchObject({ error: 'home not found' });
});

it('registers, resets and deletes an account, each code once', async () => {
  const { client, code, logIn, clientOf } = await start();
  const ask = client('');
  const name = 'new@lumeno.example';
  expect(await ask('POST', '/cloud/api/user/v1/register', { name, password: 'one', captcha: '000000' })).toMatchObject({ error: 'captcha not found' });
  const captcha = await code(name);
  expect(await ask('POST', '/cloud/api/user/v1/register', { name, password: 'one', captcha })).toEqual({ result: true });
  expect(await ask('PUT', '/cloud/api/user/v1/email/password/reset', { email: name, newPassword: 'two', captcha })).toMatchObject({ result: false });
  expect(await ask('PUT', '/cloud/api/user/v1/email/password/reset', { email: name, newPassword: 'two', captcha: await code(name) })).toEqual({ result: true });
  expect((await logIn({ name, pwd: 'one' })).reply).toMatchObject({ error: 'user password error' });

  expect(await (await clientOf({ name, pwd: 'two' }))('DELETE', '/cloud/api/user/v1')).toEqual({ result: true });
  expect((await logIn({ name, pwd: 'two' })).reply).toMatchObject({ error: 'user not found' });
});

it('an invited user can join a home and become its owner', async () => {
  const { client, code, clientOf } = await start();
  const name = '13800000002';
  await client()('POST', '/cloud/api/user/v1/register', { name, password: 'x', captcha: await code(name) });
  const [owner, guest] = [await clientOf(OWNER), await clientOf({ name, pwd: 'x' })];
  await owner('POST', '/cloud/api/homeUserInvite/v1', { homeUid: 'lakeside', homeUserName: 'Guest', invitedUserName: name, authorities: ['user'] });
  const { body } = (await guest('GET', '/cloud/api/homeUserInvite/v1/invited')) as { body: { uid: string; status: string }[] };
  expect(body).toMatchObject([{ status: 'invite', userName: OWNER.name }]);
  await guest('PUT', '/cloud/api/homeUserInvite/v1', { uid: body[0].uid, status: 'accept' });
  expect(await guest('GET', '/cloud/api/homeUser/v1')).toMatchObject({ body: [{ homeUid: 'lakeside', authorities: ['user'] }] });

  await owner('PUT', '/cloud/api/homeUser/v1/owner/move', { homeUid: 'lakeside', userName: name, name: 'Guest' });
  expect(await guest('GET', '/cloud/api/homeUser/v1')).toMatchObject({ body: [{ authorities: ['owner', 'manage', 'user'] }] });
  expect(JSON.stringify((await owner('GET', '/cloud/api/homeUser/v1')).body)).toContain('["manage","user"]');
});

it('the cloud keeps its data after a restart, unless it is started afresh', async () => {
  const file = join(mkdtempSync(join(tmpdir(), 'lumeno-')), 'data.json');
  const before = await start({ file });
  const { token } = await before.logIn(OWNER);
  await before.client(token)('PUT', HOME, { name: 'Seaside' });
  await before.installation.stop();
  running.pop();

  expect(await (await start({ file })).client(token)('GET', HOME)).toMatchObject({ name: 'Seaside' });
  expect(await (await (await start({ file, fresh: true })).clientOf(OWNER))('GET', HOME)).toMatchObject({ name: 'Lakeside' });
});

it('the cloud simulates errors, slow answers and timeouts on request', async () => {
  const { send, logIn } = await start();
  const { token } = await logIn(OWNER);
  await send('', 'PUT', '/sim/faults', [
    { route: `GET ${HOME}`, kind: 'error', value: 'home locked', times: 1 },
    { route: HOME, kind: 'status', value: 403, times: 1 },
    { route: HOME, kind: 'slow', value: 30, times: 1 },
    { route: HOME, kind: 'silence', times: 1 },
  ]);
  expect(await (await send(token, 'GET', HOME)).json()).toEqual({ error: 'home locked' });
  expect((await send(token, 'GET', HOME)).status).toBe(403);
  const asked = Date.now();
  expect((await send(token, 'GET', HOME)).status).toBe(200);
  expect(Date.now() - asked).toBeGreaterThanOrEqual(29);
  const late = new Promise(resolve => setTimeout(resolve, 50, 'silence'));
  const hanging = send(token, 'GET', HOME).catch(() => 'closed');
  expect(await Promise.race([hanging, late])).toBe('silence');
});
