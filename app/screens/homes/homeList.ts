import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';

/** A mesh as lists of homes hand it on. `uuid` and `name` are its home's. */
export interface HomeListMesh {
  meshId: string;
  pwd: string;
  uid: string;
  meshName: string;
  uuid: string;
  name: string;
}

export interface HomeListRow {
  uuid: string;
  name: string;
  meshs: HomeListMesh[];
}

export const meshOf = ({ meshId, pwd, uid, meshName }: HomeListMesh): HomeMesh => ({ meshId, pwd, uid, name: meshName });

/** The account's homes, in their order. `uid` is empty, as the server only sends it in each home's own list. */
export const accountHomes = (): HomeListRow[] => AppGlobals.HOME_LIST.map(({ uuid, name, homes }) => ({
  uuid, name, meshs: homes.map(({ meshId, password, name: meshName }) => ({ meshId: String(meshId), pwd: password, uid: '', meshName, uuid, name })),
}));
