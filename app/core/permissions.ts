import { isAndroid } from '../platform/os';
import { requestPermissions, systemVersion } from '../platform/permissions';
import { ConfigStore, isUnset } from './ConfigStore';
import { events } from './events';
import { logError } from './log';
import type { AppKey } from './storedKeys';

const READ = 'android.permission.READ_EXTERNAL_STORAGE';
const WRITE = 'android.permission.WRITE_EXTERNAL_STORAGE';
const CAMERA = 'android.permission.CAMERA';
const BLUETOOTH = 'android.permission.BLUETOOTH';
const BLUETOOTH_SCAN = 'android.permission.BLUETOOTH_SCAN';
const BLUETOOTH_ADVERTISE = 'android.permission.BLUETOOTH_ADVERTISE';
const BLUETOOTH_CONNECT = 'android.permission.BLUETOOTH_CONNECT';
const COARSE = 'android.permission.ACCESS_COARSE_LOCATION';
const FINE = 'android.permission.ACCESS_FINE_LOCATION';

/** Requests permissions. Resolves with a function that checks if any of the given names was granted; a failed request grants none. */
async function ask(...names: string[]): Promise<(...wanted: string[]) => boolean> {
  try {
    const granted = await requestPermissions(names);
    return (...wanted) => wanted.some(name => granted.has(name));
  } catch (error) {
    logError('permissions', error);
    return () => false;
  }
}

/** A grant is stored for good; a refusal stores nothing, so the next action that needs it asks again. */
const store = (flag: AppKey) => ConfigStore.putValue(flag, '1');

/** Android's run-time permissions. On iOS callers request none, as the system asks at the first use. */
export const RequestPermissionUtil = {
  REQUEST_PERMISSION: true,

  /** Everything that the app needs, in one question. */
  async requestPermission(): Promise<void> {
    events.emit('requst_permission', 1);
    const names = [READ, WRITE];
    if (systemVersion >= 23) names.push(CAMERA);
    if (systemVersion >= 31) names.push(BLUETOOTH_SCAN, BLUETOOTH_ADVERTISE, BLUETOOTH_CONNECT);
    else if (systemVersion >= 23) names.push(BLUETOOTH);
    const isGranted = await ask(...names, COARSE, FINE);

    if (isGranted(COARSE, FINE, BLUETOOTH_SCAN)) {
      // Without the right to scan, Android 13 finds no device, wherever the phone may be located.
      const canScan = systemVersion < 33 || isGranted(BLUETOOTH_SCAN);
      if (canScan) store('location');
      RequestPermissionUtil.REQUEST_PERMISSION = canScan;
    }
    if (isGranted(WRITE, READ)) store('readWrite');
  },

  async requestLocationPermission(): Promise<void> {
    const isGranted = await ask(COARSE, FINE);
    if (isGranted(COARSE, FINE)) store('location');
  },

  async requestWriteCameraPermission(): Promise<void> {
    const isGranted = await ask(WRITE, READ, CAMERA);
    if (isGranted(WRITE, READ)) store('readWrite');
    if (isGranted(CAMERA)) store('camera');
  },

  // One after the other, until one is refused.

  async requestReadPermission(): Promise<void> {
    if (!(await ask(READ))(READ)) return;
    store('read');
    await RequestPermissionUtil.requestCoarseLocationPermission();
  },

  async requestCoarseLocationPermission(): Promise<void> {
    if (!(await ask(COARSE))(COARSE)) return;
    store('coarseLocation');
    await RequestPermissionUtil.requestFineLocationPermission();
  },

  async requestFineLocationPermission(): Promise<void> {
    if (!(await ask(FINE))(FINE)) return;
    store('fineLocation');
    await RequestPermissionUtil.requestCameraPermission();
  },

  async requestCameraPermission(): Promise<void> {
    if (!(await ask(CAMERA))(CAMERA)) return;
    store('camera');
    RequestPermissionUtil.REQUEST_PERMISSION = true;
  },
};

/** Without them Android finds no mesh. */
export const lacksPermissions = (): boolean => isAndroid && (['readWrite', 'location'] as const).some(flag => isUnset(ConfigStore.getValue(flag)));

/** True if something was missing, which the user is now asked for. */
export function askMissingPermissions(): boolean {
  if (!lacksPermissions()) return false;
  RequestPermissionUtil.REQUEST_PERMISSION = false;
  void RequestPermissionUtil.requestPermission();
  return true;
}
