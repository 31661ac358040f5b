import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { readJson, storedText } from '../../../core/ConfigStore';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { AccountMesh } from '../../../core/types/home';
import type { BridgeEvents } from '../../../mesh/QxBleApi';

export interface Network {
  meshId: string;
  name: string;
  /** Only for a mesh in a home of the account. */
  saved?: { password: string; home: string };
}

/** A scan leaves out leading zeros. */
const isSame = (one: string | number, other: string | number) => Number(one) === Number(other);

/** The networks that were stored at the start, preceded by those of homes and areas that were created since. */
function accountMeshes(): readonly AccountMesh[] {
  const noted = readJson('homeMesh');
  return noted ? [...AppGlobals.HOME_LIST.flatMap(({ uuid: homeUid, homes }) => homes.map(mesh => ({ ...mesh, homeUid }))), ...noted] : [];
}

/** Those of the account's homes come first. */
export function nearbyNetworks(found: BridgeEvents['onHomeidFound'], saved = accountMeshes()): Network[] {
  const networks = found.map(({ homeid, name }): Network => {
    const own = saved.find(({ meshId }) => isSame(meshId, homeid));
    const home = AppGlobals.HOME_LIST.find(({ uuid }) => uuid === own?.homeUid)?.name ?? '';
    if (own) return { meshId: String(own.meshId), name: own.name, saved: { password: own.password, home } };
    return { meshId: String(homeid), name: name && name !== 'null' ? name : `${MessageCatalog.t('net_work')}${homeid}` };
  });
  return [...networks.filter(({ saved: own }) => own), ...networks.filter(({ saved: own }) => !own)];
}

export interface ConnectedNetwork {
  /** Name of the home. */
  name: string;
  netId: string;
  homeUid: string;
  password: string;
}

/** The network that the phone is in, if it belongs to a home of the account. */
export function connectedNetwork(): ConnectedNetwork | undefined {
  const using = storedText('using');
  if (isDemo() || AppGlobals.JOIN_MESH !== 1 || !using) return undefined;
  return AppGlobals.HOME_LIST
    .flatMap(({ uuid, name, homes }) => homes.map(({ meshId, password }) => ({ name, netId: String(meshId), homeUid: uuid, password })))
    .findLast(({ netId }) => netId === using);
}
