import { CurtainUtil } from '../../app/commands/CurtainUtil';
import { MusicControlerUtil } from '../../app/commands/MusicControlerUtil';
import { readMusicScenes, writeMusicScenes, writeTrackNumber } from '../../app/commands/musicScenes';
import { PanelFontUtil } from '../../app/commands/PanelFontUtil';
import { SwitchUtil } from '../../app/commands/SwitchUtil';
import { events } from '../../app/core/events';
import { feedback } from '../../app/core/feedback';
import { MeshUtil } from '../../app/home/MeshUtil';
import { readFromScreen, transferToScreen } from '../../app/home/panels/ScreenTransfer';
import { slatCalibration } from '../../app/mesh/frames/curtains';
import { type MusicScene, musicVolume, trackScenes } from '../../app/mesh/frames/music';
import { keyColour, keyTypes, lockHours, panelVibration, twoColours, zoneColours } from '../../app/mesh/frames/panels';
import { ScreenRoomFrame, ScreenTarget } from '../../app/mesh/frames/screenRoom';
import { homeTheme } from '../../app/mesh/frames/touchPanels';
import { QxBleApi, replaceBridge } from '../../app/mesh/QxBleApi';
import { homes } from '../data/homes';
import { offeredList, shownName } from './abilities/panelScreen';
import { taught } from './abilities/stroke';
import { join, phoneBridge } from './inProcess';
import { MeshWorld } from './MeshWorld';
import type { Phone } from './Phone';

/** Whatever the app writes to a device must read back the same. */

const world = new MeshWorld(homes, { paceMs: 1 });
let phone: Phone;
const device = (name: string) => [...world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;
const addressOf = (name: string) => device(name).btAddr;

const replies: number[][] = [];
const answers = () => new Promise<number[][]>(resolve => setTimeout(() => resolve(replies.splice(0)), 5));

beforeAll(async () => {
  replaceBridge(phoneBridge(world, taken => { phone = taken; }));
  QxBleApi.on('onVendorDataReceived', reply => MeshUtil.onVendorDataReceived(reply));
  events.on('vendor_data_received', reply => void replies.push(reply.data));
  await join('1002', '2580');
});

afterAll(() => phone.switchOff());

test('a panel keeps its settings', async () => {
  const panel = addressOf('Dining panel');
  const colours = Array.from({ length: 24 }, (_, i) => 10 * i);
  SwitchUtil.setLockTime(panel, 22, 0, 6, 30);
  SwitchUtil.setSwitchColor(panel, [1, 0]);
  SwitchUtil.setSwitchBgRGB(panel, colours);
  SwitchUtil.setVQSwitchRGB(panel, [1, 2, 3, 4, 5, 6]);
  SwitchUtil.setSwitchBtnFunc(panel, 0, [{ key: 1 }, { key: 0 }]);
  SwitchUtil.setSwitchThemeWithQuvarro(panel, 2, [{ sceneId: 7, icon: 1 }]);
  SwitchUtil.setSwitchVibrate(panel, true);
  SwitchUtil.setSwitchMotion(panel, true);
  await answers();

  SwitchUtil.getLockTime(panel);
  SwitchUtil.getSwitchColor(panel);
  SwitchUtil.getSwitchBgRGB(panel);
  SwitchUtil.getVQSwitchBgRGB(panel);
  SwitchUtil.getSwitchBtnFunc(panel, 0);
  SwitchUtil.getSwitchThemeWithQuvarro(panel);
  SwitchUtil.getSwitchVibrateMotion(panel);
  const [hours, colour, zones, two, types, theme, settings] = await answers();
  expect(lockHours.read(hours)?.value).toMatchObject({ startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 });
  expect(keyColour.read(colour)?.value).toEqual({ colour: [1, 0] });
  expect(zoneColours.read(zones)?.value).toMatchObject({ colours });
  expect(twoColours.read(two)?.value).toMatchObject({ colours: [1, 2, 3, 4, 5, 6] });
  expect(keyTypes.read(types)?.value).toMatchObject({ types: [1, 0] });
  expect(homeTheme.read(theme)?.value).toMatchObject({ theme: 2, scenes: [{ sceneId: 7, icon: 1 }] });
  expect(panelVibration.read(settings)?.value).toMatchObject({ vibration: 1, motionDuration: 1 });
});

test('a panel shows a changed button name together with the earlier ones', async () => {
  const panel = addressOf('Dining panel');
  const names = ['Hall', 'Sofa', undefined, undefined, 'Desk'];
  await SwitchUtil.changeSwBtnName(panel, 1, names);
  await SwitchUtil.changeSwBtnName(panel, 4, names);
  names[0] = 'A1';
  await SwitchUtil.changeSwBtnName(panel, 0, names);
  const shown = [0, 1, 2, 4].map(button => shownName(device('Dining panel'), button).flat());
  expect(shown).toEqual(['A1', 'Sofa', '', 'Desk'].map(PanelFontUtil.resolveString));
});

test('a touch panel receives its device list in chunks and returns it unchanged', async () => {
  const screen = addressOf('Lounge screen');
  const entries = Array.from({ length: 30 }, (_, sceneId) => ({ kind: 6, target: ScreenTarget.SCENE, sceneId, icon: 1, name: `Scene ${sceneId}` }));
  const list = ScreenRoomFrame.make({ entries });
  await transferToScreen(screen, list);
  expect([offeredList(device('Lounge screen')), feedback.get().toast?.text]).toEqual([list, 'Successful operation']);
  expect(await readFromScreen(screen)).toEqual(entries);
  await answers();
});

test('music controllers keep their scenes and volume', async () => {
  const older = addressOf('Dinner music');
  const newer = addressOf('Record player');
  const scenes = Array.from({ length: 120 }, (_, i): MusicScene => ({ sceneId: i, delayTime: 500 }));
  const list = { cycleCount: 0, scenes };
  const part = { cycleCount: 5, scenes: scenes.slice(0, 3) };
  MusicControlerUtil.setVolume(older, 40);
  expect([await writeMusicScenes(older, list), await writeTrackNumber(newer, 2), await writeMusicScenes(newer, part, 1)]).toEqual([true, true, true]);
  expect([await readMusicScenes(older), await readMusicScenes(newer, 1)]).toEqual([{ ...list, count: 120 }, { ...part, count: 3 }]);
  await answers();

  MusicControlerUtil.getVolume(older);
  MusicControlerUtil.getMusicSceneNew(newer, 255);
  const [volume, tracks] = await answers();
  expect(musicVolume.read(volume)?.value?.level).toBe(26200);
  expect(trackScenes.tracksAnswer.read(tracks)).toEqual({ tracks: [{ track: 0, scenes: 0 }, { track: 1, scenes: 3 }] });
});

test('a curtain motor learns its stroke, and clears it on request', async () => {
  QxBleApi.switchNet('1003', '1357', 'Upper floor', true);
  await answers();
  const blind = device('Skylight');
  CurtainUtil.openRollerCurtainStroke(blind.btAddr);
  CurtainUtil.setRollerCurtainStrokeUp(blind.btAddr);
  CurtainUtil.closeRollerCurtainStroke(blind.btAddr);
  CurtainUtil.setRollerCurtainStrokeDown(blind.btAddr);
  CurtainUtil.setRollerShutterWithAngleUp(blind.btAddr, 70);
  CurtainUtil.setRollerShutterWithAngleDown(blind.btAddr, 10);
  expect(taught(blind)).toEqual({ upperEnd: 65535, lowerEnd: 0, slatDegrees: 60 });

  CurtainUtil.setRollerShutterWithAngleCalibrationValue(blind.btAddr, 60);
  CurtainUtil.getRollerShutterWithAngleCalibrationValue(blind.btAddr);
  CurtainUtil.clearCurtainStroke(blind.btAddr);
  const [, calibration, reset] = await answers();
  expect([slatCalibration.read(calibration)?.value?.value, reset, taught(blind)]).toEqual([60, [44], { slatDegrees: 0 }]);
});
