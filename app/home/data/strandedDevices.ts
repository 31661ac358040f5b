import { AppGlobals } from '../../core/AppGlobals';
import type { StrandedDevice } from '../../core/types/home';
import { resetDevices } from '../../mesh/control/deviceOperations';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { isOnCloud } from '../../mesh/road/road';
import { openWork } from './openWork';

/**
 * New devices that the phone has taken into a mesh which only it opens. Should it leave them there, nobody finds them
 * again: they are called out of it as soon as the phone is back in the home.
 */
const { read, note, settle } = openWork('strandedDevices', ({ bdAddr }) => bdAddr);

/** Later somebody may have reset it by hand and given it to another home. */
const LATEST_MS = 24 * 3_600_000;

/** The phone is with them. */
const inHand = new Set<string>();

export function noteStranded(device: StrandedDevice): void {
  inHand.add(device.bdAddr);
  note(AppGlobals.UUID, { ...device, since: Date.now() });
}

/** It has left that mesh, or others can open it. */
export const settleStranded = (home: string, bdAddr: string): void => settle(home, { bdAddr });

/** Whoever was with it is so no longer. */
export const leaveStranded = (bdAddr: string): void => void inHand.delete(bdAddr);

/** To be called with a list of all devices of the home's mesh: one that is among them has come by itself, or lives. */
export function callStranded(): void {
  const home = AppGlobals.UUID;
  const left = read(home).filter(({ bdAddr }) => !inHand.has(bdAddr));
  if (!left.length || isOnCloud() || RemoteUtil.BLE_MANAGER_STATE === 'off') return;
  const isGone = (address?: string): address is string => !!address && !AppGlobals.ALL_DEVICES.some(({ btAddrStr }) => btAddrStr === address);
  // The server may have taken the mesh, and only its answer was lost.
  const stranded = left.filter(({ since = 0, meshId: own }) => Date.now() - since < LATEST_MS && (!own || !AppGlobals.HOME_MESH_LIST.some(({ meshId }) => String(meshId) === own)));
  resetDevices(...stranded.flatMap(({ bdAddr, movedTo }) => [bdAddr, movedTo].filter(isGone)));
  settle(home, ...left);
}
