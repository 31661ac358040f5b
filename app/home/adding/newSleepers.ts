import { AppGlobals } from '../../core/AppGlobals';
import { stillHere } from '../../core/conditions';
import { events } from '../../core/events';
import { readHome } from '../../core/homeDocuments';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import type { NewSleeper } from '../../core/types/home';
import { cachedCloudUnits, recordOfUnit } from '../data/cloudUnits';
import { inTurn } from '../data/inTurn';
import { newSleepers } from '../data/openWork';
import { baseRoom, kindOfRoom, roomKindOf } from '../lists/roomLists';
import { registerNewDevice, type Registration, type WantedRoom } from './registration';

const { read, note, settle } = newSleepers;

/** Addresses of devices added since the app was started. The user is still handling them. */
const inHand = new Set<string>();

export const unnamedPlace = ({ apperanceType }: DeviceUnitRecord): WantedRoom => ({ groupId: baseRoom(roomKindOf(apperanceType)), name: '' });

export function noteSleeper(unit: DeviceUnitRecord, name = unit.name, room = unnamedPlace(unit)): NewSleeper {
  const sleeper = { unit, name, room };
  inHand.add(unit.controlId);
  note(AppGlobals.UUID, sleeper);
  return sleeper;
}

export async function registerSleeper(unit: DeviceUnitRecord, name: string, room: WantedRoom): Promise<Registration> {
  const home = AppGlobals.UUID;
  const isHere = stillHere();
  const sleeper = noteSleeper(unit, name, room);
  const registration = await registerNewDevice([unit], name, room);
  if (isHere() && !registration.isIncomplete) settle(home, sleeper);
  return registration;
}

/** Looks for the new room by name, as it may have been created before the app was closed. */
function placeOf({ unit, room: { groupId, name } }: NewSleeper): WantedRoom {
  const kind = roomKindOf(unit.apperanceType);
  const id = groupId ?? readHome('homeGroup')?.groups.find(group => group.name === name && kindOfRoom(Number(group.groupId)) === kind)?.groupId;
  return id === undefined ? { name } : { groupId: Number(id), name };
}

/** Finishes interrupted registrations of battery devices. Call this when the mesh reports its devices, as after each start. */
export async function finishSleepers(): Promise<void> {
  const home = AppGlobals.UUID;
  const known = cachedCloudUnits()?.ofDevice;
  const isOpen = ({ unit: { controlId, meshId } }: NewSleeper) => !inHand.has(controlId) && String(AppGlobals.MESH_ID) === meshId;
  const left = known ? read(home).filter(isOpen) : [];
  await inTurn(left, async sleeper => {
    const { unit, name } = sleeper;
    if (inHand.has(unit.controlId)) return;
    if (recordOfUnit(known!.get(unit.controlId), unit.index)?.group?.length) return settle(home, sleeper);
    await registerSleeper(unit, name, placeOf(sleeper));
    if (AppGlobals.UUID === home) events.emit('sync_server_data', 1);
  });
}
