import { readMusicScenes, writeMusicScenes } from '../../commands/musicScenes';
import { AppGlobals } from '../../core/AppGlobals';
import { createQueue } from '../../core/createQueue';
import { ask } from '../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { controllerTracks, NO_SCENE } from '../../mesh/frames/music';

const { isLumenoMusicControler, isLumenoMusicControlerNew } = DeviceFunctionByPidCidUtil;

async function endIn(btAddr: string, track: number | undefined, sceneId: number, goesOn: () => boolean): Promise<void> {
  const list = await readMusicScenes(btAddr, track);
  const isIts = (scene: { sceneId: number }) => scene.sceneId === sceneId;
  // Writing an incomplete list would delete the scenes that the controller has not reported.
  if (!list?.scenes.some(isIts) || list.scenes.length < list.count || !goesOn()) return;
  const [last, ...others] = list.scenes;
  await writeMusicScenes(btAddr, { cycleCount: list.cycleCount, scenes: [isIts(last) ? NO_SCENE : last, ...others.filter(scene => !isIts(scene))] }, track);
}

async function endInAll(sceneId: number, goesOn: () => boolean): Promise<void> {
  for (const { controlId, pid, cid } of AppGlobals.ALL_DEVICES_UNITS.filter(unit => isLumenoMusicControler(unit.pid, unit.cid))) {
    if (!goesOn()) return;
    const tracks = isLumenoMusicControlerNew(pid, cid) ? (await ask(controlId, controllerTracks))?.tracks.map(({ track }) => track) : [undefined];
    for (const track of tracks ?? []) await endIn(controlId, track, sceneId, goesOn);
  }
}

/** One at a time: lists are written as a whole, and several scenes may be deleted at once. */
const enqueue = createQueue();

/** For homes with a music controller. Removes a deleted scene from its lists; otherwise the next scene with that number would play with the music. */
export const endMusic = (sceneId: number, goesOn: () => boolean): Promise<void> => enqueue(() => endInAll(sceneId, goesOn));
