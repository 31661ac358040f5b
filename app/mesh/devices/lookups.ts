import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import { events } from '../../core/events';
import { refuse } from '../../core/guards';
import { log } from '../../core/log';
import type { BridgeDevice } from '../../core/types/mesh';

function device(btAddr: string): BridgeDevice | undefined {
  return AppGlobals.ALL_DEVICES.find(({ btAddrStr }) => btAddrStr === btAddr);
}

/** Addresses of all devices in the mesh. */
export const listedDevices = (): Set<string> => new Set(AppGlobals.ALL_DEVICES.map(({ btAddrStr }) => btAddrStr));

/** The device's virtual address; empty when the mesh has no such device. */
export function getvAddr(btAddr: string): number[] {
  log('MeshUtilgetvAddr:', btAddr);
  return device(btAddr)?.vAddr ?? [];
}

/** The Bluetooth address for a virtual address, whose bytes may be signed; empty when the mesh has no such device. */
export function getBtAddr(vAddr: readonly number[]): string {
  log('MeshUtilgetBtAddr:', vAddr);
  const owner = AppGlobals.ALL_DEVICES.find(({ vAddr: own }) =>
    own.length === vAddr.length && vAddr.every((byte, i) => (byte & 0xff) === (own[i] & 0xff)));
  return owner?.btAddrStr ?? '';
}

export function getRssi(btAddr: string): unknown[] {
  log('MeshUtilgetRssi:', btAddr);
  return device(btAddr)?.child_rssi_list ?? [];
}

/** For changes that the app makes by itself. Lamps and gateways don't check roles, so nothing is allowed until the user's role is known. */
export const mayEdit = (): boolean => AppGlobals.AUTHORITY !== AppGlobals.USER && AppGlobals.AUTHORITY !== AppGlobals.OTHER && !isVisitor();

/** Check this before an administrator's action. If refused, a dialog tells the user whom to ask. */
export function authorityAdminOrUser(): boolean {
  log('MeshUtilauthorityAdminOrUser:', AppGlobals.AUTHORITY);
  if (!mayEdit()) events.emit('show_modal_tips', 0);
  return mayEdit();
}

/** Check this before sending something to a device. If it is out of reach, an error message says so. */
export function requireReachable(btAddr: string): boolean {
  return isDemo() || !!device(btAddr) || refuse('toast21');
}
