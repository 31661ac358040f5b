import { events } from '../../core/events';
import type { DeviceRecord } from '../../core/types/cloud';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { SaveLocalUtil } from './SaveLocalUtil';

type Devices = readonly Pick<DeviceRecord, 'bdAddr'>[];

/**
 * Removes devices that the server no longer has, as someone else has deleted them. Only phones that are in the mesh at that
 * moment receive the device's own notice, and the mesh may list it as reachable until the next ping.
 */
export function removeDeletedDevices(before: Devices, now: Devices): void {
  // A light that was changed to another product still exists, while this phone creates its records again.
  const remade = PingUtil.CHANGE_PID_MAC.flatMap(({ btAddr, remaking }) => (remaking ? btAddr : []));
  const present = new Set([...now.map(({ bdAddr }) => bdAddr), ...remade]);
  const deleted = before.map(({ bdAddr }) => bdAddr).filter(address => !present.has(address));
  if (deleted.length) SaveLocalUtil.deleteDevice(...deleted);
  for (const address of deleted) events.emit('delete_device', address);
}
