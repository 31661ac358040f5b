import { fusionNames, sceneNames, startedScenes, wrapperNames } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { SceneDocument } from '../../core/types/gateway';
import { readRooms } from '../lists/roomLists';
import { gatewayScenes, loadScenes } from './AdvanceSceneUtil';
import { changePlainScene } from './editPlainScene';
import { readPlainScenes } from './plainScenes';

/** `roomId` is 0 for scenes of the whole home. */
export interface PlacedScene {
  sceneId: number;
  name: string;
  roomId: number;
  /** The ids by which the gateway starts a plain scene. */
  gatewayIds?: readonly number[];
}

/** Plain scenes are stored in the devices, all others in the gateway. `started`: plain scenes under the gateway's own ids. `placed`: dynamic scenes that the user has put into a room. */
export type SceneKind = 'plain' | 'started' | 'dynamic' | 'placed' | 'fusion' | 'castrel' | 'music';

export interface SceneRoom {
  roomId: number;
  name: string;
  kind: SceneKind;
  scenes: PlacedScene[];
}

/** Without "all on" and "all off", which every home has. */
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

/** Rooms that have scenes of these kinds. Undefined if the scenes or the rooms can't be read; if plain scenes are requested, the gateway's may be missing. */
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

/** All scenes of one kind, room by room, before those of the next kind. */
export const byKind = (rooms: readonly SceneRoom[], kinds: readonly SceneKind[]): SceneRoom[] => kinds.flatMap(kind => rooms.filter(room => room.kind === kind));

/** Moves each scene separately: if the server refuses one, it stays where it is and a toast says why. */
export function moveScenes(scenes: readonly PlacedScene[], groupId: number): void {
  for (const { sceneId, name } of scenes) void changePlainScene(sceneId, { name, groupId }, { groupId }).then(refusal => refusal && toastShort(refusal));
}

/** True once the gateway has stored the change. */
export async function moveDynamicScenes(scenes: readonly PlacedScene[], roomId: number): Promise<boolean> {
  const moved = new Set(scenes.map(({ sceneId }) => sceneId));
  const document = await gatewayScenes.change(current => {
    for (const entry of current.advancedScene) if (moved.has(entry.id)) entry.roomId = roomId;
    return current;
  });
  return !!document;
}
