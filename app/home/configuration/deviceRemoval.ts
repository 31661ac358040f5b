import { deleteDevice as httpDeleteDevice } from '../../cloud/HttpUtil/home';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { readEntry, unitEntry } from '../../commands/homeKitDevices';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { sensorLinkDeviceNew } from '../../commands/SensorUtil/links';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { events } from '../../core/events';
import { toastShort, withProgress } from '../../core/feedback';
import { readHome } from '../../core/homeDocuments';
import { LoadingKind } from '../../core/LoadingKind';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { Timers } from '../../core/Timers';
import { controlAddress } from '../../mesh/control/addressing';
import { getAllDevices } from '../../mesh/control/askLists';
import { StorageUtil } from '../../mesh/control/storedNames';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { productOf } from '../../mesh/devices/productOf';
import { unitsNow } from '../../mesh/devices/units';
import { MeshProfileConst } from '../../mesh/profile';
import { QxBleApi } from '../../mesh/QxBleApi';
import { unbindPanel } from '../climate/unbindPanel';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { removeFromHomeKit } from '../deletions/cleanUp';
import { deleteDeviceScene, itemFor } from '../scenes/sceneStoring';
import { dropLimit, everyLamp } from '../sensors/limits';
import { deleteDevice as meshDeleteDevice } from './configurationDevices';
import { addDeviceGroups, deleteGroup } from './configurationGroups';
import { cleanScenes, dealWith, note } from './unfinishedRemovals';

interface Removal {
  /** Called when the device has left the mesh. */
  left?: () => void;
  /** Called when the device hasn't answered in time, and stays. */
  stayed?: () => void;
  /** Shown to the user once the device is deleted. */
  message?: MessageKey;
}

/** Devices that were asked to leave, with the home that they belong to. A confirmation may come late. */
const leaving = new Map<string, Removal & { home: string }>();
let isListening = false;

/** How long the user is shown that the answer is awaited. */
const ANSWER_MS = 5000;
const answers = new Timers();

const { isHVAC, isPower, isSensor } = DeviceFunctionByPidCidUtil;

/** Deletes the links of a sensor or an air panel, also from the devices that it controls, in case it comes back. */
function unlink(address: string, { pid, cid }: ReturnType<typeof productOf>): void {
  if (isPower(pid, cid)) StorageUtil.deleteLowPowerDevice(address);
  if (isHVAC(pid, cid)) unbindPanel(address);
  if (!isSensor(pid, cid)) return;
  sensorLinkDeviceNew(address, [], SensorModeConst.SENSOR_MODE_EXIT, pid, cid, 0, 0, 0);
  dropLimit({ btAddr: address, unitIndex: 0 }, everyLamp);
}

async function deleteRecords(address: string, message: MessageKey = 'toast17'): Promise<void> {
  const home = AppGlobals.UUID;
  const product = productOf(address);
  // An earlier request may still be awaited; the event `delete_device` below must not start this again.
  stopAwaiting(address);
  note(home, { bdAddr: address });
  await dealWith(home, { bdAddr: address }, async () => {
    const reply = await withProgress(DeviceUtil.deleteDevice(address));
    if (reply.error) {
      // It may have left the mesh, but not the lists.
      getAllDevices('deviceRemoval');
      return toastShort(reply.error);
    }
    // Must come second: otherwise the newer service would no longer find the device, and refuse.
    void httpDeleteDevice(address);
    // Another home may have added the device by now.
    if (AppGlobals.UUID === home) {
      unlink(address, product);
      SaveLocalUtil.deleteDevice(address);
      events.emit('delete_device', address);
      removeFromHomeKit(entry => readEntry(entry)?.controlId === address);
    }
    toastShort(MessageCatalog.t(message));
    await cleanScenes(home, { bdAddr: address });
  });
}

/** True if this phone has asked the device to leave, and will tell the user the result. */
export const isLeaving = (address: string): boolean => leaving.get(address)?.home === AppGlobals.UUID;

/** Call this if the device's answer is handled elsewhere. */
export function stopAwaiting(address: string): void {
  leaving.delete(address);
  answers.cancel(address);
}

/** Deletes the device's records once it confirms that it has left, however late. */
function awaitLeaving(address: string, removal: Removal = {}): void {
  leaving.set(address, { ...removal, home: AppGlobals.UUID });
  if (isListening) return;
  isListening = true;
  events.on('delete_device', address => {
    const removal = leaving.get(address);
    stopAwaiting(address);
    if (removal?.home !== AppGlobals.UUID) return;
    removal.left?.();
    void deleteRecords(address, removal.message);
  });
}

/** Keeps a device that hasn't answered. The bridge has removed it from its list, and adds it again after any reply: hence the ping. */
export function letStay(address: string): void {
  awaitLeaving(address, leaving.get(address));
  QxBleApi.pingDelay(controlAddress(address), MeshProfileConst.PING_TYPE_SHORT, 0);
}

function giveUp(address: string): void {
  // While this is set, the phone doesn't switch its transport, and attributes answers from unknown senders to this device.
  if (AppGlobals.DELETE_BTADDR === address) AppGlobals.DELETE_BTADDR = '';
  if (!isLeaving(address)) return;
  leaving.get(address)?.stayed?.();
  letStay(address);
}

function removeDemoDevice(address: string): void {
  const opened = openLocalMesh();
  if (opened) {
    const { mesh } = opened;
    const isOther = ({ controlId }: { controlId?: unknown }) => controlId !== address;
    mesh.devices = mesh.devices.filter(({ btAddr }) => btAddr !== address);
    mesh.quick = mesh.quick.filter(isOther);
    for (const scene of mesh.scene) if (scene.item) scene.item = scene.item.filter(isOther);
    opened.save();
  }
  toastShort(MessageCatalog.t('toast17'));
  getAllDevices('removeDevice');
  events.emit('delete_device', address);
}

/**
 * Deletes a device with all its units. One that can answer keeps its records until it has confirmed
 * that it left the mesh: if it refuses or doesn't answer, its name, room and scenes are still there.
 */
export function removeDevice(address: string, isOnline: boolean, removal: Removal = {}): void {
  if (isDemo()) return removeDemoDevice(address);
  if (!isOnline) return void deleteRecords(address, removal.message);
  const { pid, cid } = productOf(address);
  if (!isPower(pid, cid)) {
    awaitLeaving(address, removal);
    events.emit('loading', LoadingKind.DELETE);
    answers.after(address, ANSWER_MS, () => giveUp(address));
    return meshDeleteDevice(address);
  }
  meshDeleteDevice(address);
  // It may be asleep again, and the phone must not wait for it.
  AppGlobals.DELETE_BTADDR = '';
  void deleteRecords(address);
}

/** Hides a load of a wall switch, and removes it from its rooms and scenes. Resolves with the server's error message, if any. */
export async function hideSwitchLoad(address: string, unit: number): Promise<string | undefined> {
  const home = AppGlobals.UUID;
  const reply = await withProgress(DeviceUnitService.updateDeviceUnit(address, unit, { visible: false }));
  if (reply.error) return reply.error;
  if (AppGlobals.UUID !== home) return undefined;
  const groups = unitsNow().unit(address, unit)?.group ?? [];
  for (const { sceneId, items = [] } of readHome('homeScene')?.scenes ?? []) {
    if (itemFor(items, address, unit, groups)) deleteDeviceScene(address, sceneId, unit);
  }
  addDeviceGroups(address, unit, []);
  SaveLocalUtil.saveSwitchLoad(address, unit, false, []);
  removeFromHomeKit(entry => entry === unitEntry(address, unit));
  void DeviceUnitService.updateDeviceUnitGroups(address, unit, []);
  void cleanScenes(home, { bdAddr: address, unit });
  return undefined;
}

/** `deleteGroup` shows the user the result. Only a group that was really deleted is removed from the scenes. */
export async function removeGroup(groupId: number): Promise<void> {
  const home = AppGlobals.UUID;
  await deleteGroup(groupId);
  const groups = readHome('homeGroup', home)?.groups;
  if (groups && !groups.some(group => Number(group.groupId) === groupId)) await cleanScenes(home, { groupId });
}
