import { isBlank, newSceneId, takenSceneIds } from '../../commands/sceneDocument';
import type { AdvancedSceneEntry, GatewayScenes, SceneDocument } from '../../core/types/gateway';

/** A scene that a fusion scene plays, and the pause after it in milliseconds. */
export interface Member {
  sceneId: number;
  name: string;
  delay: number;
}

type Content = Omit<AdvancedSceneEntry, 'id' | 'advancedScenes'>;

/** For use with `gatewayScenes.change`. Without an id, adds a new scene; a scene that was deleted meanwhile is not created again. */
export function putScene(document: GatewayScenes, sceneId: number | undefined, content: Content, members: readonly Pick<Member, 'sceneId' | 'delay'>[]): GatewayScenes | undefined {
  const { advancedScene } = document;
  const entry = advancedScene.find(({ id }) => id === sceneId);
  if (sceneId !== undefined && !entry) return undefined;
  const taken = takenSceneIds(document);
  const advancedScenes = members.flatMap(({ sceneId: member, delay }) => {
    if (!delay) return member;
    const pause = newSceneId(taken);
    advancedScene.push({
      id: pause, name: '', icon: 0, actionLoopCounter: 0, actionRoundEndTime: delay, actions: [], advancedScenes: [], appMode: 0, appTime: 0, appTemperature: 0,
    });
    return [member, pause];
  });
  if (entry) Object.assign(entry, content, { advancedScenes });
  else advancedScene.push({ id: newSceneId(taken), ...content, advancedScenes });
  return document;
}

/** The scenes that a fusion scene plays and those that it stops, without deleted ones. */
export function readFusion({ advancedScene }: SceneDocument, { advancedScenes, stop }: AdvancedSceneEntry): { members: Member[]; stopped: Omit<Member, 'delay'>[] } {
  const entries = new Map(advancedScene.map(entry => [entry.id, entry]));
  const listed = (ids: readonly number[] | null | undefined) => (ids ?? []).flatMap(id => entries.get(id) ?? []);
  const members: Member[] = [];
  for (const entry of listed(advancedScenes)) {
    if (!isBlank(entry)) members.push({ sceneId: entry.id, name: entry.name, delay: 0 });
    else if (members.length) members.at(-1)!.delay = entry.actionRoundEndTime;
  }
  return { members, stopped: listed(stop).filter(entry => !isBlank(entry)).map(({ id, name }) => ({ sceneId: id, name })) };
}

/** Whether a fusion scene plays this one, and waits for its end. */
export const isMember = ({ advancedScene }: SceneDocument, sceneId: number): boolean => advancedScene.some(({ advancedScenes }) => advancedScenes?.includes(sceneId));
