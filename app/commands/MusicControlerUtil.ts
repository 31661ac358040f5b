import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { BleUtil } from '../mesh/BleUtil';
import { sendSetting } from '../mesh/control/sendSetting';
import { DeviceFunctionByPidCidUtil } from '../mesh/devices/DeviceFunctionByPidCidUtil';
import { askUnit } from '../mesh/devices/unitStates';
import { filled } from '../mesh/frames/fields';
import {
  type MusicScene, musicVolume, NO_SCENE, PACKETS, playStatus, sceneList, SCENES_IN_PACKET, trackScenes,
} from '../mesh/frames/music';

/** Music controllers. Their answers arrive as `music_volume`, `music_scene` and `music_controller_info`. */

const FIRST_FRAME = 156;
const NEXT_FRAME = 152;

function send(operation: string, btAddr: string, frame: number[]): void {
  log(`MusicControlerUtil${operation}:`, btAddr, frame);
  sendSetting(btAddr, frame);
}

/** The newer controller has several tracks, each with its own list of scenes. */
function isMusicControllerNew(btAddr: string): boolean {
  const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);
  return !!unit && DeviceFunctionByPidCidUtil.isLumenoMusicControlerNew(unit.pid, unit.cid);
}

/** The first entry is the scene that ends the music. If it is the only one and not set, the list is empty. */
export const entriesOf = (scenes: readonly MusicScene[]) => (scenes.length === 1 && scenes[0].sceneId === NO_SCENE.sceneId ? [] : scenes);

const packetOf = (scenes: readonly MusicScene[], packet: number) => scenes.slice(packet * SCENES_IN_PACKET, (packet + 1) * SCENES_IN_PACKET);

export const MusicControlerUtil = {
  isMusicControllerNew,

  getMusicPlayStatus: (btAddr: string): void => send('getMusicPlayStatus', btAddr, playStatus.get()),

  setMusicPlayStatus(btAddr: string, onOff: boolean): void {
    const isPlaying = onOff ? 1 : 0;
    send('setMusicPlayStatus', btAddr, isMusicControllerNew(btAddr) ? playStatus.setTrack.make({ isPlaying, track: 0 }) : playStatus.set.make({ isPlaying }));
    askUnit(btAddr, AppGlobals.UNIT_MASK_ALL, { onOff });
  },

  getVolume: (btAddr: string): void => send('getVolume', btAddr, musicVolume.get()),

  setVolume: (btAddr: string, percent: number): void => send('setVolume', btAddr, musicVolume.set({ level: BleUtil.percent2Level(percent) })),

  // the older controller's scenes

  /** `joinSceneList` puts the answers together and names the packet to ask for next. */
  getMusicScene: (btAddr: string, packet: number): void => send('getMusicScene', btAddr, sceneList.get(packet)),

  /** At most 200 scenes reach the controller. A cycle count of 0 goes on for ever. */
  setMusicScene(btAddr: string, scenes: readonly MusicScene[], cycleCount: number): void {
    const entries = entriesOf(scenes);
    const first = sceneList.first.make({ count: entries.length, cycleCount, scenes: packetOf(entries, 0) });
    send('setMusicScene', btAddr, filled(first, FIRST_FRAME));
    for (let packet = 1; packet < PACKETS && packetOf(entries, packet).length; packet++) {
      send('setMusicScene', btAddr, filled(sceneList.next.make({ packet, scenes: packetOf(entries, packet) }), NEXT_FRAME));
    }
  },

  // the newer controller's tracks

  /** `ALL_TRACKS` asks how many scenes each track has. */
  getMusicSceneNew: (btAddr: string, track: number): void => send('getMusicSceneNew', btAddr, trackScenes.get(track)),

  /** At most 50 scenes reach the controller. */
  setMusicSceneNew(btAddr: string, track: number, scenes: readonly MusicScene[], cycleCount: number): void {
    const entries = entriesOf(scenes);
    const frame = trackScenes.set.make({ track, count: entries.length, cycleCount, scenes: packetOf(entries, 0) });
    send('setMusicSceneNew', btAddr, filled(frame, FIRST_FRAME));
  },

  setMusicSceneNumber: (btAddr: string, tracks: number): void => send('setMusicSceneNumber', btAddr, trackScenes.setNumber.make({ tracks })),
};
