import { AppGlobals } from '../../core/AppGlobals';
import { readJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import type { QuickGroupTile, QuickOperationItem, QuickUnitTile } from '../../core/types/home';
import type { LocalMesh, LocalQuick } from '../../core/types/localHome';
import type { UnitView } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { addSceneTile } from './QuickSceneUtil/sceneTiles';
import { addTile, airTile, airTiles, groupState, membersByGroup } from './QuickSceneUtil/tiles';
import { GROUP, saveDemoQuick } from './quickPins';

/** Port and kind of an air gateway whose record names none. */
const DEFAULT_PORT = '3334';

const isAt = (controlId: number | string, index: number) => (entry: { controlId: number | string; index: number }): boolean =>
  String(entry.controlId) === String(controlId) && entry.index === index;

/** Rooms, groups and devices may have been renamed since they were pinned. */
function currentName({ rooms, groups, devices }: LocalMesh, { type, controlId, index, name }: LocalQuick): string {
  const id = Number(controlId);
  const named = type === GROUP
    ? groups.find(({ groupId }) => Number(groupId) === id) ?? rooms.find(({ roomId }) => Number(roomId) === id)
    : devices.find(device => device.btAddr === controlId && device.index === index);
  return named?.name ?? name;
}

/** A visitor's and the demo home's tiles, which know no product and are always online. */
export function plainUnitTile(unit: UnitView, name: string): QuickUnitTile {
  const { controlId: quickId, index, onOff, isHsl, isCtl, isLevel, isOnOff = true, apperanceType, appId, pid } = unit;
  return { quickId, index, name, onOff, isHsl, isCtl, isLevel, isOnOff, apperanceType, appId, pid, isGroup: false, isLine: true };
}

export function plainGroupTile(groupId: number, name: string, members: readonly UnitView[]): QuickGroupTile {
  return { quickId: groupId, name, ...groupState(members), level: 0, appId: 0, rssi: 0, index: 0, isGroup: true, isLine: true };
}

/** The home tab's tiles in the demo home, from the local home document. */
export const DemoDataUtil = {
  initQuickDemo(units: UnitView[]): void {
    const opened = openLocalMesh();
    if (!opened) return;
    const { mesh, save } = opened;
    for (const entry of mesh.quick) entry.name = currentName(mesh, entry);
    save();

    const { SYSTEM_AIR, SYSTEM_ORVANE } = AppGlobals;
    const systems = (mesh.airSystem ?? []).map(({ port = DEFAULT_PORT, systemType = SYSTEM_AIR, ...system }) => ({ ...system, port, systemType }));
    const tiles: QuickOperationItem[] = airTiles(systems, [SYSTEM_AIR, SYSTEM_ORVANE]).map(airTile);
    if (readJson('busSystem')?.devices?.length) tiles.push({ btAddr: -2, apperanceType: -2 });
    for (const unit of units) {
      const entry = mesh.quick.find(isAt(unit.controlId, unit.index));
      if (entry) tiles.push(plainUnitTile(unit, entry.name === 'null' ? unit.name : entry.name));
    }
    const groups = mesh.quick.filter(({ type }) => type === GROUP);
    const members = membersByGroup(groups.map(({ controlId }) => Number(controlId)), units);
    tiles.push(...groups.map(({ controlId, name }) => plainGroupTile(Number(controlId), name, members.get(Number(controlId)) ?? [])), addTile);
    events.emit('quick_data', tiles);
  },

  initSceneDemo(): void {
    const scenes = openLocalMesh()?.mesh.scene;
    if (!scenes) return;
    const tiles = scenes.filter(({ quick }) => quick).map(({ sceneId, name, icon, sort }) => ({ sceneId, name, icon, sort, flag: false }));
    events.emit('scene_data', [...tiles.sort(BleUtil.dataSort), addSceneTile]);
  },

  deleteQuick(controlId: number | string, index: number): void {
    saveDemoQuick([], [{ controlId, index }]);
  },
};
