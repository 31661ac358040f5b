import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { readJson, writeJson } from '../../core/ConfigStore';
import { feedback, hideToast } from '../../core/feedback';
import { readHome } from '../../core/homeDocuments';
import type { AdvancedSceneEntry, GatewayScenes } from '../../core/types/gateway';
import { hear, settled, store, type CloudHomeFixture } from '../../home/cloudHome.fixture';
import { gatewayScenes } from '../../home/scenes/AdvanceSceneUtil';
import { presetScenes } from '../../home/scenes/presetScenes';
import { bridge } from '../../mesh/control/fakeMesh';
import { writeDemoHome } from '../../mesh/demo/demoHome';
import { changeUnits } from '../../mesh/devices/units';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { openJoinedHome } from '../choice/home.fixture';
import { recordingNavigator } from '../screen.fixture';
import { ChangeRoomScene } from './ChangeRoomScene/ChangeRoomScene';
import { SelectPresetScene } from './SelectPresetScene/SelectPresetScene';

const SCENES = '/api-home/v5/homes/lakeside/scenes';
const LIVING_ROOM = 1;

let fixture: CloudHomeFixture;
let navigator: ReturnType<typeof recordingNavigator>;
let shown: { unmount(): void };
const toast = () => feedback.get().toast?.text;
const refuse = (route: string) => void fixture.installation.faults.push({ route, kind: 'error', value: 'locked' });
const roomOf = (sceneId: number) => [fixture.home.scenes, readHome('homeScene')!.scenes].map(scenes => scenes.find(scene => scene.sceneId === sceneId)!.groupId);

beforeEach(async () => {
  fixture = await openJoinedHome();
  Object.assign(AppGlobals, { JOIN_MESH: 1, AUTHORITY: 'owner' });
  store('homeScene', { scenes: fixture.home.scenes });
  navigator = recordingNavigator();
  fixture.arrived();
});
afterEach(async () => {
  shown.unmount();
  hideToast();
  jest.restoreAllMocks();
  AppGlobals.MESH_DEMO = 0;
  await fixture.close();
});

function mount<Page extends { mount(): void; unmount(): void }>(page: Page): Page {
  shown = page;
  page.mount();
  return page;
}

function enterDemo(): void {
  Object.assign(AppGlobals, { MESH_DEMO: 1, UUID: '1111', AUTHORITY: AppGlobals.ADMIN });
  writeDemoHome();
}

describe('preset scenes', () => {
  const [BRIGHT, SOFT, CLOSE_ALL] = presetScenes;
  const made = () => fixture.home.scenes.filter(({ groupId }) => groupId === LIVING_ROOM).map(({ name }) => name);

  function open(...ticked: typeof presetScenes): SelectPresetScene {
    const page = mount(new SelectPresetScene({ roomId: LIVING_ROOM }, navigator));
    for (const preset of ticked) page.tick(preset);
    return page;
  }

  test('each lamp of the room stores what it can show, and the scene is there with its items', async () => {
    const heard = [hear('loading'), hear('create')];
    await open(CLOSE_ALL, BRIGHT).confirm();
    expect([made(), heard, navigator.visited]).toEqual([['Bright', 'Close all'], [[], [2]], ['back']]);

    const scene = readHome('homeScene')!.scenes.find(({ name }) => name === 'Bright')!;
    expect(scene).toEqual(fixture.home.scenes.find(({ name }) => name === 'Bright'));
    const sent = bridge.sent();
    expect(sent).toContainEqual(['setSceneName', -128, scene.sceneId, 'Bright#1']);
    const stored = sent.filter(([call, , , id]) => call === 'sceneAddWithParameter' && id === scene.sceneId).map(([, , , , functionId, parameter]) => [functionId, parameter]);
    const units = AppGlobals.ALL_DEVICES_UNITS.filter(({ apperanceType, group }) => apperanceType === 'light' && group.includes(LIVING_ROOM));
    const FULL = [255, 255];
    expect(units.length).toBeGreaterThan(2);
    expect(stored).toEqual(units.map(({ isHsl, isCtl, isLevel }) => (
      isHsl || isCtl ? [4, [...FULL, ...FULL, 0, 0]] : isLevel ? [3, [...FULL, 0, 0, 0, 0]] : [2, [1, 0, 0, 0, 0, 0]]
    )));
  });

  test('a lamp that has only colours keeps its hue, at full saturation', async () => {
    const { controlId } = AppGlobals.ALL_DEVICES_UNITS.find(({ apperanceType, group }) => apperanceType === 'light' && group.includes(LIVING_ROOM))!;
    changeUnits(unit => (unit.controlId === controlId ? { ...unit, pid: 0, isHsl: true, isCtl: false, hue: 200, saturation: 9000 } : unit));
    await open(BRIGHT).confirm();
    expect(bridge.sent().filter(([call]) => call === 'sceneAddWithParameter').map(([, , , , ...part]) => part.slice(0, 2))).toContainEqual([5, [255, 255, 200, 0, 255, 255]]);
  });

  test.each(['createScene', 'updateScene'] as const)('keep the page open with the remaining ones ticked if %s fails', async step => {
    const heard = [hear('loading'), hear('create')];
    const before = fixture.home.scenes.length;
    const page = open(BRIGHT, SOFT, CLOSE_ALL);
    const accept = SceneService[step] as () => Promise<never>;
    jest.spyOn(SceneService, step).mockImplementationOnce(accept).mockResolvedValueOnce({ error: 'locked' } as never);
    await page.confirm();
    expect([toast(), heard[0], heard[1][0], navigator.visited, [...page.state.ticked]]).toEqual(['locked', [], 2, [], [SOFT, CLOSE_ALL]]);
    await settled();
    // No scene without a name is left behind.
    expect([made(), fixture.home.scenes.length]).toEqual([['Bright'], before + 1]);
    await page.confirm();
    expect([made(), navigator.visited]).toEqual([['Bright', 'Soft', 'Close all'], ['back']]);
  });

  test('can\'t be created by a member, and are not sent in the virtual experience', async () => {
    AppGlobals.AUTHORITY = AppGlobals.USER;
    const page = open(BRIGHT);
    await page.confirm();
    expect(navigator.visited).toEqual([]);
    enterDemo();
    await page.confirm();
    expect([navigator.visited, fixture.arrived(), bridge.sent()]).toEqual([['back'], [], []]);
  });
});

describe('scenes of other rooms', () => {
  async function open(type: string): Promise<ChangeRoomScene> {
    const page = mount(new ChangeRoomScene({ roomId: LIVING_ROOM, type }, navigator));
    await settled();
    return page;
  }

  const listed = ({ state }: ChangeRoomScene) => state.rooms?.map(({ name, scenes }) => [name, ...scenes.map(scene => scene.name)]);
  const tick = (page: ChangeRoomScene, ...names: string[]) =>
    page.state.rooms!.flatMap(({ scenes }) => scenes).filter(({ name }) => names.includes(name)).forEach(scene => page.tick(scene));

  test('are moved one by one: one that the server refuses stays where it is', async () => {
    const page = await open('scene');
    expect(listed(page)).toEqual([['All devices', 'Evening', 'Reading']]);
    tick(page, 'Evening', 'Reading');
    refuse(`PUT ${SCENES}/sceneId/2`);
    await page.confirm();
    expect(navigator.visited).toEqual(['back']);
    await settled();
    expect([roomOf(1), roomOf(2), toast()]).toEqual([[1, 1], [0, 0], 'locked']);
    expect(listed(await open('scene'))).toEqual([['All devices', 'Reading'], ['Living room', 'Evening']]);
  });

  test('can\'t be moved by a member', async () => {
    const page = await open('scene');
    tick(page, 'Evening');
    AppGlobals.AUTHORITY = AppGlobals.USER;
    await page.confirm();
    expect([fixture.written(), navigator.visited]).toEqual([[], []]);
  });

  test('are only moved on the phone in the virtual experience', async () => {
    enterDemo();
    const document = readJson('data')!;
    document.data[0].netData[0].scene.push({ sceneId: 3, name: 'Tea', icon: 0, sort: 2, quick: true, groupId: 2 });
    writeJson('data', document);
    const heard = hear('create');
    const page = await open('scene');
    tick(page, 'Tea');
    await page.confirm();
    expect([readJson('data')!.data[0].netData[0].scene.map(({ groupId }) => groupId), heard]).toEqual([[0, 0, 1], [2]]);
    expect([fixture.arrived(), bridge.sent()]).toEqual([[], []]);
  });

  test('dynamic ones move once the gateway has accepted', async () => {
    const action = { time: 0, type: 'group', target: '0', action: 'onoff', parameter: [1], transitionTime: 0 };
    const entry = (id: number, name: string, more: Partial<AdvancedSceneEntry> = {}): AdvancedSceneEntry =>
      ({ id, name, icon: 0, actionLoopCounter: 0, actionRoundEndTime: 0, actions: [action], ...more });
    const kept: GatewayScenes = {
      schedule: [], devices: [],
      advancedScene: [entry(10000, 'Party'), entry(10001, 'Wrapper', { actions: [{ ...action, action: 'scene', parameter: [1] }] }), entry(10002, 'Rain', { roomId: 2 }), entry(10003, 'Own', { roomId: 1 })],
    };
    Object.assign(RemoteUtil, { GET_ADVANCE_SCHEDULE_BY_GATEWAY: true });
    jest.spyOn(gatewayScenes, 'read').mockResolvedValue(kept);
    const change = jest.spyOn(gatewayScenes, 'change').mockResolvedValueOnce(undefined).mockImplementation(async edit => edit(kept));
    const page = await open('advancedScene');
    expect(listed(page)).toEqual([['All devices', 'Party'], ['Living room', 'Own'], ['Kitchen', 'Rain']]);
    tick(page, 'Rain');
    await page.confirm();
    expect([toast(), navigator.visited, page.state.chosen.size]).toEqual(['Operation failed', [], 1]);
    await page.confirm();
    expect([toast(), navigator.visited, change.mock.calls.length]).toEqual(['Successful operation', ['back'], 2]);
    expect(kept.advancedScene.map(({ roomId }) => roomId)).toEqual([undefined, undefined, 1, 1]);
    Object.assign(RemoteUtil, { GET_ADVANCE_SCHEDULE_BY_GATEWAY: false });
  });
});
