import { AppGlobals } from '../../core/AppGlobals';
import type { LocalDevice, LocalMesh } from '../../core/types/localHome';
import { getAllDevices } from '../control/askLists';
import { openLocalMesh } from './localMesh';

/** A change made to the demo home; `level` is in percent. */
export interface DemoChange {
  onOff?: boolean;
  level?: number;
  temperature?: number;
  deltaUv?: number;
  hue?: number;
  saturation?: number;
}

/** The level that a demo device shows after it was only switched on or off. */
export const demoSwitch = (onOff: boolean): DemoChange => ({ onOff, level: onOff ? 30 : 0 });

/** `isPublished`: publish the lists of devices, groups and rooms again. */
export function editMesh(edit: (mesh: LocalMesh) => void, isPublished: boolean): void {
  const home = openLocalMesh();
  if (!home) return;
  edit(home.mesh);
  home.save();
  if (isPublished) getAllDevices('demoControl');
}

function changeDevice(device: LocalDevice, change: DemoChange): void {
  Object.assign(device, change);
  const { QX_PROFILE_FUNCTION_ID_CTL: white, QX_PROFILE_FUNCTION_ID_HSL: colour } = AppGlobals;
  if (change.hue !== undefined) device.functionId = colour;
  else if (change.temperature !== undefined) device.functionId = white;
}

/** `index` may be `UNIT_MASK_ALL`, for all units of the device. */
export function editDemoUnit(btAddr: string, index: number, change: DemoChange, isPublished: boolean): void {
  editMesh(({ devices }) => {
    const isMeant = (unit: number) => index === AppGlobals.UNIT_MASK_ALL || unit === index;
    for (const device of devices) if (device.btAddr === btAddr && isMeant(device.index)) changeDevice(device, change);
  }, isPublished);
}

/** Edits the group's members, and with `hasOwnState` the group's own record. */
export function editDemoGroup(groupId: number, change: DemoChange, hasOwnState: boolean, isPublished: boolean): void {
  editMesh(({ devices, groups }) => {
    const record = hasOwnState && groups.find(group => group.groupId === groupId);
    if (record) Object.assign(record, change);
    for (const device of devices) if (device.group.includes(groupId)) changeDevice(device, change);
  }, isPublished);
}
