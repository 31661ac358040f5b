import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { readHome } from '../../core/homeDocuments';
import { storeHome } from '../../core/store.fixture';
import { LAMP as PLAYER, LAMP_BYTES } from '../../mesh/control/fakeMesh';
import { recordingNavigator } from '../screen.fixture';
import { openSetting } from '../setting.fixture';
import { MusicControllerMusicSetting } from './MusicControllerMusicSetting/MusicControllerMusicSetting';
import { MusicControllerSelectScene } from './MusicControllerSelectScene';
import { MusicControllerSetting } from './MusicControllerSetting/MusicControllerSetting';
import { MusicControllerSettingScene } from './MusicControllerSettingScene/MusicControllerSettingScene';

const OTHER = [1, 2, 3, 4, 5, 6];
const cid = 32771;
const newer = { pid: 212, cid, name: '', musicIndex: 2 };
const older = { pid: 161, cid, name: '' };
const none = [255, 255, 255];
const entries = (count: number) => Array.from({ length: count }, () => [7, 20, 0]).flat();

beforeEach(() => {
  jest.useFakeTimers();
  storeHome('home', {
    homeScene: { scenes: [[7, 'Waltz', 1], [8, 'Tango', 0], [9, 'Polka', 2, 30]].map(([sceneId, name, sort, groupId = 0]) => ({ sceneId, name, sort, groupId })) },
    homeGroup: { groups: [] }, homeDeviceUnit: { deviceUnits: [] }, homeDeviceUnitGroups: { deviceUnits: [] },
  });
});
afterEach(() => void jest.useRealTimers());

test('a track can be saved only after it was read, and ignores reports of other tracks', async () => {
  const { page, answer, frames, toast, visited } = await openSetting(MusicControllerSettingScene, newer);
  const track = (number: number, ...scenes: number[]) => [167, 254, number, 1 + scenes.length / 3, 0, 255, 255, ...none, ...scenes];
  await answer(track(2, 1, 1, 0), OTHER);
  await answer(track(1, 1, 1, 0));
  await page.save();
  expect([page.state.value, frames()]).toEqual([undefined, [[165, 2]]]);

  await answer(track(2, 7, 20, 0, 99, 1, 0));
  await answer(track(2));
  expect(page.state.value).toMatchObject({ cycleCount: 0, offSceneId: -1, rows: [{ name: 'Waltz', delay: 2000 }, { name: 'Scene99', delay: 100 }] });
  page.startSorting();
  page.move(0, 1);
  page.endSorting();
  page.change({ offSceneId: 8, cycleCount: 3 });
  void page.save();
  await answer([167, 0]);
  expect([(frames()[0] as number[]).slice(0, 17), toast(), visited]).toEqual([[166, 2, 3, 0, 3, 0, 8, 0, 0, 99, 1, 0, 7, 20, 0, 0, 0], 'Successful operation', ['back']]);
  page.unmount();
});

test('a track that another phone has changed is read again, unless the user has changed it here', async () => {
  const { page, answer, frames, pass } = await openSetting(MusicControllerSettingScene, newer);
  const report = (...scenes: number[]) => answer([167, 254, 2, 1 + scenes.length / 3, 0, 255, 255, ...none, ...scenes]);
  const setElsewhere = () => {
    events.emit('music_controller_info', { opcode: 0, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, data: [167, 0] });
    return pass(500);
  };
  await report(7, 20, 0);
  await setElsewhere();
  await report(7, 20, 0, 8, 1, 0);
  expect([page.state.value?.rows.map(({ name }) => name), frames()]).toEqual([['Waltz', 'Tango'], [[165, 2], [165, 2]]]);
  page.change({ cycleCount: 3 });
  await setElsewhere();
  expect(frames()).toEqual([]);
  page.unmount();
});

test('a track can be renamed again, and a name that the server rejects is not stored', async () => {
  const create = jest.spyOn(DeviceUnitService, 'createDeviceUnit').mockResolvedValue({ error: 'device unit exists' } as never);
  const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValueOnce({ error: 'too long' } as never).mockResolvedValue({ error: '' } as never);
  const { page, answer, toast, visited, pass } = await openSetting(MusicControllerSettingScene, { ...newer, name: 'Jazz' });
  await answer([167, 254, 2, 0, 0, 255, 255]);
  const names = () => readHome('homeDeviceUnitGroups')!.deviceUnits.map(({ unit, name, visible }) => [unit, name, visible]);
  page.change({ name: 'Swing' });
  void page.save();
  await answer([167, 0]);
  await pass();
  expect([toast(), visited, names()]).toEqual(['too long', [], []]);
  void page.save();
  await answer([167, 0]);
  await pass();
  expect([create.mock.calls[0], update.mock.lastCall, visited, names()])
    .toEqual([[PLAYER, expect.objectContaining({ unit: 3, visible: false })], [PLAYER, 3, { name: 'Swing' }], ['back'], [[3, 'Swing', false]]]);
  page.unmount();
});

test('a track name that the server accepts only after the track\'s page has closed shows in the list of tracks', async () => {
  let accept = (_: object) => {};
  jest.spyOn(DeviceUnitService, 'createDeviceUnit').mockReturnValue(new Promise(resolve => { accept = resolve as never; }));
  const { page: tracks } = await openSetting(MusicControllerMusicSetting, { pid: 212, cid });
  const { page, answer, pass } = await openSetting(MusicControllerSettingScene, newer);
  await answer([167, 254, 2, 0, 0, 255, 255]);
  page.change({ name: 'Swing' });
  void page.save();
  await answer([167, 0]);
  page.unmount();
  accept({ error: '' });
  await pass();
  expect(tracks.state.names).toEqual({ 2: 'Swing' });
  tracks.unmount();
});

test('an older controller\'s list is read in packets, and can\'t be saved if it is too long or incomplete', async () => {
  const { page, answer, frames, toast } = await openSetting(MusicControllerSettingScene, older);
  await answer([101, 254, 0, 200, 0, 2, 0, ...none, ...entries(49)]);
  for (const packet of [1, 2, 3]) await answer([101, 254, packet, ...entries(50)]);
  expect([frames(), page.state.value?.rows.length]).toEqual([[[99, 0], [99, 1], [99, 2], [99, 3]], 199]);
  const { rows } = page.state.value!;
  page.change({ rows: [...rows, rows[0]] });
  await page.save();
  expect([frames(), toast()]).toEqual([[], 'Beyond']);
  page.change({ rows, isWhole: false });
  await page.save();
  expect([frames(), toast()]).toEqual([[], 'Operation failed']);
  page.unmount();
});

test('a long list is saved only once the older controller reports all of it', async () => {
  const { page, answer, visited, pass } = await openSetting(MusicControllerSettingScene, older);
  const first = [101, 254, 0, 60, 0, 2, 0, ...none, ...entries(49)];
  await answer(first);
  await answer([101, 254, 1, ...entries(10)]);
  for (const [rest, after] of [[entries(3), []], [entries(10), ['back']]] as const) {
    void page.save();
    await answer(first);
    await answer([101, 254, 1, ...rest]);
    await pass(6000);
    expect(visited).toEqual(after);
  }
  page.unmount();
});

test('a track name that is saved late is not sent to another home', async () => {
  const create = jest.spyOn(DeviceUnitService, 'createDeviceUnit').mockClear();
  const { page, answer } = await openSetting(MusicControllerSettingScene, newer);
  await answer([167, 254, 2, 0, 0, 255, 255]);
  page.change({ name: 'Swing' });
  void page.save();
  AppGlobals.UUID = 'other';
  await answer([167, 0]);
  expect(create).not.toHaveBeenCalled();
  page.unmount();
});

test('the volume is that of this controller, and a late answer does not undo what was set', async () => {
  const { page, answer, frames, pass } = await openSetting(MusicControllerSetting, { item: { index: 0, name: '', pid: 212, cid } });
  await answer([107, 254, 255, 255], OTHER);
  expect([page.state.percent, frames()]).toEqual([undefined, [[105]]]);
  page.setVolume(50);
  await answer([107, 254, 255, 255]);
  expect([page.state.percent, frames()]).toEqual([50, [[106, 0xee, 0x7f]]]);

  const accepted = () => events.emit('music_volume', { opcode: 0, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, data: [107, 0] });
  accepted();
  // Set on another phone within these seconds.
  accepted();
  expect(frames()).toEqual([]);
  await pass(5000);
  await answer([107, 254, 0xf7, 0x3f]);
  expect([page.state.percent, frames()]).toEqual([25, [[105]]]);
  // And later.
  accepted();
  await answer([107, 254, 255, 255]);
  expect([page.state.percent, frames()]).toEqual([100, [[105]]]);
  page.unmount();
});

test.each<[string, 'on' | 'off', number, number[], number[][]]>([
  ['several can start with the music', 'on', -1, [7, 8], [[8, 7]]],
  ['only one can end it', 'off', 7, [8], [[8]]],
  ['the one that ends it can be unticked', 'off', 7, [7], [[]]],
  ['one that the home no longer has is dropped', 'off', 5, [], [[]]],
  ['one in a room that is still unknown stays', 'off', 9, [], []],
])('choosing scenes for the music: %s', async (_, sceneType, sceneId, taps, expected) => {
  const callback = jest.fn();
  const page = new MusicControllerSelectScene({ sceneType, sceneId, callback }, recordingNavigator());
  page.mount();
  await jest.advanceTimersByTimeAsync(0);
  for (const tap of taps) page.tick(tap);
  page.confirm();
  expect(callback.mock.calls.map(([chosen]) => chosen.map((scene: { sceneId: number }) => scene.sceneId))).toEqual(expected);
  page.unmount();
});
