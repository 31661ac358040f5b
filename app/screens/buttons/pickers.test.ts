import { AppGlobals } from '../../core/AppGlobals';
import { feedback, hideToast } from '../../core/feedback';
import type { Navigator } from '../../core/Screen';
import type { AdvancedSceneEntry, SceneDocument } from '../../core/types/gateway';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import type { ButtonSceneTarget } from '../../core/types/vendor';
import { settled, store, type CloudHomeFixture } from '../../home/cloudHome.fixture';
import { publishUnits } from '../../home/lists/deviceLists';
import { bridge } from '../../mesh/control/fakeMesh';
import { changeUnits } from '../../mesh/devices/units';
import { VENDOR_OP_LUMENO } from '../../mesh/frames/operations';
import { openJoinedHome } from '../choice/home.fixture';
import { recordingNavigator } from '../screen.fixture';
import { SwitchChooseDetails } from './SwitchChooseDetails';
import { limitFault, SwitchChooseDevice } from './SwitchChooseDevice';
import { SwitchChooseMusicCotrollerScene } from './SwitchChooseMusicCotrollerScene/SwitchChooseMusicCotrollerScene';
import { SwitchChooseScene } from './SwitchChooseScene/SwitchChooseScene';
import { SwitchChooseSceneDetails } from './SwitchChooseSceneDetails/SwitchChooseSceneDetails';
import { SwitchPercent } from './SwitchPercent/SwitchPercent';

const {
  BTN_FUNC_ON: ON, BTN_FUNC_CUSTOM: CUSTOM, BTN_FUNC_HUE_TOGGLE: HUE, BTN_FUNC_LEVEL: STEP, BTN_FUNC_LEVEL_TOGGLE: TOGGLE, BTN_FUNC_CURTAIN_ANGLE: ANGLE,
  BTN_FUNC_RHYTHM_DEMO: DEMO, BTN_FUNC_RHYTHM_MODE: RHYTHM, BTN_FUNC_CURTAIN_STOP: STOP, BTN_FUNC_SCENE: SCENE, BTN_FUNC_KEY_ACTION: FUSION, BTN_FUNC_SCENE_TOGGLE: PLAIN,
} = AppGlobals;
const cid = 32771;
const toast = () => feedback.get().toast?.text;

let fixture: CloudHomeFixture;
let opened: { mount(): void; unmount(): void }[];
/** What each page was opened with. */
let params: object[];
let navigator: ReturnType<typeof recordingNavigator>;

beforeEach(async () => {
  fixture = await openJoinedHome();
  opened = [];
  params = [];
  const stack = recordingNavigator();
  const note = (route: string, given: object) => void (stack.visited.push(route), params.push(given));
  navigator = { ...stack, navigate: note, push: note } as Navigator & typeof stack;
});

afterEach(async () => {
  for (const page of opened) page.unmount();
  hideToast();
  await fixture.close();
});

async function open<Page extends (typeof opened)[number]>(page: Page): Promise<Page> {
  opened.push(page);
  page.mount();
  await settled();
  return page;
}

describe('choosing targets', () => {
  const change = (name: string, fields: Partial<DeviceUnitRecord>) => changeUnits(unit => (unit.name === name ? { ...unit, ...fields } : unit));
  const callback = jest.fn();
  const choose = (given: Partial<SwitchChooseDevice['params']>) =>
    open(new SwitchChooseDevice({ apperanceType: 'light', chooseData: [], buttonFun: ON, isNew: true, callback, ...given }, navigator));
  const rows = ({ state }: SwitchChooseDevice) => state.rooms!.flatMap(({ items }) => items.flatMap(item => [item, ...(item.members ?? [])]));
  const names = (page: SwitchChooseDevice) => rows(page).map(({ name }) => name);

  function tick(page: SwitchChooseDevice, ...wanted: string[]): string[] {
    for (const name of wanted) {
      const room = page.state.rooms!.find(known => known.name === name);
      if (room) page.tickRoom(room);
      else page.tickItem(rows(page).find(known => known.name === name)!);
    }
    return page.targets.map(({ name }) => name);
  }

  const lamps = (groups: number, units: number) => [...Array(groups + units).keys()].map(i => ({ isGroup: i < groups, pid: 9, cid }));
  const player = { isGroup: false, pid: 161, cid };

  test.each([
    ['a new panel', ON, true, lamps(8, 8), undefined], ['a new panel', ON, true, lamps(0, 17), 'choose_device_over_tips1'],
    ['a custom key', CUSTOM, true, lamps(1, 7), undefined], ['a custom key', CUSTOM, true, lamps(0, 9), 'choose_device_over_tips2'],
    ['a custom key of an older panel', CUSTOM, false, lamps(0, 1), 'switch_need_update'],
    ['an older panel', ON, false, lamps(6, 0), undefined], ['an older panel', ON, false, lamps(7, 0), 'choose_device_over_tips3'],
    ['an older panel', ON, false, lamps(1, 1), 'choose_device_over_tips3'],
    ['music alone', ON, false, [player], undefined], ['music and a lamp', ON, true, [player, ...lamps(0, 1)], 'music_controller_tips1'],
  ])('checks number and kind of targets for %s (case %#)', (_, func, isNew, targets, fault) => {
    expect(limitFault(func, targets, isNew)).toBe(fault);
  });

  test('offers only devices that the function can control, online or not', async () => {
    change('Bookcase', { pid: 161 });
    AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(({ name }) => name !== 'Desk lamp');
    expect(names(await choose({ buttonFun: HUE }))).toEqual(['Light strip', 'Bed light']);
    const [switched, dimmed, rhythm] = [await choose({}), await choose({ buttonFun: TOGGLE }), await choose({ buttonFun: RHYTHM })].map(names);
    expect(switched.filter(name => !dimmed.includes(name))).toEqual(['Bookcase']);
    expect([rhythm.includes('Desk lamp'), rhythm.includes('Floor lamp')]).toEqual([true, false]);
    expect(names(await choose({ apperanceType: 'curtain', buttonFun: STOP }))).toContain('Roller blind');
  });

  test('lists the current room first, and returns a ticked room as one target', async () => {
    const first = async (given: Partial<SwitchChooseDevice['params']>) => (await choose(given)).state.rooms!.slice(0, 2).map(({ name }) => name);
    expect([await first({ roomId: 3 }), await first({ roomId: 67 }), await first({ roomId: 3, apperanceType: 'curtain' })])
      .toEqual(Array(3).fill(['All devices', 'Bedroom']));
    const page = await choose({ chooseData: [{ controlId: 4, index: 0, isGroup: true }, { apperanceType: 'scene', sceneId: 4, name: '', delayTime: 0, sort: 0 }] });
    expect(tick(page, 'Bedroom', 'Bed light')).toEqual(['Reading lamps', 'Study']);
    page.confirm();
    expect(callback).toHaveBeenLastCalledWith([expect.objectContaining({ name: 'Reading lamps', isGroup: true }), expect.objectContaining({ controlId: 4, isGroup: true })], 'light');
    expect(navigator.visited).toEqual(['back']);
  });

  test('refuses devices that can\'t follow the function, with the reason', async () => {
    changeUnits(unit => ({ ...unit, profileVer: unit.name === 'Desk lamp' ? 6 : 5 }));
    change('Desk lamp', { deviceFunction: [] });
    const refused = async (given: Partial<SwitchChooseDevice['params']>, name: string) => {
      hideToast();
      return [tick(await choose(given), name), toast()];
    };
    expect([await refused({}, 'Desk lamp'), await refused({ isNew: false }, 'Desk lamp')]).toEqual([[[], 'Pls update'], [['Desk lamp'], undefined]]);
    expect([await refused({ buttonFun: DEMO }, 'Bed light'), await refused({ buttonFun: DEMO }, 'Study')]).toEqual([[[], 'Pls update'], [['Study'], undefined]]);
    const angle = { apperanceType: 'curtain', buttonFun: ANGLE } as const;
    const angleFault = 'Please check the Angle Control Curtain';
    expect([await refused(angle, 'Terrace blind'), await refused(angle, 'Roller blind'), await refused(angle, 'Living room')])
      .toEqual([[['Terrace blind'], undefined], [[], angleFault], [[], angleFault]]);
  });

  test('returns the targets of a custom key with the values that were set for them', async () => {
    const page = await choose({ buttonFun: CUSTOM });
    tick(page, 'Desk lamp', 'Light strip');
    page.confirm();
    bridge.sent();
    const details = await open(new SwitchChooseDetails(params[0] as SwitchChooseDetails['params'], navigator));
    // The strip shows the white that the key gives it.
    expect(bridge.sent().map(([name]) => name)).toEqual(['hslSet', 'ctlSet']);
    details.level(details.state.targets!.find(({ name }) => name === 'Desk lamp')!, 40, 1);
    callback.mockClear();
    await details.done();
    expect(callback.mock.calls).toEqual([[expect.arrayContaining([
      expect.objectContaining({ name: 'Desk lamp', level: 40, onOff: true, deltaUv: 32767 }),
      expect.objectContaining({ name: 'Light strip', temperature: 32767, hue: -1, saturation: 65535, deltaUv: 32767 }),
    ]), 'light']]);
    expect(navigator.visited).toEqual(['SwitchChooseDetails', 'back 2']);
  });

  test('keeps the stored values of a custom key, even if its lamp is off', async () => {
    change('Desk lamp', { onOff: false, level: 0 });
    const { controlId, index } = AppGlobals.ALL_DEVICES_UNITS.find(({ name }) => name === 'Desk lamp')!;
    const stored = { controlId, index, isGroup: false, apperanceType: 'light' as const, isLevel: true, isCtl: true, onOff: true, level: 40, temperature: 400, deltaUv: 32767 };
    const page = await choose({ buttonFun: CUSTOM, chooseData: [stored] });
    tick(page, 'Bed light');
    page.confirm();
    const details = await open(new SwitchChooseDetails(params[0] as SwitchChooseDetails['params'], navigator));
    const values = () => details.state.targets!.map(({ name, onOff, level }) => [name, onOff, level]);
    expect(values()).toEqual(expect.arrayContaining([['Desk lamp', true, 40], ['Bed light', false, 0]]));
    AppGlobals.JOIN_MESH = 1;
    for (const target of details.state.targets!) details.toggle(target);
    expect(values()).toEqual(expect.arrayContaining([['Desk lamp', false, 0], ['Bed light', true, 100]]));
    publishUnits();
    await settled();
    expect(values()).toContainEqual(['Desk lamp', false, 0]);
  });
});

describe('choosing scenes', () => {
  const plain = ['Evening', 'Reading', 'Tea'].map((name, i) => ({ sceneId: i + 1, name, icon: 0, sort: i, quick: true, groupId: i === 2 ? 2 : 0, items: [] }));
  const action = { time: 0, type: 'all', target: 'all', action: 'level', parameter: [1], transitionTime: 0 };
  const entry = (id: number, name: string, more: Partial<AdvancedSceneEntry>) => ({ id, name, actionLoopCounter: 0, actionRoundEndTime: 0, actions: [action], ...more });
  const document: SceneDocument = {
    schedule: [], devices: [],
    advancedScene: [
      entry(3, 'Timer', {}), entry(10000, 'Evening', { actions: [{ ...action, action: 'sceneAuto' }] }), entry(10001, 'Waves', { roomId: 2 }),
      entry(10002, 'Party', { actions: [], advancedScenes: [10001], appMode: 13 }), entry(10003, 'Jazz', { roomId: 2, actions: [{ ...action, action: 'castrelScene' }] }),
      entry(10004, 'Radio', { actions: [{ ...action, action: 'harluneMusicPlay' }] }),
    ],
  };
  const callback = jest.fn();

  beforeEach(() => {
    store('homeScene', { scenes: [...plain, { ...plain[0], sceneId: AppGlobals.SCENE_ALL_ON }] } as never);
    store('meshAdvanceSceneDetail' as never, document as never);
  });

  test.each<[number | undefined, string[][]]>([
    [SCENE, [['All devices', 'Evening', 'Reading'], ['All devices', 'Party'], ['All devices', 'Jazz'], ['All devices', 'Radio'], ['Kitchen', 'Tea'], ['Kitchen', 'Waves']]],
    [FUSION, [['All devices', 'Party']]],
    [PLAIN, [['All devices', 'Evening', 'Reading'], ['Kitchen', 'Tea']]],
  ])('offers the scenes that function %s can start, by room', async (buttonFun, expected) => {
    const page = await open(new SwitchChooseScene({ buttonFun, sceneId: 10001, callback }, navigator));
    expect(page.state.rooms!.map(({ name, scenes }) => [name, ...scenes.map(scene => scene.name)])).toEqual(expected);
    page.done();
    page.choose(2);
    page.done();
    expect(callback.mock.calls.slice(-2).map(([sceneId]) => sceneId as number)).toEqual([10001, 2]);
  });

  test('shows a plain scene that a timer stores by its gateway number, and keeps that number', async () => {
    const page = await open(new SwitchChooseScene({ sceneId: 10000, callback }, navigator));
    const rows = page.state.rooms!.flatMap(({ name, scenes }) => scenes.map(scene => `${name}: ${scene.name}${page.isChosen(scene) ? ' ✓' : ''}`));
    expect(rows).toEqual(['All devices: Evening ✓', 'All devices: Reading', 'Kitchen: Tea', 'Kitchen: Waves', 'All devices: Jazz', 'All devices: Radio']);
    page.done();
    expect(callback.mock.lastCall![0]).toBe(10000);
  });

  const pair = (...delays: [sceneId: number, delayTime: number][]) =>
    delays.map(([sceneId, delayTime], sort): ButtonSceneTarget => ({ apperanceType: 'scene', sceneId, name: '', delayTime, sort }));

  test.each([
    ['the one that waits is second', pair([1, 2000], [3, 0]), [[3, 0, 0], [1, 1, 2000]]],
    ['without a delay they keep the order of the list', pair([3, 0], [1, 0]), [[1, 0, 0], [3, 1, 0]]],
  ])('two scenes run one after the other: %s', async (_, chooseData, expected) => {
    const page = await open(new SwitchChooseScene({ buttonFun: CUSTOM, chooseData, callback }, navigator));
    page.choose(2);
    page.done();
    expect([toast(), navigator.visited]).toEqual(['Please select 2 scenes', []]);
    page.choose(2);
    page.done();
    const given = params[0] as SwitchChooseSceneDetails['params'];
    expect(given.chooseData.map(({ sceneId, sort, delayTime }) => [sceneId, sort, delayTime])).toEqual(expected);

    const details = await open(new SwitchChooseSceneDetails(given, navigator));
    details.move(0, 1);
    details.delay(details.state.scenes[1], 65_300);
    details.confirm();
    const [[second], [first]] = expected;
    expect(callback).toHaveBeenLastCalledWith([expect.objectContaining({ sceneId: first, sort: 0, delayTime: 0 }), expect.objectContaining({ sceneId: second, sort: 1, delayTime: 65_300 })], 'scene');
    expect(navigator.visited).toEqual(['SwitchChooseSceneDetails', 'back 2']);
  });
});

test.each<[string, number, number, (page: SwitchPercent) => void, number | undefined]>([
  ['a preset stays', STEP, -15, () => {}, -15],
  ['a typed value stays', TOGGLE, 30, () => {}, 30],
  ['a preset replaces the typed value', TOGGLE, 30, page => page.choose(10), 10],
  ['a typed value replaces the preset', TOGGLE, 10, page => page.type('40'), 40],
  ['an unticked preset is rejected', TOGGLE, 10, page => page.choose(10), undefined],
  ['a step of 0 is rejected', STEP, 10, page => page.type('0'), undefined],
  ['more than 100 is rejected', TOGGLE, 10, page => page.type('101'), undefined],
  ['less than -100 is rejected', ANGLE, 10, page => page.type('-101'), undefined],
  ['a negative angle is accepted', ANGLE, 10, page => page.type('-5'), -5],
])('choosing a percentage: %s', (_, buttonFun, percent, act, expected) => {
  const callback = jest.fn();
  const page = new SwitchPercent({ buttonFun, percent, callback }, navigator);
  act(page);
  page.done();
  expect(callback.mock.calls).toEqual(expected === undefined ? [] : [[expected]]);
  expect(toast()).toBe(expected === undefined ? 'Please enter a percentage(%)' : undefined);
});

test('music tracks show the names of the controller\'s units, and the choice stays until they are read', async () => {
  const controller = 'AA:BB:CC:DD:EE:FF';
  const record = (bdAddr: string, unit: number) => ({ ...fixture.home.units[0], bdAddr, unit, name: `Unit ${unit}`, group: [] });
  store('homeDeviceUnitGroups', { deviceUnits: [record('AA:BB:CC:DD:EE:00', 1), ...[0, 1, 2].map(unit => record(controller, unit))] });
  const callback = jest.fn();
  const track = (musicIndex: number) => open(new SwitchChooseMusicCotrollerScene({ item: { controlId: controller }, musicIndex, musicSceneName: 'Jazz', callback }, navigator));
  const answer = async (last: number, tracks: number[]) => {
    bridge.report('onVendorDataReceived', {
      opcode: VENDOR_OP_LUMENO - 0x8000, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: [last, 0xee, 0xdd, 0xcc, 0xbb, 0xaa], data: [167, 254, 255, tracks.length, ...tracks.flatMap(one => [one, 2])],
    });
    await settled();
  };
  const page = await track(1);
  await answer(0, [5]);
  page.unmount();
  expect(callback).toHaveBeenLastCalledWith({ musicIndex: 1, musicSceneName: 'Jazz' });
  await answer(0xff, []);

  const told = await track(1);
  await answer(0xff, [0, 1, 2]);
  expect(told.state.tracks!.map(({ musicSceneName }) => musicSceneName)).toEqual(['Unit 1', 'Unit 2', '']);
  told.tick(0);
  told.done();
  told.unmount();
  expect(callback).toHaveBeenLastCalledWith({ musicIndex: 0, musicSceneName: 'Unit 1' });
  const cleared = await track(1);
  await answer(0xff, [0, 1]);
  cleared.tick(1);
  cleared.done();
  cleared.unmount();
  expect(callback).toHaveBeenLastCalledWith({ musicIndex: -1, musicSceneName: '' });
});
