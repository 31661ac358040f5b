import { AppGlobals } from '../../core/AppGlobals';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';

/** What the listeners of the hub ask before they act. */

export const isDemo = (): boolean => AppGlobals.MESH_DEMO === 1;

export const isVisitor = (): boolean => AppGlobals.AUTHORITY === AppGlobals.VISITER;

export const isProvider = (): boolean => AppGlobals.PROVIDER.includes(String(AppGlobals.AUTHORITY));

/** With an account and in a real home of it. */
export const isMember = (): boolean => AppGlobals.LOGIN_STATUS === 2 && !isVisitor() && !isDemo();

/** The phone's own link is the road to the mesh. */
export const isOnBluetooth = (): boolean => RemoteUtil.IS_CONNECT_BY_BLE && RemoteUtil.SET_DATA_TRANSMIT_BY_BLE;

export const isAddingAll = (): boolean => AppGlobals.ADD_ALL_ROOM_ID !== -1;

/** One of these kinds of work was announced last. */
export const isBusyWith = (...kinds: number[]): boolean => kinds.includes(AppGlobals.LOADING_TYPE);
