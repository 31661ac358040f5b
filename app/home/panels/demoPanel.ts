import type { LocalDevice } from '../../core/types/localHome';
import { editMesh } from '../../mesh/demo/demoControl';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { isPanelItself, lightRoomOf, type PanelChanges, roomGroups } from './panelParts';

/** The demo home stores the settings of its panel in the home document. */

const itself = ({ apperanceType: appearanceType }: LocalDevice) => isPanelItself({ appearanceType });

export const demoBacklight = (btAddr: string) => {
  const { bgLevel: level = 0, startHour = 0, startMinute = 0, endHour = 0, endMinute = 0 } =
    openLocalMesh()?.mesh.devices.find(device => device.btAddr === btAddr && itself(device)) ?? {};
  return { level, hours: { startHour, startMinute, endHour, endMinute } };
};

export function saveDemoPanel({ btAddr, name, roomId, hidden, level, hours }: PanelChanges): void {
  editMesh(({ devices }) => {
    const parts = devices.filter(device => device.btAddr === btAddr);
    const room = roomId ?? lightRoomOf(parts.find(itself)?.group);
    for (const part of parts) {
      if (itself(part)) part.name = name;
      else part.isLoad = hidden[part.index] ?? part.isLoad;
      Object.assign(part, { group: part.isLoad ? [] : roomGroups(room) }, level !== undefined && { bgLevel: level }, hours);
    }
  }, true);
}
