import { SceneService } from '../../cloud/services/SceneService';
import { sameMeshCheck } from '../../core/conditions';
import { controlledKinds } from '../../core/deviceKinds';
import { toastShort } from '../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import type { SceneItem } from '../../core/types/cloud';
import type { UnitView } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { initAllDevicesByType } from '../../mesh/devices/allDevices';
import { productAbilities } from '../../mesh/devices/unitRules';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { createPlainScene } from './editPlainScene';
import { deletePlainScene } from './plainScenes';
import { storeItem } from './sceneStoring';

/** A predefined scene for a whole room. `level` and `temperature` are in percent. */
export interface PresetScene {
  name: MessageKey;
  onOff: boolean;
  level: number;
  temperature: number;
}

export const presetScenes: readonly PresetScene[] = [
  { name: 'select_preset_scene1', onOff: true, level: 100, temperature: 100 },
  { name: 'select_preset_scene2', onOff: true, level: 50, temperature: 0 },
  { name: 'select_preset_scene3', onOff: false, level: 0, temperature: 0 },
  { name: 'select_preset_scene4', onOff: true, level: 50, temperature: 50 },
  { name: 'select_preset_scene5', onOff: true, level: 100, temperature: 100 },
  { name: 'select_preset_scene6', onOff: true, level: 50, temperature: 100 },
  { name: 'select_preset_scene7', onOff: true, level: 100, temperature: 0 },
];

export const presetUnits = (roomId: number): UnitView[] =>
  initAllDevicesByType(controlledKinds).filter(({ group }) => group.includes(roomId));

function itemFor(unit: UnitView, { onOff, level, temperature }: PresetScene): SceneItem {
  const { isHsl, isCtl } = productAbilities(unit.pid, unit.cid);
  return {
    destType: 'unit', bdAddr: unit.controlId, unit: unit.index, name: unit.name, appearanceType: unit.apperanceType,
    isHsl: unit.isHsl, isCtl: unit.isCtl, isLevel: unit.isLevel, onOff, level, temperature: BleUtil.percent2Level(temperature),
    // A lamp with colour and white light uses the colour temperature; one with colour only keeps its present colour.
    hue: isHsl && isCtl ? -1 : unit.hue, saturation: unit.saturation, transitionTime: 0, delayTime: 0,
  };
}

/** Every unit stores its values once the server has created the scene. False if none was created. Shows the server's error message. */
export async function createPresetScene(preset: PresetScene, roomId: number, units: readonly UnitView[]): Promise<boolean> {
  const isSameMesh = sameMeshCheck();
  const head = { name: MessageCatalog.t(preset.name), icon: 0, quick: false, groupId: roomId };
  const { sceneId, error } = await createPlainScene(head);
  if (!isSameMesh()) return false;
  if (error || sceneId === undefined) {
    toastShort(error);
    // A scene without a name is of no use, so delete it.
    if (sceneId !== undefined) void deletePlainScene({ sceneId, ...head });
    return false;
  }

  const items = units.map(unit => {
    const item = itemFor(unit, preset);
    // The user has not chosen a saturation, so the colour is stored at full saturation.
    storeItem(unit, sceneId, { ...item, saturation: -1 });
    return item;
  });
  const stored = await SceneService.updateSceneItem(sceneId, { items });
  if (!isSameMesh()) return true;
  if (stored.error) toastShort(stored.error);
  SaveLocalUtil.saveSceneItems({ sceneId, items });
  return true;
}
