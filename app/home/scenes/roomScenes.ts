import { fusionNames, sceneNames, startedScenes, wrapperNames } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { SceneDocument } from '../../core/types/gateway';
import { readRooms } from '../lists/roomLists';
import { gatewayScenes, loadScenes } from './AdvanceSceneUtil';
import { changePlainScene } from './editPlainScene';
import { readPlainScenes } from './plainScenes';

/** A scene stands in one room; in 0 if it is for the whole home. */
export interface PlacedScene {
  sceneId: number;
  name: string;
  roomId: number;
  /** By which the gateway starts a plain one. */
  gatewayIds?: readonly number[];
}

/** Plain ones are kept by the devices, all others by the gateway, which has numbers of its own to start the plain ones by. "placed" are the dynamic ones that somebody has put into a room. */
export type SceneKind = 'plain' | 'started' | 'dynamic' | 'placed' | 'fusion' | 'castrel' | 'music';

/** Scenes of one kind in one room. */
export interface SceneRoom {
  roomId: number;
  name: string;
  kind: SceneKind;
  scenes: PlacedScene[];
}

/** Without the two that every home has. */
async function plainScenes(): Promise<PlacedScene[] | undefined> {
  const fixed: number[] = [AppGlobals.SCENE_ALL_ON, AppGlobals.SCENE_ALL_OFF];
  const scenes = await readPlainScenes();
  return scenes?.filter(({ sceneId }) => !fixed.includes(sceneId)).map(({ sceneId, name, groupId }) => ({ sceneId, name, roomId: Math.max(groupId, 0) }));
}

const scenesOfGateway: Record<Exclude<SceneKind, 'plain'>, (document: SceneDocument, plain: readonly PlacedScene[]) => PlacedScene[]> = {
  started: (document, plain) => startedScenes(document).map(({ plainId, ...scene }) => ({ ...scene, roomId: plain.find(({ sceneId }) => sceneId === plainId)?.roomId ?? 0 })),
  dynamic: sceneNames,
  placed: document => sceneNames({ ...document, advancedScene: document.advancedScene.filter(({ roomId }) => roomId !== undefined) }),
  fusion: fusionNames,
  castrel: document => wrapperNames(document, 'castrel'),
  music: document => wrapperNames(document, 'music'),
};

/** The rooms that have scenes of these kinds. Undefined when these or the rooms cannot be read; beside plain ones, the gateway's may be missing. */
export async function readSceneRooms(...kinds: SceneKind[]): Promise<SceneRoom[] | undefined> {
  const hasPlain = kinds.includes('plain');
  const [rooms, plain, document] = await Promise.all([
    readRooms('light'), hasPlain || kinds.includes('started') ? plainScenes() : [], kinds.some(kind => kind !== 'plain') ? loadScenes() : undefined,
  ]);
  if (!rooms || !plain || !(document || hasPlain)) return undefined;
  const started = document && hasPlain ? startedScenes(document) : [];
  const withIds = (scene: PlacedScene): PlacedScene => {
    const gatewayIds = started.filter(({ plainId }) => plainId === scene.sceneId).map(({ sceneId }) => sceneId);
    return gatewayIds.length ? { ...scene, gatewayIds } : scene;
  };
  const scenesOf = (kind: SceneKind) => (kind === 'plain' ? plain.map(withIds) : document ? scenesOfGateway[kind](document, plain) : []);
  const offered = kinds.map(kind => ({ kind, scenes: scenesOf(kind) }));
  return [{ roomId: 0, name: MessageCatalog.t('room0') }, ...rooms]
    .flatMap(({ roomId, name }) => offered.map(({ kind, scenes }) => ({ roomId, name, kind, scenes: scenes.filter(scene => scene.roomId === roomId) })))
    .filter(({ scenes }) => scenes.length > 0);
}

/** All rooms' scenes of a kind before those of the next. */
export const byKind = (rooms: readonly SceneRoom[], kinds: readonly SceneKind[]): SceneRoom[] => kinds.flatMap(kind => rooms.filter(room => room.kind === kind));

/** Each by itself: one that the server refuses stays where it is, and the person reads why. */
export function moveScenes(scenes: readonly PlacedScene[], groupId: number): void {
  for (const { sceneId, name } of scenes) void changePlainScene(sceneId, { name, groupId }, { groupId }).then(refusal => refusal && toastShort(refusal));
}

/** True once the gateway has them there. */
export async function moveDynamicScenes(scenes: readonly PlacedScene[], roomId: number): Promise<boolean> {
  const moved = new Set(scenes.map(({ sceneId }) => sceneId));
  const document = await gatewayScenes.change(current => {
    for (const entry of current.advancedScene) if (moved.has(entry.id)) entry.roomId = roomId;
    return current;
  });
  return !!document;
}
