import { MORE, vendorAnswerOf } from '../mesh/control/ask';
import { joinSceneList, type MusicScene, type MusicSceneList, trackScenes } from '../mesh/frames/music';
import { VENDOR_OP_LUMENO } from '../mesh/frames/operations';
import { entriesOf, MusicControlerUtil } from './MusicControlerUtil';

/** The scenes that a music controller recalls: each track of the newer one has a list, and the older one has a single list. */

type Written = Pick<MusicSceneList, 'cycleCount' | 'scenes'>;

/** Reads the older controller's list, and asks for its next packet until all are there. */
function packets(btAddr: string): (data: number[]) => MusicSceneList | typeof MORE | undefined {
  let list: MusicSceneList | undefined;
  return data => {
    const joined = joinSceneList(data, list);
    if (!joined) return undefined;
    list = joined;
    if (joined.nextPacket === undefined) return joined;
    MusicControlerUtil.getMusicScene(btAddr, joined.nextPacket);
    return MORE;
  };
}

/** Undefined if the controller doesn't answer. */
export function readMusicScenes(btAddr: string, track?: number): Promise<MusicSceneList | undefined> {
  if (track !== undefined) {
    return vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => MusicControlerUtil.getMusicSceneNew(btAddr, track), data => {
      const reported = trackScenes.answer.read(data);
      if (reported?.track !== track) return undefined;
      const { count, cycleCount, scenes } = reported;
      return { count, cycleCount, scenes: scenes.slice(0, count) };
    });
  }
  return vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => MusicControlerUtil.getMusicScene(btAddr, 0), packets(btAddr));
}

/** Resolves with true if the controller has accepted the list. */
export async function writeMusicScenes(btAddr: string, { scenes, cycleCount }: Written, track?: number): Promise<boolean> {
  if (track !== undefined) {
    return await vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => MusicControlerUtil.setMusicSceneNew(btAddr, track, scenes, cycleCount), trackScenes.verdict) ?? false;
  }
  const entries = entriesOf(scenes);
  const isSame = (told: MusicScene, index: number) => told.sceneId === entries[index].sceneId && told.delayTime === entries[index].delayTime;
  const read = packets(btAddr);
  // The older controller gets several packets and doesn't acknowledge the list, so it is read back.
  return await vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => {
    MusicControlerUtil.setMusicScene(btAddr, scenes, cycleCount);
    MusicControlerUtil.getMusicScene(btAddr, 0);
  }, data => {
    const now = read(data);
    if (now === undefined || now === MORE) return now;
    // A different list may be the reply to an earlier request.
    return (now.count === entries.length && now.scenes.length === now.count && now.cycleCount === cycleCount && now.scenes.every(isSame)) || undefined;
  }) ?? false;
}

export const writeTrackNumber = async (btAddr: string, tracks: number): Promise<boolean> =>
  await vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => MusicControlerUtil.setMusicSceneNumber(btAddr, tracks), trackScenes.verdict) ?? false;
