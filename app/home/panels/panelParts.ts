import { AppGlobals, type FirmwareVersion } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import type { DeviceUnit } from '../../core/types/cloud';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { getApperance } from '../../mesh/devices/products';
import { cachedCloudUnits } from '../data/cloudUnits';

/** A load of a panel, its sensor, or the panel itself. */
export type PanelPart = Pick<DeviceUnit, 'unit' | 'name' | 'appearanceType' | 'visible' | 'group'>;

/** Undefined while the parts aren't loaded. */
export function panelParts(btAddr: string): readonly PanelPart[] | undefined {
  if (isDemo()) {
    return openLocalMesh()?.mesh.devices.filter(device => device.btAddr === btAddr).map(({ index: unit, name, apperanceType: appearanceType, isLoad, group }) => (
      { unit, name, appearanceType, visible: !isLoad, group }
    ));
  }
  if (isVisitor()) {
    return AppGlobals.ALL_DEVICES_UNITS.filter(({ controlId }) => controlId === btAddr).map(({ index: unit, apperanceType: appearanceType, group }) => (
      { unit, name: isPanelItself({ appearanceType }) ? '' : btAddr, appearanceType, visible: true, group }
    ));
  }
  return cachedCloudUnits()?.ofDevice.get(btAddr);
}

export const isPanelItself = ({ appearanceType }: Pick<PanelPart, 'appearanceType'>): boolean => appearanceType === AppGlobals.SWITCH_TYPE;
export const isLoad = ({ appearanceType }: Pick<PanelPart, 'appearanceType'>): boolean => appearanceType === AppGlobals.LIGHT_TYPE;

/** Unit numbers of the sensors in panels that can also be a sensor. */
export const SENSOR_UNITS = [2, 3];

/** For panels that can be a switch or a sensor: true if the product is the sensor. */
export const isSensorProduct = (pid: number, cid: number): boolean => getApperance(cid, pid) === AppGlobals.APPEARANCE_GENERIC_SENSOR;

/** The light room among a unit's groups; 0 for none. */
export const lightRoomOf = (groups: readonly number[] = []): number => groups.find(id => id > 0 && id < AppGlobals.LIGHT_GROUP_NUM) ?? 0;

/** All lights, and those of the room if there is one. */
export const roomGroups = (roomId: number): number[] => (roomId ? [0, roomId] : [0]);

/** The user's choices for the panel. */
export interface Plan {
  pid: number;
  cid: number;
  /** The product that it becomes. */
  model: number;
  /** By unit; missing where the user has not chosen. */
  hidden: Readonly<Record<number, boolean>>;
}

/** Four zeros are the whole day. */
export interface BacklightHours {
  startHour: number;
  startMinute: number;
  endHour: number;
  endMinute: number;
}

/** The user's changes to a panel. Missing fields were neither loaded nor chosen, and stay unchanged. */
export interface PanelChanges extends Plan {
  btAddr: string;
  firmware?: FirmwareVersion;
  name: string;
  isRenamed: boolean;
  /** 0 for none. */
  roomId?: number;
  /** Of the backlight, in percent. */
  level?: number;
  hours?: BacklightHours;
  /** None of its keys does anything yet. */
  isBlank: boolean;
}

/** True if no list shows the load or sensor. `part` is missing for a sensor that has never been used. */
export function isHiddenBy({ pid, cid, model, hidden }: Plan, unit: number, part: Pick<PanelPart, 'appearanceType' | 'visible'> | undefined): boolean {
  if (part && isLoad(part)) return hidden[unit] ?? !part.visible;
  // As a switch, the panel has no sensors. Once it is a sensor, they are visible.
  if (!isSensorProduct(model, cid)) return true;
  return hidden[unit] ?? (isSensorProduct(pid, cid) && !!part && !part.visible);
}
