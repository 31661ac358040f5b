import { bridge, joinMesh, LAMP as PLAYER, LAMP_BYTES as ADDRESS, unit } from '../mesh/control/fakeMesh';
import { joinSceneList, type MusicScene } from '../mesh/frames/music';
import { MusicControlerUtil } from './MusicControlerUtil';
import { WelmoraUtil } from './WelmoraUtil';

const ALL_UNITS = -2147418113;
const zeros = (count: number) => new Array<number>(count).fill(0);
const none: MusicScene = { sceneId: -1, delayTime: 65535 };
const scenes = (count: number) => Array.from({ length: count }, (_, i): MusicScene => ({ sceneId: i + 1, delayTime: 1550 }));
/** As they are sent: 1550 ms are 15 tenths. */
const entries = (from: number, to: number) => Array.from({ length: to - from }, (_, i) => [from + i + 1, 15, 0]).flat();

const player = (pid: number) => joinMesh([unit({ pid, cid: 0x8003 })]);
const sent = () => bridge.sent().map(([, address, unitIndex, operation, frame]) => {
  expect([address, unitIndex, operation]).toEqual([ADDRESS, 0, 5]);
  return frame;
});

beforeEach(() => player(161));

test.each<[string, () => void, number[][]]>([
  ['getMusicPlayStatus', () => MusicControlerUtil.getMusicPlayStatus(PLAYER), [[102]]],
  ['setMusicPlayStatus', () => MusicControlerUtil.setMusicPlayStatus(PLAYER, true), [[103, 1]]],
  ['getVolume', () => MusicControlerUtil.getVolume(PLAYER), [[105]]],
  ['setVolume 100', () => MusicControlerUtil.setVolume(PLAYER, 100), [[106, 0xff, 0xff]]],
  ['setVolume 50', () => MusicControlerUtil.setVolume(PLAYER, 50), [[106, 0xee, 0x7f]]],
  ['getMusicScene', () => MusicControlerUtil.getMusicScene(PLAYER, 2), [[99, 2]]],
  ['setMusicScene without scenes', () => MusicControlerUtil.setMusicScene(PLAYER, [none], 0), [[100, 0, 0, 0, 0xff, 0xff, ...zeros(150)]]],
  [
    'setMusicScene with an empty first entry', () => MusicControlerUtil.setMusicScene(PLAYER, [none, ...scenes(1)], 3),
    [[100, 0, 2, 0, 3, 0, 0xff, 0xff, 0xff, 1, 15, 0, ...zeros(144)]],
  ],
  [
    'setMusicScene with 120 scenes', () => MusicControlerUtil.setMusicScene(PLAYER, scenes(120), 1),
    [[100, 0, 120, 0, 1, 0, ...entries(0, 50)], [100, 1, ...entries(50, 100)], [100, 2, ...entries(100, 120), ...zeros(90)]],
  ],
  ['getMusicSceneNew', () => MusicControlerUtil.getMusicSceneNew(PLAYER, 255), [[165, 255]]],
  [
    'setMusicSceneNew', () => MusicControlerUtil.setMusicSceneNew(PLAYER, 4, scenes(2), 300),
    [[166, 4, 2, 0, 44, 1, ...entries(0, 2), ...zeros(144)]],
  ],
  ['setMusicSceneNumber', () => MusicControlerUtil.setMusicSceneNumber(PLAYER, 4), [[166, 4]]],
])('%s sends its frames', (_, operation, frames) => {
  operation();
  expect(sent()).toEqual(frames);
});

test('older music controllers get at most 200 scenes, newer ones a track with the play status', () => {
  MusicControlerUtil.setMusicScene(PLAYER, scenes(230), 1);
  expect(sent().map(frame => (frame as number[]).slice(0, 3))).toEqual([[100, 0, 230], [100, 1, 51], [100, 2, 101], [100, 3, 151]]);
  player(212);
  MusicControlerUtil.setMusicPlayStatus(PLAYER, false);
  MusicControlerUtil.getVolume('no address');
  expect(sent()).toEqual([[103, 0, 0]]);
});

test('a long list is read in packets until all of it has come', () => {
  const first = joinSceneList([101, 254, 0, 60, 0, 0xff, 0xff, 0xff, 0xff, 0xff, ...entries(0, 49)])!;
  expect(first).toMatchObject({ count: 60, cycleCount: 0, nextPacket: 1 });
  expect(joinSceneList([101, 254, 2, ...entries(49, 59)], first)).toBeUndefined();
  const whole = joinSceneList([101, 254, 1, ...entries(49, 59), ...zeros(9)], first);
  expect(whole).toEqual({ count: 60, cycleCount: 0, scenes: [none, ...scenes(59).map(scene => ({ ...scene, delayTime: 1500 }))] });
  expect(joinSceneList([101, 0])).toBeUndefined();
});

test('the music lamp has an operation of its own', () => {
  WelmoraUtil.startIngScene(PLAYER, 2);
  WelmoraUtil.setVolume(PLAYER, 80);
  WelmoraUtil.getVolume(PLAYER);
  WelmoraUtil.getVolume('');
  const [playing, ...others] = [[1, 2, 0, 0], [4, 80], [3]].map(frame => ['vendorSend', ADDRESS, ALL_UNITS, 19, frame]);
  // The lamp plays with its light on, but doesn't report that by itself.
  expect(bridge.sent().filter(([name]) => name !== 'allDevices')).toEqual([playing, ['setDeviceOnOff', PLAYER, 0, 1], ...others]);
});
