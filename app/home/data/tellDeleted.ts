import { events } from '../../core/events';
import type { DeviceRecord } from '../../core/types/cloud';
import { PingUtil } from '../../mesh/road/PingUtil';
import { SaveLocalUtil } from './SaveLocalUtil';

type Devices = readonly Pick<DeviceRecord, 'bdAddr'>[];

/**
 * The server has no more of these devices: somebody else has deleted them. Only phones that are in the mesh at that
 * moment hear the device itself say that it leaves, and the mesh may take it for reachable until the next ping.
 */
export function tellDeleted(before: Devices, now: Devices): void {
  // A light that was made another product is there all the time, while this phone makes its records anew.
  const remade = PingUtil.CHANGE_PID_MAC.flatMap(({ btAddr, remaking }) => (remaking ? btAddr : []));
  const present = new Set([...now.map(({ bdAddr }) => bdAddr), ...remade]);
  const deleted = before.map(({ bdAddr }) => bdAddr).filter(address => !present.has(address));
  if (deleted.length) SaveLocalUtil.deleteDevice(...deleted);
  for (const address of deleted) events.emit('delete_device', address);
}
