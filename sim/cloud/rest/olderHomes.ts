import { homeApi, type homeApiV5 } from '../../../app/cloud/operations';
import { required, newUid, type Cloud } from './cloud';
import type { ApiRequest, Handler, Handlers, Router } from './router';

/** Older resources, and the current operations that do the same. Older requests name the home and the record in the query or body. */
const successors = {
  homeDeviceCreate: 'deviceCreate',
  homeDeviceUpdate: 'deviceUpdate',
  homeDeviceGet: 'deviceGetByParam',
  homeDeviceQuery: 'deviceList',
  homeDeviceDelete: 'deviceDeleteByParam',
  homeDeviceButtonCreate: 'deviceButtonCreate',
  homeDeviceButtonUpdate: 'deviceButtonUpdate',
  homeDeviceButtonQuery: 'deviceButtonList',
  homeDeviceUnitCreate: 'deviceUnitCreate',
  homeDeviceUnitUpdate: 'deviceUnitUpdate',
  homeDeviceUnitSDelete: 'deviceUnitsDelete',
  homeDeviceUnitGet: 'deviceUnitGetByParam',
  homeDeviceUnitQuery: 'deviceUnitList',
  homeDeviceUnitGroupCreate: 'deviceUnitGroupCreate',
  homeDeviceUnitGroupUpdate: 'deviceUnitGroupUpdate',
  homeDeviceUnitGroupQuery: 'deviceUnitGroupList',
  homeGroupCreate: 'groupCreate',
  homeGroupUpdate: 'groupUpdate',
  homeGroupGet: 'groupGetByParam',
  homeGroupQuery: 'groupList',
  homeGroupDelete: 'groupDeleteByParam',
  homeRhythmCreate: 'rhythmCreate',
  homeRhythmQuery: 'rhythmList',
  homeSceneCreate: 'sceneCreate',
  homeSceneUpdate: 'sceneUpdate',
  homeSceneItemUpdate: 'sceneItemUpdate',
  homeSceneGet: 'sceneGetByParam',
  homeSceneQuery: 'sceneList',
  homeSceneDelete: 'sceneDeleteByParam',
} as const satisfies { [Name in keyof typeof homeApi]?: keyof typeof homeApiV5 };

interface OldBody {
  homeUid?: string;
  meshId?: string;
  destType?: string;
  buttonIndex?: number;
  cmdS?: unknown[];
  [field: string]: unknown;
}

export function serveOlderHomes(router: Router, cloud: Cloud, current: Handlers<typeof homeApiV5>): void {
  for (const [name, successor] of Object.entries(successors)) {
    const { method, path } = homeApi[name as keyof typeof successors];
    const handler = current[successor] as Handler;
    router.on(method, path, (asked: ApiRequest<string, OldBody>) => {
      const { homeUid, meshId, destType: _, buttonIndex, cmdS, ...rest } = asked.input;
      const sent = {
        ...rest,
        ...(successor === 'deviceCreate' ? { meshId } : {}),
        ...(buttonIndex === undefined ? {} : { index: buttonIndex }),
        ...(cmdS ? { cmds: cmdS } : {}),
      };
      asked.values = { ...(sent as Record<string, string>), ...asked.values, homeUid: String(homeUid ?? '') };
      asked.input = sent;
      const reply = handler(asked as ApiRequest<string, never>);
      return 'deviceUnitGroups' in reply ? { homeDeviceUnitGroupS: reply.deviceUnitGroups } : reply;
    });
  }

  router.on(homeApi.meshIdCreate.method, homeApi.meshIdCreate.path, () => ({ meshId: cloud.data.nextMeshId++ }));

  /** Ids of new meshes by uid, until the second request adds the mesh to its home. */
  const unattachedMeshes = new Map<string, number>();
  router.on('POST', '/v3/homeLocationMesh', () => {
    const uid = newUid();
    unattachedMeshes.set(uid, cloud.data.nextMeshId++);
    return { uid, meshId: unattachedMeshes.get(uid) };
  });
  router.on('PUT', '/api/home/v1.1/home/add', (asked: ApiRequest<string, Record<'homeLocationMeshId' | 'homeUid' | 'password' | 'name', string>>) => {
    const { homeLocationMeshId, homeUid, password, name } = asked.input;
    const meshId = String(required(unattachedMeshes.get(homeLocationMeshId), 'mesh'));
    asked.values.homeUid = homeUid;
    const { home } = asked;
    home.meshes.push({ uid: newUid(), homeUid, meshId, pwd: password, name, sort: home.meshes.length + 1 });
    asked.notify('Mesh', 'create');
    return { result: true };
  });
}
