import { AppGlobals } from '../../core/AppGlobals';
import { readJson, writeJson } from '../../core/ConfigStore';
import { forgetMesh } from '../../core/lifetimes';
import { settings } from '../../core/settings';
import type { HomekitMesh } from '../../core/types/home';
import { BleUtil } from '../../mesh/BleUtil';
import { QxBleApi, type HomekitHome } from '../../mesh/QxBleApi';
import { cancelPendingJoin, nameMesh } from '../../mesh/transport/join';
import { setTransport } from '../../mesh/transport/transport';

/** Each home in Apple Home uses the mesh of its gateway. The id of the mesh is derived from the gateway's address. */
export function meshIdOf(gateway: string): string | undefined {
  const bytes = BleUtil.hexStringToBytes(gateway);
  return bytes?.length === 6 ? bytes.slice(3).join('') : undefined;
}

const stored = (): HomekitMesh[] => readJson('homekitData') ?? [];

/** Deletes the meshes of homes that are no longer in Apple Home. The others take over the names from there. */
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

/** Joins the mesh without storing it as the one to return to, as neither the account nor the server know it. */
export function joinAlone({ meshId, password, name }: HomekitMesh): void {
  cancelPendingJoin();
  forgetMesh();
  nameMesh(meshId, password);
  Object.assign(AppGlobals, { USING_NAME: name, JOIN_MESH: 0 } satisfies Partial<typeof AppGlobals>);
  setTransport('bluetooth');
  QxBleApi.exitNet();
  QxBleApi.API_clear_list();
  QxBleApi.switchNet(meshId, password, name, false);
}
