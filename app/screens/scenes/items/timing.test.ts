import type { Navigator } from '../../../core/Screen';
import { hear } from '../../../home/cloudHome.fixture';
import { joinMesh, LAMP, unit } from '../../../mesh/control/fakeMesh';
import { network } from '../../../platform/network';
import type { Target } from '../../choice/targets';
import { recordingNavigator } from '../../screen.fixture';
import { SceneRhythm } from '../SceneRhythm/SceneRhythm';
import { SwitchLoadDelayTime } from '../SwitchLoadDelayTime/SwitchLoadDelayTime';
import { SyncSceneTime } from '../SyncSceneTime/SyncSceneTime';
import { timeText } from './timeText';

const navigator = recordingNavigator();
const other = (name: string, own: Partial<Target> = {}) => ({ ...unit({ name, controlId: name }), isGroup: false, transitionTime: 500, delayTime: 0, rhythmType: '', ...own }) as Target;

beforeEach(() => void navigator.visited.splice(0));

test.each([[0, 'Default'], [1, '0ms'], [800, '800ms'], [1000, '1s'], [1500, '1s500ms'], [59_900, '59s900ms']])('%i ms reads %s', (ms, text) => {
  expect(timeText(ms)).toBe(text);
});

const NONE = 0;
const LEVEL = 17;
const CTL = 19;

describe('the daylight rhythm of a scene item', () => {
  const open = (tag: 'SwitchLoadDelayTime' | 'ColorControl', rhythmValue: number, chooseData: readonly Target[] = []) => {
    const callback = jest.fn();
    const page = new SceneRhythm({ title: '', rhythmValue, tag, chooseData, callback }, navigator);
    page.mount();
    return { page, callback };
  };

  test.each<[string, 'SwitchLoadDelayTime' | 'ColorControl', number, (page: SceneRhythm) => void, number]>([
    ['stays unchanged on going back', 'ColorControl', CTL, page => page.setState({ chosen: NONE }), CTL],
    ['is changed with "Done"', 'ColorControl', NONE, page => (page.setState({ chosen: CTL }), page.done()), CTL],
    ['ends with "Done" if it is no longer offered', 'SwitchLoadDelayTime', CTL, page => page.done(), NONE],
  ])('%s', (_, tag, before, act, after) => {
    const { page, callback } = open(tag, before);
    act(page);
    page.unmount();
    expect(callback.mock.calls).toEqual([[after]]);
  });

  test('is offered without colours to lamps that have none, and copied only to lamps with newer firmware', () => {
    const [lamp, older] = ['Lamp', 'Older lamp'].map(name => other(name, { isLevel: true }));
    const group = other('Group', { isLevel: true, isGroup: true, controlId: 160 } as Partial<Target>);
    joinMesh([unit({ controlId: 'Lamp', profileVer: 28, group: [160] }), unit({ controlId: 'Older lamp', profileVer: 27, group: [160, 161] })]);
    const { page } = open('SwitchLoadDelayTime', LEVEL, [
      lamp, older, group, { ...group, controlId: 161 } as Target, other('Curtain', { isLevel: true, apperanceType: 'curtain' }), other('Relay'),
    ]);
    const copied = jest.spyOn(navigator, 'navigate');
    page.done();
    expect([page.rhythms, page.state, navigator.visited]).toEqual([[NONE, LEVEL], { chosen: LEVEL, isAsking: true }, []]);
    page.copy();
    expect(copied).toHaveBeenCalledWith('SyncSceneTime', { chooseData: [lamp, group], type: 'sceneRhythm', time: LEVEL });
  });

  test('is not copied to a lamp that can only dim, if it changes only the white', () => {
    const lamps = [other('Dimmer', { isLevel: true }), other('White lamp', { isLevel: true, isCtl: true })];
    joinMesh(lamps.map(({ name }) => unit({ controlId: name, profileVer: 28 })));
    const copied = jest.spyOn(navigator, 'navigate');
    const offered = [18, CTL].map(chosen => {
      const { page } = open('ColorControl', NONE, lamps);
      page.setState({ chosen });
      page.done();
      page.copy();
      return (copied.mock.lastCall![1] as { chooseData: readonly Target[] }).chooseData.map(({ name }) => name);
    });
    expect(offered).toEqual([['White lamp'], ['Dimmer', 'White lamp']]);
  });
});

test.each([
  ['a lamp with newer firmware', { isLevel: true }, 28, [true, true]],
  ['a lamp with older firmware', { isLevel: true, rhythmValue: NONE }, 27, [true, false]],
  ['a relay', { isLevel: false }, 28, [false, false]],
  ['a curtain', { isLevel: true, apperanceType: 'curtain' as const }, 28, [false, false]],
  ['a group', { isLevel: true, isGroup: true, controlId: 160, rhythmValue: NONE }, 28, [true, false]],
  ['a group that already has a rhythm', { isLevel: true, isGroup: true, controlId: 160 }, 28, [true, true]],
])('%s offers a fade time and a rhythm if possible, and all times are returned on leaving', (_, own, profileVer, rows) => {
  joinMesh([unit({ profileVer })]);
  const callback = jest.fn();
  const opened: Record<string, { callback(value: number): void }> = {};
  const stack = { ...navigator, navigate: (route: string, params: never) => void (opened[route] = params) } as unknown as Navigator;
  const part = { name: '', controlId: LAMP, isGroup: false, unitIndex: 0, apperanceType: 'light' as const, time: 500, delayTime: 0, rhythmValue: LEVEL, chooseData: [], callback, ...own };
  const page = new SwitchLoadDelayTime(part, stack);
  page.mount();
  expect([page.fades, page.hasRhythm]).toEqual(rows);
  page.openTime('delayTime');
  opened.EditTime.callback(2000);
  page.unmount();
  expect(callback.mock.calls).toEqual([[expect.objectContaining({ controlId: part.controlId, unitIndex: 0, transitionTime: 500, delayTime: 2000, rhythmValue: part.rhythmValue })]]);
});

test('a time is copied only with a network, and only to the devices that were chosen', async () => {
  const [lamp, relay] = [other('Lamp'), other('Relay')];
  const heard = hear('sync_scene_time');
  const connected = jest.spyOn(network, 'state').mockResolvedValue({ type: 'NONE', isConnected: false });
  const page = new SyncSceneTime({ chooseData: [lamp, relay], type: 'sceneRhythm', time: CTL }, navigator);
  page.mount();
  for (const target of [lamp, relay, lamp]) page.choose(target);
  await page.confirm();
  expect([heard, navigator.visited]).toEqual([[], []]);
  connected.mockResolvedValue({ type: 'WIFI', isConnected: true });
  await page.confirm();
  expect([heard, navigator.visited]).toEqual([[{ data: [{ ...relay, rhythmType: 'ctl' }], type: 'sceneRhythm' }], ['back']]);
  page.unmount();
});
