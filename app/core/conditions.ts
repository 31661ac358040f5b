import { AppGlobals } from './AppGlobals';
import { HomeKitModel } from './homeKitModel';

/** The state of the app, for checks before an action. */

/** Values of `LOGIN_STATUS`. */
export const LoginStatus = { LOGGED_OUT: 0, WITHOUT_ACCOUNT: 1, LOGGED_IN: 2 } as const;

/** Value of `UUID` in the virtual experience. */
export const DEMO_HOME_UID = '1111';

/** The virtual experience: nothing reaches a mesh or a server. */
export const isDemo = (): boolean => AppGlobals.MESH_DEMO === 1;

/** The user joined with a share code, and has no records on the server. */
export const isVisitor = (): boolean => AppGlobals.AUTHORITY === AppGlobals.VISITER;

/** The home has a gateway that runs scenes. */
export const hasGateway = (): boolean => !isDemo() && (AppGlobals.HOMEKIT_IP !== '' || AppGlobals.HOMEKIT_BTADDR !== '');

/** A service provider, who looks after the homes of others. */
export const isProvider = (kind: unknown = AppGlobals.AUTHORITY): boolean => AppGlobals.PROVIDER.includes(String(kind));

export const isLoggedIn = (): boolean => AppGlobals.LOGIN_STATUS === LoginStatus.LOGGED_IN;

export const isWithoutAccount = (): boolean => AppGlobals.LOGIN_STATUS === LoginStatus.WITHOUT_ACCOUNT;

/** The user is logged in, and in a real home of the account. */
export const isMember = (): boolean => isLoggedIn() && !isVisitor() && !isDemo() && !HomeKitModel.IS_HOME_KIT_MODEL;

/** To be called before a request. The returned function is false once the user has switched to another home or mesh. */
export function sameMeshCheck(): () => boolean {
  const { UUID, MESH_ID } = AppGlobals;
  return () => AppGlobals.UUID === UUID && AppGlobals.MESH_ID === MESH_ID;
}

/** Like `sameMeshCheck`, for requests about the whole home: switching between its meshes doesn't matter. */
export function sameHomeCheck(): () => boolean {
  const { UUID } = AppGlobals;
  return () => AppGlobals.UUID === UUID;
}

export const isAddingAll = (): boolean => AppGlobals.ADD_ALL_ROOM_ID !== -1;

/** True if the work that was announced last is of one of these kinds. */
export const isBusyWith = (...kinds: number[]): boolean => kinds.includes(AppGlobals.LOADING_TYPE);
