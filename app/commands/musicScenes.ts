import { MORE, vendorAnswerOf } from '../mesh/control/ask';
import { joinSceneList, type MusicScene, type MusicSceneList, sceneList, trackScenes } from '../mesh/frames/music';
import { VENDOR_OP_LUMENO } from '../mesh/frames/operations';
import { entriesOf, MusicControlerUtil } from './MusicControlerUtil';

/** The scenes that a music controller recalls: each track of the newer one has a list, and the older one has a single list. */

type Written = Pick<MusicSceneList, 'cycleCount' | 'scenes'>;

/** Undefined when the controller stays silent. */
export function readMusicScenes(btAddr: string, track?: number): Promise<MusicSceneList | undefined> {
  if (track !== undefined) {
    return vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => MusicControlerUtil.getMusicSceneNew(btAddr, track), data => {
      const told = trackScenes.answer.read(data);
      return told?.track === track ? { count: told.count, cycleCount: told.cycleCount, scenes: told.scenes.slice(0, told.count) } : undefined;
    });
  }
  let list: MusicSceneList | undefined;
  return vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => MusicControlerUtil.getMusicScene(btAddr, 0), data => {
    const joined = joinSceneList(data, list);
    if (!joined) return undefined;
    list = joined;
    if (joined.nextPacket === undefined) return joined;
    MusicControlerUtil.getMusicScene(btAddr, joined.nextPacket);
    return MORE;
  });
}

/** Whether the controller has taken the list. */
export async function writeMusicScenes(btAddr: string, { scenes, cycleCount }: Written, track?: number): Promise<boolean> {
  if (track !== undefined) {
    return await vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => MusicControlerUtil.setMusicSceneNew(btAddr, track, scenes, cycleCount), trackScenes.verdict) ?? false;
  }
  const entries = entriesOf(scenes);
  const isSame = (told: MusicScene, place: number) => told.sceneId === entries[place].sceneId && told.delayTime === entries[place].delayTime;
  // It takes several packets without a word about the whole, and so is asked back.
  return await vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => {
    MusicControlerUtil.setMusicScene(btAddr, scenes, cycleCount);
    MusicControlerUtil.getMusicScene(btAddr, 0);
  }, data => {
    const now = sceneList.firstAnswer.read(data);
    // Another list may be the answer to an earlier question.
    return (now && now.count === entries.length && now.cycleCount === cycleCount && now.scenes.slice(0, now.count).every(isSame)) || undefined;
  }) ?? false;
}

export const writeTrackNumber = async (btAddr: string, tracks: number): Promise<boolean> =>
  await vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => MusicControlerUtil.setMusicSceneNumber(btAddr, tracks), trackScenes.verdict) ?? false;
