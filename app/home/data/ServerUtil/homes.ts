import { accountRequests } from '../../../cloud/account/accountRequests';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isProvider, isVisitor } from '../../../core/conditions';
import { ConfigStore, isUnset, writeJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { sameSessionCheck } from '../../../core/session';
import type { HomeSummary } from '../../../core/types/cloud';
import type { AccountMesh, HomeNetItem } from '../../../core/types/home';
import { BleUtil } from '../../../mesh/BleUtil';
import { HomeMeshService } from '../../transports/HomeMeshService';

/** In a visitor's or the demo home, `AUTHORITY` isn't the account's role, so the server is asked, if there is an account. */
async function accountKind(): Promise<string | 0 | undefined> {
  const isRoleOfAccount = !isVisitor() && !isDemo();
  if (isRoleOfAccount || isUnset(AppGlobals.SKYFERN_ID)) return AppGlobals.AUTHORITY;
  const kind = await accountRequests.customerType();
  return kind.ok ? kind.reply : undefined;
}

/** The rows of the home and network picker: a provider in a home gets that home with its networks, everyone else the homes. */
export async function getHomes(): Promise<void> {
  const kind = await accountKind();
  if (kind === undefined) return;
  if (isProvider(kind) && !isDemo() && !isVisitor()) await showNetworks();
  else getUserHomes();
}

export async function showNetworks(): Promise<void> {
  const homeUid = ConfigStore.getValue('homeUid');
  const position = AppGlobals.HOME_LIST.findIndex(({ uuid }) => uuid === homeUid);
  // The previous home may have been deleted, and can't be entered again.
  if (position < 0) return void events.emit('home_data', []);
  const { uuid, name } = AppGlobals.HOME_LIST[position];
  const reply = await HomeMeshService.getHomeMeshList(uuid);
  if (reply.error || !reply.meshs || ConfigStore.getValue('homeUid') !== homeUid) return;
  const using = String(ConfigStore.getValue('using'));
  const rows = reply.meshs.flatMap((mesh): HomeNetItem[] => {
    const row = { netId: mesh.meshId, name, pwd: mesh.pwd, uuid, netName: mesh.name, status: 1 as const };
    const network = { ...row, isHome: false, sort: position + 1 };
    return String(mesh.meshId) === using ? [{ ...row, isHome: true, sort: 0 }, network] : [network];
  });
  events.emit('home_data', rows.sort(BleUtil.dataSort));
}

export function getUserHomes(): void {
  const rows = AppGlobals.HOME_LIST.flatMap(({ uuid, name, homes: [network] }): HomeNetItem[] =>
    network ? [{ netId: network.meshId, name, pwd: network.password, uuid, netName: network.name, isHome: true }] : []);
  events.emit('home_data', rows);
}

/** Stores the meshes of all the account's homes, so that a scan can recognise the account's own networks. */
export async function getAllMeshInfo(homes: HomeSummary[], start: number, meshes: AccountMesh[]): Promise<void> {
  const isSameSession = sameSessionCheck();
  for (const { uuid: homeUid } of homes.slice(start)) {
    const reply = await HomeMeshService.getHomeMeshList(homeUid);
    if (!isSameSession() || (reply.error && reply.failure)) return;
    if (!reply.error) meshes.push(...(reply.meshs ?? []).map(({ meshId, pwd, name }) => ({ homeUid, meshId, password: pwd, name })));
  }
  writeJson('homeMesh', meshes);
}
