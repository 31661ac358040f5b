import type { CloudHome } from '../../../sim/cloud/rest/data';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, readJson } from '../../core/ConfigStore';
import { storeKeys } from '../../core/store.fixture';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { openCloudHome, type CloudHomeFixture } from '../cloudHome.fixture';
import { closeHome } from '../transports/leaveAccount';
import { addNetwork } from './addNetwork';
import { finishNewHome, HomeCreation } from './HomeCreation';

const bridge = RecordingBridge.install();

let at: CloudHomeFixture;
beforeAll(async () => {
  at = await openCloudHome();
});
afterAll(async () => {
  closeHome();
  await at.close();
});

const place = () => [AppGlobals.UUID, AppGlobals.MESH_ID, AppGlobals.AUTHORITY, ConfigStore.getValue('homeUid'), ConfigStore.getValue('using'), ConfigStore.getValue('data')];

test('creating a home can fail at any step without moving the phone, and continues at the next try', async () => {
  storeKeys({ homeUid: 'lakeside', using: '1001', data: '0' });
  const before = place();
  const creation = new HomeCreation();
  const homes = '/api-home/v5/homes';
  const routes = [
    `POST ${homes}$`, 'POST /home-api/v1/meshId', `POST ${homes}/:home/meshs`, `GET ${homes}/:home/groups`, `POST ${homes}/:home/groups`,
    `POST ${homes}/:home/scenes`, `PUT ${homes}/:home/scenes/sceneId/256`,
  ];
  for (const route of routes) {
    const home = at.cloud.data.homes.find(({ name }) => name === 'Seaside')?.uid ?? '';
    at.installation.faults.push({ route: route.replace(':home', home), kind: 'error', value: route, times: 1 });
    // Until the home exists, its uid is in no URL.
    expect(await creation.create('Seaside')).toBe(route);
    expect(at.installation.faults).toEqual([]);
  }
  expect(place()).toEqual(before);
  expect(bridge.sent()).toEqual([]);

  expect(await creation.create('Beach house')).toBeUndefined();
  const made = at.cloud.data.homes.filter(({ name }) => ['Seaside', 'Beach house'].includes(name));
  expect(made.map(({ name, meshes, groups, scenes }) => [name, meshes.length, groups.map(({ groupId }) => groupId), scenes.map(({ name: scene }) => scene)]))
    .toEqual([['Beach house', 1, [0, 32, 64, 1, 33, 65, 2, 34, 66, 3, 35, 67], ['ALL ON', 'ALL OFF']]]);

  creation.enter();
  const [{ uid, meshes: [{ meshId, pwd }] }] = made;
  expect([AppGlobals.UUID, AppGlobals.MESH_PWD, ConfigStore.getValue('homeUid'), ConfigStore.getValue('using')]).toEqual([uid, pwd, uid, meshId]);
  expect(readJson('data')?.data.map(({ uuid, netData }) => [uuid, netData[0].netId])).toEqual([[uid, meshId]]);
});

test('an interrupted home creation is completed later, unless someone already uses the home', async () => {
  const { homes } = at.cloud.data;
  const made = () => homes.filter(({ name }) => ['Cabin', 'Lodge'].includes(name)).map(({ name, meshes, groups, scenes }) => [name, meshes.length, groups.length, scenes.length]);
  const leave = async () => {
    const creation = new HomeCreation();
    at.installation.faults.push({ route: 'POST /home-api/v1/meshId', kind: 'error', value: 'closed', times: 2 });
    expect([await creation.create('Hut'), await creation.create('Cabin')]).toEqual(['closed', 'closed']);
    return homes.at(-1)!;
  };
  await leave();
  expect(await new HomeCreation().create('Cabin')).toBeUndefined();
  await leave();
  expect([await finishNewHome(), await finishNewHome()]).toEqual([true, false]);
  await leave();
  at.installation.faults.push({ route: 'POST /home-api/v1/meshId', kind: 'error', value: 'still closed', times: 1 });
  expect([await new HomeCreation().create('Lodge'), await new HomeCreation().create('Lodge')]).toEqual(['still closed', undefined]);
  expect(made()).toEqual([['Cabin', 1, 12, 2], ['Cabin', 1, 12, 2], ['Cabin', 1, 12, 2], ['Lodge', 1, 12, 2]]);

  const happens: ((home: CloudHome) => unknown)[] = [home => home.devices.push(at.home.devices[0]), home => home.members.push(at.home.members[1]), () => homes.pop()];
  for (const meanwhile of happens) {
    meanwhile(await leave());
    expect(await finishNewHome()).toBe(false);
    const before = made();
    expect(await new HomeCreation().create('Cabin')).toBeUndefined();
    expect(made()).toEqual([...before, ['Cabin', 1, 12, 2]]);
  }
});

test('adding a network leaves rooms and scenes unchanged, and the phone stays in the old one if it fails', async () => {
  closeHome();
  Object.assign(AppGlobals, { UUID: 'lakeside', MESH_ID: '1001', JOIN_MESH: 1 });
  storeKeys({ homeUid: 'lakeside', using: '1001', data: '0' });
  bridge.sent();
  const { home, installation } = at;
  home.groups = home.groups.filter(({ groupId }) => groupId !== 66);
  const before = structuredClone([home.groups, home.scenes, home.groupVersions]);
  const add = () => addNetwork('Boathouse', '2468', ['Deck', 'Cabin'], () => true);
  for (const route of ['POST /api-home/v5/homes/lakeside/groups', 'POST /cloud/v3/homeLocationMesh', 'PUT /cloud/api/home/v1.1/home/add']) {
    installation.faults.push({ route, kind: 'error', value: route, times: 1 });
    expect(await add()).toBe(route);
  }
  expect([bridge.sent(), ConfigStore.getValue('using'), home.meshes.length]).toEqual([[], '1001', 1]);

  installation.faults.push({ route: 'PUT /cloud/api/home/v1.1/home/add', kind: 'cut', times: 1 });
  expect(await add()).toBeUndefined();
  const added = home.groups.pop();
  expect([added?.groupId, added?.name]).toEqual([66, 'Cabin']);
  expect([home.groups, home.scenes, home.groupVersions]).toEqual(before);
  const { meshId, pwd, name } = home.meshes[1];
  expect([pwd, name, ConfigStore.getValue('using'), AppGlobals.MESH_PWD, AppGlobals.UUID]).toEqual(['2468', 'Boathouse', meshId, '2468', 'lakeside']);
});
