import { AppGlobals } from '../../../core/AppGlobals';
import { vendorNumbers } from '../../../core/AppGlobals/protocol';
import { storeHome } from '../../../core/store.fixture';
import type { GatewayScenes } from '../../../core/types/gateway';
import type { ButtonSetting, ButtonTargetItem } from '../../../core/types/vendor';
import { joinMesh, unit } from '../../../mesh/control/fakeMesh';
import { COMPANY, product, useProducts } from '../../../mesh/devices/catalogue.fixture';
import { keyOf, type Target } from '../../choice/targets';
import { changeFunction, faultOf, noJob, parameterOf, pressOn, takeTargets, type ButtonJob } from './button';
import { loopsOf } from './loops';
import { jobOf, type Home } from './stored';

const {
  BTN_FUNC_ON: ON, BTN_FUNC_OFF: OFF, BTN_FUNC_ONOFF_TOGGLE: TOGGLE, BTN_FUNC_CUSTOM: CUSTOM, BTN_FUNC_LEVEL_TOGGLE: LEVEL_TOGGLE, BTN_FUNC_SCENE: SCENE,
  BTN_FUNC_CURTAIN_STOP: STOP, BTN_FUNC_KEY_ACTION: FUSION, BTN_FUNC_HUE_TOGGLE: HUE, BTN_FUNC_LEVEL: LEVEL, BTN_FUNC_NO_USE: NO_USE, BTN_FUNC_CURTAIN_ANGLE: ANGLE,
  BTN_FUNC_SCENE_TOGGLE: TOGGLED,
} = AppGlobals;

const PANEL = '11:12:13:14:15:16';
const WHITE = 37;
const COLOUR = 45;
const LOAD_PANEL = 23;
const CONTROLLER = 212;

const device = (controlId: string, pid: number, more: Partial<Target> = {}) =>
  ({ controlId, index: 0, isGroup: false, name: controlId, apperanceType: 'light', group: [], pid, cid: COMPANY, ...more }) as Target;
const all = [
  device('white', WHITE, { group: [160] }), device('other white', WHITE, { group: [160] }), device('colour', COLOUR), device('curtain', 2, { apperanceType: 'curtain' }),
  device('music', CONTROLLER), device('music', CONTROLLER, { index: 3, name: 'Jazz' }), device(PANEL, LOAD_PANEL, { name: 'Own load' }),
  { ...device('', 0), controlId: 160, isGroup: true, name: 'Whites' } as Target,
];
const [white, otherWhite, colour, curtain, music, , ownLoad, whites] = all;
const gateway: GatewayScenes = {
  advancedScene: [], schedule: [],
  devices: [{ mac: '111213141516', key: 0, func: 'toggle', sceneID: 10_001 }, { mac: '111213141516', key: 1, func: 'next', sceneID: 10_002 }],
};
const home: Home = { targets: new Map(all.map(target => [keyOf(target), target])), scenes: [{ sceneId: 7, name: 'Evening' }], gateway };

beforeEach(() => {
  joinMesh([unit({ controlId: 'white', group: [160], profileVer: 5 }), unit({ controlId: 'colour', profileVer: 6 })]);
  const { APPEARANCE_GENERIC_LIGHT_SOURCE: LIGHT, APPEARANCE_MOTORIZED_SWITCH: SWITCH, QX_PROFILE_FUNCTION_ID_ONOFF: ONOFF } = AppGlobals;
  const loops = (...names: string[]) => ({ light: { loops: names } as never });
  useProducts(product(WHITE, LIGHT, [], loops('ColorTemperature')), product(COLOUR, LIGHT, [], loops('RGB')), product(LOAD_PANEL, SWITCH, [ONOFF]));
});

const place = ({ controlId, index, isGroup }: Target): ButtonTargetItem => ({ controlId, index, isGroup });
const newer = (func: number, more: Partial<ButtonSetting> = {}): ButtonSetting => ({ key: 0, btn: 0, func, scene: 3, per: 3, controlData: [], ...more });
const older = (func: number, more: Partial<ButtonSetting> = {}) => newer(func, { opcode: vendorNumbers.LUMENO_SUBOP_RET_BTNFUNC, scene: 0, ...more });
const scene = (sceneId: number): ButtonTargetItem => ({ apperanceType: 'scene', sceneId, name: '', delayTime: 0, sort: 0 });

describe('the function read from a panel', () => {
  const nameOf = ({ name }: ButtonTargetItem) => name;

  test.each<[string, ButtonSetting | undefined, Partial<ButtonJob> & { names?: string[] }]>([
    ['lamps, without a deleted one', newer(ON, { controlData: [place(white), place(device('gone', 1)), place(whites)] }), { func: ON, loop: 3, names: ['white', 'Whites'] }],
    ['an older panel: a loop', older(21, { scene: 1, controlData: [place(colour)] }), { func: ON, loop: 1 }],
    ['an older panel: plain on', older(7, { controlData: [place(white)] }), { func: ON, loop: 3 }],
    ['an older panel: colours', older(24, { per: 50, controlData: [place(colour)] }), { func: HUE, percent: 50 }],
    ['an older panel: nothing', older(8, { controlData: [{ controlId: '00:00:00:00:00:00', index: 0, isGroup: false }] }), { func: NO_USE, sceneId: -1 }],
    ['the second unit of a curtain is its angle', newer(LEVEL_TOGGLE, { per: 25, controlData: [{ ...place(curtain), index: 1 }] }),
      { func: ANGLE, percent: 25, names: ['curtain'], targets: [expect.objectContaining({ controlId: 'curtain', index: 0 })] }],
    ['a track', newer(TOGGLE, { scene: 2, per: 2, controlData: [place(music)] }), { track: 2, trackName: 'Jazz', loop: 3 }],
    ['custom values, without a deleted scene', newer(CUSTOM, { controlData: [place(white), scene(7), scene(8)] }), { func: CUSTOM, names: ['white', 'Evening'] }],
    ['the white of a colour lamp', newer(CUSTOM, { controlData: [{ ...place(colour), isCtl: true, temperature: 100, deltaUv: 32767 }] }),
      { targets: [expect.objectContaining({ isHsl: true, temperature: 100, deltaUv: 32767 })] }],
    ['a scene from a panel that does not report the kind of press', newer(SCENE, { scene: 300, sceneAuto: true }), { sceneId: 300, isClick: true, isLongClick: false }],
    ['a scene on a long press', newer(SCENE, { scene: 7, isClick: false, isLongClick: true }), { sceneId: 7, isClick: false, isLongClick: true }],
    ['a scene of the gateway', newer(FUSION, { scene: -1 }), { func: SCENE, sceneId: 10_001 }],
    ['a fusion scene', newer(FUSION, { scene: -1, btn: 1 }), { func: FUSION, sceneId: 10_002 }],
    ['a press without a rule on the gateway', newer(FUSION, { scene: -1, btn: 2 }), { func: NO_USE, sceneId: -1 }],
    ['nothing stored, on a panel with a load of its own', undefined, { func: TOGGLE, names: ['Own load'] }],
  ])('%s', (_, stored, { names, ...expected }) => {
    const job = jobOf({ btAddr: PANEL, pid: LOAD_PANEL, cid: COMPANY }, stored?.btn ?? 0, stored, home)!;
    expect(job).toMatchObject(expected);
    if (names) expect(job.targets.map(nameOf)).toEqual(names);
  });

  test('nothing stored, on a panel without loads', () => {
    expect(jobOf({ btAddr: PANEL, pid: 82, cid: COMPANY }, 0, undefined, home)).toEqual(noJob);
  });

  test('targets and scenes that are still loading do not count as deleted', () => {
    const panel = { btAddr: PANEL, pid: 82, cid: COMPANY };
    expect(jobOf(panel, 0, newer(ON, { controlData: [place(white)] }), {})).toBeUndefined();
    expect(jobOf(panel, 0, newer(CUSTOM, { controlData: [scene(8)] }), { targets: home.targets })).toMatchObject({ targets: [{ sceneId: 8 }] });
    const pressed = newer(FUSION, { scene: -1 });
    expect(jobOf(panel, 0, pressed, {})).toMatchObject({ func: NO_USE });
    AppGlobals.HOMEKIT_IP = '10.0.0.5';
    expect(jobOf(panel, 0, pressed, {})).toMatchObject({ func: FUSION, sceneId: -1 });
    AppGlobals.HOMEKIT_IP = '';
  });
});

describe('changing a button', () => {
  test.each<[string, from: number, targets: Target[], to: number, isKept: boolean]>([
    ['on to off', ON, [white, curtain], OFF, true],
    ['custom values to on', CUSTOM, [white], ON, false],
    ['on to stop, with a curtain', ON, [curtain], STOP, true],
    ['on to stop, with a curtain and a lamp', ON, [curtain, white], STOP, false],
    ['on to brightness, with a curtain', ON, [curtain], LEVEL, false],
    ['on to colours, with a music controller', ON, [music], HUE, false],
    ['on to custom values', ON, [white], CUSTOM, false],
  ])('keeps the targets only if they suit the new function: %s', (_, func, targets, to, isKept) => {
    const before = { ...noJob, func, targets, percent: 50 };
    expect(changeFunction(before, to)).toMatchObject({ func: to, percent: 10, targets: isKept ? targets : [] });
    expect(changeFunction(before, func)).toBe(before);
  });

  test('lets another function start with a short press, even if the scene before needed a long one', () => {
    expect(changeFunction({ ...noJob, func: SCENE, sceneId: 7, isClick: false, isLongClick: true }, TOGGLED)).toMatchObject({ isClick: true, isLongClick: false });
  });

  test('keeps sensors active for a newly chosen scene, unless the user has switched that off', () => {
    expect(changeFunction({ ...noJob, func: ON, sceneAuto: false }, SCENE).sceneAuto).toBe(true);
    expect(changeFunction({ ...noJob, func: SCENE, sceneAuto: false }, TOGGLED).sceneAuto).toBe(false);
  });

  test('allows lamps and curtains together as custom values, but no scenes with them', () => {
    const job = { ...noJob, func: CUSTOM, targets: [white, curtain] };
    expect(takeTargets(job, [colour], 'light').targets).toEqual([colour, curtain]);
    expect(takeTargets(job, [scene(7)], 'scene').targets).toEqual([scene(7)]);
    expect(takeTargets({ ...job, targets: [scene(7)] }, [colour], 'light').targets).toEqual([colour]);
    expect(takeTargets({ ...job, func: ON }, [colour], 'light').targets).toEqual([colour]);
  });

  test('keeps the track of a music controller, but not for another controller', () => {
    const job = { ...noJob, func: ON, targets: [music], track: 2, trackName: 'Jazz' };
    const tracks = [music, { ...music, controlId: 'other' }].map(controller => takeTargets(job, [controller], 'light')).map(({ track, trackName }) => [track, trackName]);
    expect(tracks).toEqual([[2, 'Jazz'], [-1, '']]);
  });

  test('keeps at least one kind of press that starts a scene', () => {
    const both = pressOn(noJob, 'isLongClick');
    expect([both, pressOn(both, 'isClick'), pressOn(noJob, 'isClick')].map(({ isClick, isLongClick }) => [isClick, isLongClick])).toEqual([[true, true], [false, true], [true, false]]);
  });
});

describe('what is sent to a panel', () => {
  test.each<[string, Partial<ButtonJob>, number]>([
    ['a percentage', { func: LEVEL_TOGGLE, percent: 10 }, 6553],
    ['the full percentage', { func: LEVEL_TOGGLE, percent: 100 }, 65535],
    ['a step down', { func: LEVEL, percent: -10 }, -6553],
    ['a light mode', { func: ON, targets: [colour], loop: 70 }, 70],
    ['no loop for lamps of two kinds', { func: ON, targets: [colour, white], loop: 70 }, 3],
    ['no loop to switch off', { func: OFF, targets: [colour], loop: 70 }, 3],
    ['a track', { func: OFF, targets: [music], track: 2 }, 2],
    ['a scene', { func: SCENE, sceneId: 7 }, 7],
  ])('%s', (_, part, parameter) => {
    const job = { ...noJob, ...part };
    expect(parameterOf(job, loopsOf(job, home.targets))).toBe(parameter);
  });

  test('the loops that all chosen lamps support, including those in a group', () => {
    const keys = (...targets: Target[]) => loopsOf({ func: TOGGLE, targets }, home.targets).map(({ name, key }) => [name, key]);
    expect([keys(white, otherWhite), keys(whites), keys(colour), keys(whites, colour), keys(ownLoad)]).toEqual([
      [['CCT', 0], ['No', 3]], [['CCT', 0], ['No', 3]], [['RGB', 70], ['No', 3]], [], [],
    ]);
  });

  test.each<[string, Partial<ButtonJob>, string | undefined]>([
    ['no devices', { func: ON }, 'toast24'],
    ['nine targets with custom values', { func: CUSTOM, targets: Array<Target>(9).fill(white) }, 'choose_device_over_tips2'],
    ['sixteen lamps', { func: ON, targets: Array<Target>(16).fill(white) }, undefined],
    ['seventeen lamps', { func: ON, targets: Array<Target>(17).fill(white) }, 'choose_device_over_tips1'],
    ['no scene', { func: SCENE }, 'toast25'],
    ['a deleted scene', { func: SCENE, sceneId: 5 }, 'toast25'],
    ['a scene of the gateway', { func: SCENE, sceneId: 10005 }, undefined],
    ['no function', { func: NO_USE }, undefined],
  ])('is checked for missing or too many targets: %s', (_, part, fault) => {
    storeHome('home', { homeScene: { scenes: [] } });
    expect(faultOf({ ...noJob, ...part }, true)).toBe(fault);
  });
});
