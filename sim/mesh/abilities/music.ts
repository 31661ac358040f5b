import {
  ALL_TRACKS, type MusicScene, musicVolume, playStatus, sceneList, SCENES_IN_PACKET, trackScenes,
} from '../../../app/mesh/frames/music';
import { builtInScene, lampVolume } from '../../../app/mesh/frames/musicLamp';
import { MUSIC_SCENE_RET, SCENE_INFO_V2_RET } from '../../../app/mesh/frames/musicOperations';
import { VENDOR_OP_LUMENO, VENDOR_OP_WELMORA } from '../../../app/mesh/frames/operations';
import { ANSWER_ACCEPTED, ANSWER_VALUE } from '../../../app/mesh/frames/setting';
import type { Behaviour, VendorCommand } from '../commands';
import type { Device } from '../Device';
import { keeps } from './settings';

interface SceneList {
  count: number;
  cycleCount: number;
  scenes: MusicScene[];
}

const unset: SceneList = { count: 0, cycleCount: 0, scenes: [] };

/** The older controller has a single list, at index 0. */
const listsOf = ({ state }: Device) => (state.settings.music ??= [unset]) as SceneList[];
const trackCount = ({ state }: Device) => (state.settings.tracks as number | undefined) ?? 1;

const oneList: VendorCommand = (device, data) => {
  const lists = listsOf(device);
  const [getOp] = sceneList.get(0);
  if (data[0] === getOp) {
    const [, packet] = data;
    const { count, cycleCount, scenes } = lists[0];
    const part = scenes.slice(packet * SCENES_IN_PACKET, (packet + 1) * SCENES_IN_PACKET);
    return packet === 0 ? sceneList.firstAnswer.make({ count, cycleCount, scenes: part }) : sceneList.nextAnswer.make({ packet, scenes: part });
  }
  const first = sceneList.first.read(data);
  const next = sceneList.next.read(data);
  if (!first && !next) return undefined;
  const scenes = first ? first.scenes : [...lists[0].scenes, ...next!.scenes];
  lists[0] = { ...(first ?? lists[0]), scenes: scenes.slice(0, (first ?? lists[0]).count) };
  return [MUSIC_SCENE_RET, ANSWER_ACCEPTED];
};

const listOfEachTrack: VendorCommand = (device, data) => {
  const lists = listsOf(device);
  const [getOp] = trackScenes.get(0);
  if (data[0] === getOp) {
    const [, track] = data;
    if (track !== ALL_TRACKS) return trackScenes.answer.make({ track, ...(lists[track] ?? unset) });
    return trackScenes.tracksAnswer.make({ tracks: Array.from({ length: trackCount(device) }, (_, i) => ({ track: i, scenes: lists[i]?.count ?? 0 })) });
  }
  const written = trackScenes.set.read(data);
  const number = trackScenes.setNumber.read(data);
  if (written) lists[written.track] = { ...written, scenes: written.scenes.slice(0, written.count) };
  else if (number) device.state.settings.tracks = number.tracks;
  else return undefined;
  return [SCENE_INFO_V2_RET, ANSWER_ACCEPTED];
};

/** Plays music and stores the scenes that accompany it. */
export const music: Behaviour = {
  vendor: {
    [VENDOR_OP_LUMENO]: [
      (_device, data, unit) => {
        const written = playStatus.set.read(data);
        if (written) unit.turn(written.isPlaying === 2 ? !unit.isOn : written.isPlaying === 1);
        else if (data[0] !== playStatus.get()[0]) return undefined;
        return playStatus.answer.make({ status: written ? ANSWER_ACCEPTED : ANSWER_VALUE, isPlaying: unit.isOn ? 1 : 0 });
      },
      keeps('volume', musicVolume, { level: 32750 }),
      oneList,
      listOfEachTrack,
    ],
    [VENDOR_OP_WELMORA]: [
      keeps('volume', lampVolume, { volume: 50 }),
      (device, data, unit) => {
        const begun = builtInScene.read(data);
        if (!begun) return undefined;
        device.state.settings.playing = begun.scene;
        unit.turn(true);
        return [];
      },
    ],
  },
};
