import { askGateway } from '../../cloud/askGateway';
import { wholeList } from '../../cloud/gatewayDocument';
import { matchMusic, matchScenes } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, sameMeshCheck } from '../../core/conditions';
import { key, list, maybe, number, record, text } from '../../core/shape';
import type { GatewayScenes, MusicSystem } from '../../core/types/gateway';
import { mayEdit } from '../../mesh/devices/lookups';
import { loadHome } from '../data/loadHome';
import { gatewayScenes } from './AdvanceSceneUtil';

const musicStatus = record<{ status?: MusicSystem[] }>({
  status: maybe(wholeList(record<MusicSystem>({ uuid: key, name: text, ip: text, playList: maybe(list(record({ id: number, name: text }))) }))),
});

/** Only users who may edit the home update the gateway's document. */
export const mayMatchScenes = (): boolean => !!AppGlobals.HOMEKIT_IP && !isDemo() && mayEdit();

type Scenes = readonly { sceneId: number; name: string }[];

/** The phone may not know scenes that others have added. Only the server's list proves that a scene was deleted, and with it its timers and keys. */
export async function plainMatcher(known: Scenes, action?: string): Promise<(document: GatewayScenes) => GatewayScenes> {
  const all = (await loadHome('homeScene'))?.scenes;
  return document => matchScenes(document, all ?? known, action, !!all);
}

/** The music systems behind the gateway; undefined if it doesn't answer. */
export async function readMusic(): Promise<MusicSystem[] | undefined> {
  return musicStatus.read(await askGateway(`:${AppGlobals.HOMEKIT_MUSIC_PORT}${AppGlobals.GET_MUSIC_BRISELL}?homeUid=${encodeURIComponent(AppGlobals.UUID)}`))?.status;
}

/** Makes every scene, and all music that the gateway has reported, available to its timers and keys. Resolves with the updated document. */
export async function matchGatewayScenes(scenes: Scenes, told?: Promise<MusicSystem[] | undefined>): Promise<GatewayScenes | undefined> {
  const isSameMesh = sameMeshCheck();
  const [match, music] = await Promise.all([plainMatcher(scenes), told]);
  if (!isSameMesh()) return undefined;
  return gatewayScenes.change(known => (music ? matchMusic(match(known), music) : match(known)), { isQuiet: true });
}
