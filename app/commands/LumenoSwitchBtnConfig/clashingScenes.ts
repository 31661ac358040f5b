import { readHome } from '../../core/homeDocuments';
import type { SceneItem, SceneRecord } from '../../core/types/cloud';

const targetKey = ({ destType, groupId, bdAddr, unit }: SceneItem): string => (destType === 'group' ? `group ${groupId}` : `${bdAddr} ${unit}`);

function differ(one: SceneItem, other: SceneItem): boolean {
  if (one.rhythmType && one.rhythmType === other.rhythmType) return false;
  return one.onOff !== other.onOff || one.level !== other.level || one.temperature !== other.temperature || one.hue !== other.hue;
}

/** Scenes that give one of this scene's targets another state: recalling the one ends the other. */
export function getSceneDevicesInScene(sceneId: number): number[] {
  const scenes = readHome('homeScene')?.scenes ?? [];
  const items = scenes.find(scene => scene.sceneId === sceneId)?.items ?? [];
  const clashes = (other: SceneRecord) => {
    const byTarget = new Map<string, SceneItem>();
    for (const item of other.items ?? []) if (!byTarget.has(targetKey(item))) byTarget.set(targetKey(item), item);
    return items.some(item => {
      const counterpart = byTarget.get(targetKey(item));
      return counterpart && differ(item, counterpart);
    });
  };
  return [...new Set(scenes.filter(scene => scene.sceneId !== sceneId && clashes(scene)).map(scene => scene.sceneId))];
}
