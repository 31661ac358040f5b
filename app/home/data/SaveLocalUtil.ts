import { AppGlobals } from '../../core/AppGlobals';
import { fromStored, homeKey } from '../../core/ConfigStore';
import { editHome, editUnits, readHome, unitKey, writeHome } from '../../core/homeDocuments';
import type { DeviceRecord, DeviceUnit, GroupRecord, SceneRecord } from '../../core/types/cloud';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { keyOfUnit } from '../../mesh/devices/unitIndex';
import { changeUnits, removeUnits } from '../../mesh/devices/units';
import { newBatteryDevices } from './pendingList';

/** Ids may be held as decimal text. */
type Id = number | string;

const isSame = (one: Id | undefined, other: Id | undefined): boolean => String(one) === String(other);

const isUnit = (address: string, unit: Id) => (record: DeviceUnit): boolean => record.bdAddr === address && isSame(record.unit, unit);

const isGroup = (id: Id) => (group: GroupRecord): boolean => isSame(group.groupId, id);

const isScene = (id: Id) => (scene: SceneRecord): boolean => isSame(scene.sceneId, id);

function replaceOrAppend<Item>(items: Item[], isIt: (item: Item) => boolean, item: Item): void {
  const at = items.findIndex(isIt);
  if (at < 0) items.push(item);
  else items[at] = item;
}

function changeFirst<Item extends object>(items: Item[], isIt: (item: Item) => boolean, changes: Partial<Item>): void {
  const item = items.find(isIt);
  if (item) Object.assign(item, changes);
}

function changeScene({ sceneId }: Pick<SceneRecord, 'sceneId'>, changes: Partial<SceneRecord>): void {
  editHome('homeScene', ({ scenes }) => changeFirst(scenes, isScene(sceneId), changes));
}

function changeUnit(address: string, unit: Id, changes: Partial<DeviceUnit>): void {
  editUnits(({ deviceUnits }) => changeFirst(deviceUnits, isUnit(address, unit), changes));
}

function changeLiveUnit(address: string, unit: Id, changes: Partial<DeviceUnitRecord>): void {
  changeUnits(live => (live.controlId === address && isSame(live.index, unit) ? { ...live, ...changes } : live));
}

/** Cached, as it is looked up with each reply of a climate panel. */
const visibleUnits = fromStored(() => new Set(readHome('homeDeviceUnit')?.deviceUnits.filter(({ visible }) => visible).map(unitKey)));

/**
 * Brings the current home's cached lists in line with a change that the device and the cloud have
 * accepted, so that it shows before the next download. A list that is not cached stays unknown.
 */
export const SaveLocalUtil = {
  /** Also removes the group from all units, even from those that still report it. */
  deleteGroup(groupId: Id): void {
    editHome('homeGroup', ({ groups }) => {
      const at = groups.findIndex(isGroup(groupId));
      if (at >= 0) groups.splice(at, 1);
    });
    const isOther = (id: Id) => Number(id) !== Number(groupId);
    editUnits(({ deviceUnits }) => {
      for (const unit of deviceUnits) unit.group = unit.group?.filter(isOther);
    });
    changeUnits(unit => (unit.group.every(isOther) ? unit : { ...unit, group: unit.group.filter(isOther) }));
  },

  saveGroupName(groupId: Id, name: string): void {
    editHome('homeGroup', ({ groups }) => changeFirst(groups, isGroup(groupId), { name }));
  },

  saveGroup(group: GroupRecord): void {
    editHome('homeGroup', ({ groups }) => replaceOrAppend(groups, isGroup(group.groupId), group));
  },

  /** The first room of a home begins the list. */
  saveRoom(room: GroupRecord): void {
    if (readHome('homeGroup')) SaveLocalUtil.saveGroup(room);
    else writeHome('homeGroup', { groups: [room] });
  },

  saveScene(scene: SceneRecord): void {
    editHome('homeScene', ({ scenes }) => replaceOrAppend(scenes, isScene(scene.sceneId), scene));
  },

  saveSceneItems(scene: Pick<SceneRecord, 'sceneId' | 'items'>): void {
    changeScene(scene, { items: scene.items });
  },

  /** After items were removed from the scene. */
  deleteSceneLoad(scene: SceneRecord): void {
    SaveLocalUtil.saveSceneItems(scene);
  },

  saveSceneGroupId(scene: SceneRecord): void {
    changeScene(scene, { groupId: scene.groupId });
  },

  /** Devices with all their units. */
  deleteDevice(...addresses: string[]): void {
    const gone = new Set(addresses);
    const isLeft = ({ bdAddr }: { bdAddr: string }) => !gone.has(bdAddr);
    editHome('homeDevice', document => {
      document.devices = document.devices.filter(isLeft);
    });
    editUnits(document => {
      document.deviceUnits = document.deviceUnits.filter(isLeft);
    });
    removeUnits(...addresses);
    // Otherwise the deleted device's records would be created again.
    newBatteryDevices.settle(AppGlobals.UUID, ...newBatteryDevices.read(AppGlobals.UUID).filter(({ unit }) => gone.has(unit.controlId)));
  },

  saveDevice(address: string, unit: Id, record: DeviceUnit): void {
    const saved = { ...record, group: record.group ?? [] };
    editUnits(({ deviceUnits }) => replaceOrAppend(deviceUnits, isUnit(address, unit), saved));
  },

  saveDeviceName(address: string, unit: Id, name: string): void {
    changeUnit(address, unit, { name });
  },

  saveDeviceGroups(address: string, unit: Id, group: number[]): void {
    changeUnit(address, unit, { group });
    changeLiveUnit(address, unit, { group });
  },

  /** As `saveDeviceGroups`, for many units at once. */
  saveGroupsOfUnits(units: Required<Pick<DeviceUnit, 'bdAddr' | 'unit' | 'group'>>[]): void {
    if (!units.length) return;
    const groups = new Map(units.map(unit => [unitKey(unit), unit.group]));
    editUnits(({ deviceUnits }) => {
      for (const unit of deviceUnits) unit.group = groups.get(unitKey(unit)) ?? unit.group;
    });
    changeUnits(unit => {
      const group = groups.get(keyOfUnit(unit));
      return group ? { ...unit, group } : unit;
    });
  },

  /** After a load of a wall switch was switched on or off. */
  saveSwitchLoad(address: string, unit: Id, visible: boolean, group: number[]): void {
    changeLiveUnit(address, unit, { group });
    changeUnit(address, unit, { visible, group });
  },

  /** The product is read from the first unit of a device. */
  saveDevicePid({ bdAddr, pid }: Pick<DeviceUnit, 'bdAddr' | 'pid'>): void {
    editUnits(({ deviceUnits }) => changeFirst(deviceUnits, unit => unit.bdAddr === bdAddr, { pid }));
  },

  saveDeviceInfo({ bdAddr, homeMeshUid, version }: Pick<DeviceRecord, 'bdAddr' | 'homeMeshUid' | 'version'>): void {
    editHome('homeDevice', ({ devices }) => changeFirst(devices, device => device.bdAddr === bdAddr, { homeMeshUid, version }));
  },

  saveDeviceArea({ bdAddr, homeMeshUid, meshId }: Pick<DeviceRecord, 'bdAddr' | 'homeMeshUid' | 'meshId'>): void {
    editHome('homeDevice', ({ devices }) => changeFirst(devices, device => device.bdAddr === bdAddr, { homeMeshUid, meshId }));
  },

  getDeviceUnitVisible(address: string, unit: Id): boolean {
    return visibleUnits(homeKey(AppGlobals.UUID, 'homeDeviceUnit')).has(unitKey({ bdAddr: address, unit: Number(unit) }));
  },

  setDeviceUnitVisible(address: string, unit: Id, visible: boolean): void {
    changeUnit(address, unit, { visible });
  },

  deleteHomeAirSystem(systemType: string): void {
    editHome('homeAirSystem', document => {
      document.airSystems = document.airSystems.filter(system => system.systemType !== systemType);
    });
  },
};
