import { AppGlobals } from '../../core/AppGlobals';
import { readJson, writeJson } from '../../core/ConfigStore';
import { forgetMesh } from '../../core/lifetimes';
import { settings } from '../../core/settings';
import type { HomekitMesh } from '../../core/types/home';
import { BleUtil } from '../../mesh/BleUtil';
import { QxBleApi, type HomekitHome } from '../../mesh/QxBleApi';
import { cancelPendingJoin, nameMesh } from '../../mesh/road/join';
import { takeRoad } from '../../mesh/road/road';

/** Each home of Apple Home has the mesh of its gateway, whose address gives it its id. */
export function meshIdOf(gateway: string): string | undefined {
  const bytes = BleUtil.hexStringToBytes(gateway);
  return bytes?.length === 6 ? bytes.slice(3).join('') : undefined;
}

const stored = (): HomekitMesh[] => readJson('homekitData') ?? [];

/** Those of homes that Apple Home has no more are forgotten, and the others bear its names. */
export function keepMeshes(homes: readonly HomekitHome[]): readonly HomekitMesh[] {
  const meshes = stored().flatMap(mesh => {
    const home = homes.find(({ uuid }) => uuid === mesh.uuid);
    return home ? { ...mesh, name: home.name } : [];
  });
  writeJson('homekitData', meshes);
  return meshes;
}

export function storeMesh({ uuid, name }: HomekitHome, meshId: string): HomekitMesh {
  const mesh = { uuid, name, meshId, password: settings.homekitMeshPassword };
  writeJson('homekitData', [...stored().filter(other => other.uuid !== uuid), mesh]);
  return mesh;
}

/** No account and no server know of it, so it is not stored as the mesh to come back to. */
export function joinAlone({ meshId, password, name }: HomekitMesh): void {
  cancelPendingJoin();
  forgetMesh();
  nameMesh(meshId, password);
  Object.assign(AppGlobals, { USING_NAME: name, JOIN_MESH: 0 } satisfies Partial<typeof AppGlobals>);
  takeRoad('bluetooth');
  QxBleApi.exitNet();
  QxBleApi.API_clear_list();
  QxBleApi.switchNet(meshId, password, name, false);
}
