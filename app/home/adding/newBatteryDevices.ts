import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { readHome } from '../../core/homeDocuments';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import type { NewBatteryDevice } from '../../core/types/home';
import { cachedCloudUnits, recordOfUnit } from '../data/cloudUnits';
import { inTurn } from '../data/inTurn';
import { newBatteryDevices } from '../data/pendingList';
import { baseRoom, kindOfRoom, roomKindOf } from '../lists/roomLists';
import { registerNewDevice, type Registration, type WantedRoom } from './registration';

const { read, note, settle } = newBatteryDevices;

/** Addresses of devices added since the app was started. The user is still handling them. */
const addedThisSession = new Set<string>();

export const unnamedPlace = ({ apperanceType }: DeviceUnitRecord): WantedRoom => ({ groupId: baseRoom(roomKindOf(apperanceType)), name: '' });

export function noteBatteryDevice(unit: DeviceUnitRecord, name = unit.name, room = unnamedPlace(unit)): NewBatteryDevice {
  const device = { unit, name, room };
  addedThisSession.add(unit.controlId);
  note(AppGlobals.UUID, device);
  return device;
}

export async function registerBatteryDevice(unit: DeviceUnitRecord, name: string, room: WantedRoom): Promise<Registration> {
  const home = AppGlobals.UUID;
  const isSameMesh = sameMeshCheck();
  const device = noteBatteryDevice(unit, name, room);
  const registration = await registerNewDevice([unit], name, room);
  if (isSameMesh() && !registration.isIncomplete) settle(home, device);
  return registration;
}

/** Looks for the new room by name, as it may have been created before the app was closed. */
function placeOf({ unit, room: { groupId, name } }: NewBatteryDevice): WantedRoom {
  const kind = roomKindOf(unit.apperanceType);
  const id = groupId ?? readHome('homeGroup')?.groups.find(group => group.name === name && kindOfRoom(Number(group.groupId)) === kind)?.groupId;
  return id === undefined ? { name } : { groupId: Number(id), name };
}

/** Finishes interrupted registrations of battery devices. Call this when the mesh reports its devices, as after each start. */
export async function finishBatteryDevices(): Promise<void> {
  const home = AppGlobals.UUID;
  const known = cachedCloudUnits()?.ofDevice;
  const isOpen = ({ unit: { controlId, meshId } }: NewBatteryDevice) => !addedThisSession.has(controlId) && String(AppGlobals.MESH_ID) === meshId;
  const left = known ? read(home).filter(isOpen) : [];
  await inTurn(left, async device => {
    const { unit, name } = device;
    if (addedThisSession.has(unit.controlId)) return;
    if (recordOfUnit(known!.get(unit.controlId), unit.index)?.group?.length) return settle(home, device);
    await registerBatteryDevice(unit, name, placeOf(device));
    if (AppGlobals.UUID === home) events.emit('sync_server_data', 1);
  });
}
