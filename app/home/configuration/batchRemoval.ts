import { deleteDevice as httpDeleteDevice } from '../../cloud/HttpUtil/home';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { readEntry } from '../../commands/homeKitDevices';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { withProgress } from '../../core/feedback';
import { LoadingKind } from '../../core/LoadingKind';
import { senderAddress } from '../../mesh/control/sender';
import type { Sending } from '../../mesh/control/sendToAll';
import { QxBleApi } from '../../mesh/QxBleApi';
import { cachedCloudUnits } from '../data/cloudUnits';
import { inTurn } from '../data/inTurn';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { removeFromHomeKit } from '../deletions/cleanUp';
import { deleteAllDevice } from './configurationDevices';
import { letStay, stopAwaiting } from './deviceRemoval';
import { cleanScenes, dealWith, note } from './unfinishedRemovals';

interface Device {
  controlId: string;
  index: number;
}

/** For fewer devices than the first number: how many the bridge removes at a time, and how long the last of them may still report. */
const paces: readonly [below: number, size: number, reportsMs: number][] = [[50, 4, 10_000], [100, 8, 15_000], [150, 16, 22_000], [Infinity, 32, 40_000]];

const MOST_FOR_ONE_MS = 10_000;

/**
 * Removes many devices from the mesh. Until the last has answered, the home tab ignores new device lists, which would still
 * contain devices that are being removed. Devices that don't answer stay; if one confirms later, its records are deleted then.
 */
export function removeFromMesh(devices: readonly Device[]): Sending<Device> {
  const home = AppGlobals.UUID;
  const [, size, reportsMs] = paces.find(([below]) => devices.length < below)!;
  /** Those that were asked and have not left. */
  const present = new Set<string>();
  return {
    times: 1,
    waitMs: 5000,
    firstMs: MOST_FOR_ONE_MS,
    listen(take) {
      AppGlobals.DELETE_ALL_TIME = reportsMs;
      AppGlobals.LOADING_TYPE = LoadingKind.DELETE_MANY;
      QxBleApi.removeDevice(devices.map(({ controlId }) => controlId));
      const deaf = events.on('delete_all_device', reply => take(senderAddress(reply), reply.status === 0));
      return () => {
        deaf();
        Object.assign(AppGlobals, {
          LOADING_TYPE: LoadingKind.NONE, DELETE_BTADDR: '', DELETE_ALL_BTADDR: AppGlobals.DELETE_ALL_BTADDR.filter(address => !present.has(address)),
        } satisfies Partial<typeof AppGlobals>);
        if (AppGlobals.UUID === home) present.forEach(letStay);
        present.clear();
      };
    },
    send({ controlId }) {
      present.add(controlId);
      stopAwaiting(controlId);
      deleteAllDevice(controlId, size);
    },
    onAnswer({ controlId }, isAccepted) {
      if (isAccepted) present.delete(controlId);
    },
  };
}

/** Deletes the records of devices and all their units, and then their scene items. Resolves with the server's error message, if any. */
export async function deleteDeviceRecords(addresses: readonly string[]): Promise<string | undefined> {
  const home = AppGlobals.UUID;
  const removals = addresses.map(bdAddr => ({ bdAddr }));
  note(home, ...removals);
  const known = cachedCloudUnits()?.ofDevice;
  const deviceUnits = addresses.flatMap(bdAddr => (known?.get(bdAddr) ?? [{ unit: 0 }]).map(({ unit }) => ({ bdAddr, unit })));
  const { error } = await dealWith(home, removals, () => withProgress(DeviceUnitService.deleteDeviceUnits({ deviceUnits })));
  if (error) return error;
  if (AppGlobals.UUID === home) {
    void inTurn(addresses, httpDeleteDevice);
    SaveLocalUtil.deleteDevice(...addresses);
    removeFromHomeKit(entry => addresses.includes(String(readEntry(entry)?.controlId)));
    events.emit('sync_server_data', 1);
  }
  void dealWith(home, removals, () => cleanScenes(home, ...removals));
  return undefined;
}
