import { block, counted, type Field, frame, list, u16, u8 } from '../../core/frame';
import * as Op from './musicOperations';
import { VENDOR_OP_LUMENO } from './operations';
import { ANSWER_ACCEPTED, ANSWER_VALUE, statusSetting, type Telling } from './setting';

/** Music controllers, which play music and recall scenes of the home along with it. */

/** `isPlaying` 1 plays. The newer controller also needs a track. */
export const playStatus = {
  get: (): number[] => [Op.MUSIC_PLAY_STATUS_GET],
  set: frame([Op.MUSIC_PLAY_STATUS_SET], { isPlaying: u8 }),
  setTrack: frame([Op.MUSIC_PLAY_STATUS_SET], { isPlaying: u8, track: u8 }),
  answer: frame([Op.MUSIC_PLAY_STATUS_RET], { status: u8, isPlaying: u8 }),
};
export const musicVolume = statusSetting([Op.MUSIC_VOLUME_GET, Op.MUSIC_VOLUME_SET, Op.MUSIC_VOLUME_RET], { level: u16 });

// lists of scenes

/** The first entry of a list is the scene that ends the music; -1 for none. */
export interface MusicScene {
  sceneId: number;
  /** In milliseconds; 65535 without a scene. */
  delayTime: number;
}

export const NO_SCENE: MusicScene = { sceneId: -1, delayTime: 65535 };
const NOTHING = 0xffff;

const sceneEntry = block({ sceneId: u8, delayTenths: u16 });
const musicScene: Field<MusicScene> = {
  write: (out, { sceneId, delayTime }) =>
    sceneEntry.write(out, { sceneId, delayTenths: sceneId === NO_SCENE.sceneId ? NOTHING : Math.trunc(delayTime / 100) }),
  read(input) {
    const { sceneId, delayTenths } = sceneEntry.read(input);
    return delayTenths === NOTHING ? NO_SCENE : { sceneId, delayTime: 100 * delayTenths };
  },
};

/** Received frames may be longer than their entries. */
const scenes: Field<MusicScene[]> = {
  write: list(musicScene).write,
  read: input => list(musicScene, Math.floor(input.left / 3)).read(input),
};

/** 0 repeats forever. */
const cycles: Field<number> = {
  write: (out, count) => u16.write(out, count || NOTHING),
  read(input) {
    const count = u16.read(input);
    return count === NOTHING ? 0 : count;
  },
};

/** `count`: number of scenes in the whole list, not only in this packet. */
const beginning = { count: u16, cycleCount: cycles, scenes };

export const SCENES_IN_PACKET = 50;
export const PACKETS = 4;

/** The older controller's only list, in up to four packets. */
export const sceneList = {
  get: (packet: number): number[] => [Op.MUSIC_SCENE_GET, packet],
  first: frame([Op.MUSIC_SCENE_SET, 0], beginning),
  next: frame([Op.MUSIC_SCENE_SET], { packet: u8, scenes }),
  firstAnswer: frame([Op.MUSIC_SCENE_RET, ANSWER_VALUE, 0], beginning),
  nextAnswer: frame([Op.MUSIC_SCENE_RET, ANSWER_VALUE], { packet: u8, scenes }),
};

const answerStatus = frame([Op.SCENE_INFO_V2_RET], { status: u8 });

/** Instead of a track number: all tracks. */
export const ALL_TRACKS = 255;

/** The newer controller has one list per track. */
export const trackScenes = {
  get: (track: number): number[] => [Op.SCENE_INFO_V2_GET, track],
  set: frame([Op.SCENE_INFO_V2_SET], { track: u8, ...beginning }),
  setNumber: frame([Op.SCENE_INFO_V2_SET], { tracks: u8 }),
  answer: frame([Op.SCENE_INFO_V2_RET, ANSWER_VALUE], { track: u8, ...beginning }),
  /** Number of scenes per track. */
  tracksAnswer: frame([Op.SCENE_INFO_V2_RET, ANSWER_VALUE, ALL_TRACKS], { tracks: counted(u8, block({ track: u8, scenes: u8 })) }),
  /** Whether the controller accepted a write; undefined for the answer to a read. */
  verdict(data: readonly number[]): boolean | undefined {
    const status = answerStatus.read(data)?.status;
    return status === undefined || status === ANSWER_VALUE ? undefined : status === ANSWER_ACCEPTED;
  },
};

/** Reads the tracks of the newer controller. */
export const controllerTracks: Telling<{ tracks: { track: number; scenes: number }[] }> = {
  operation: VENDOR_OP_LUMENO,
  unset: { tracks: [] },
  get: () => trackScenes.get(ALL_TRACKS),
  read(data) {
    const value = trackScenes.tracksAnswer.read(data);
    return value && { status: ANSWER_VALUE, value };
  },
};

export interface MusicSceneList {
  count: number;
  cycleCount: number;
  scenes: MusicScene[];
  /** The packet to request next; missing when no more can come. */
  nextPacket?: number;
}

function joined({ count, cycleCount }: MusicSceneList, all: MusicScene[], nextPacket: number): MusicSceneList {
  const isOpen = all.length < count && nextPacket < PACKETS;
  return { count, cycleCount, scenes: all.slice(0, count), ...(isOpen ? { nextPacket } : {}) };
}

/** Appends an answer of the older controller to the packets before it; undefined if it doesn't follow them. */
export function joinSceneList(data: readonly number[], before?: MusicSceneList): MusicSceneList | undefined {
  const first = sceneList.firstAnswer.read(data);
  if (first) return joined(first, first.scenes, 1);
  const next = sceneList.nextAnswer.read(data);
  return next && before?.nextPacket === next.packet ? joined(before, [...before.scenes, ...next.scenes], next.packet + 1) : undefined;
}
