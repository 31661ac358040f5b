import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import type { SceneItem, SceneRecord } from '../../core/types/cloud';
import type { BridgeDevice } from '../../core/types/mesh';
import { bridge, joinMesh, LAMP, unit } from '../../mesh/control/fakeMesh';
import { openCloudHome, settled, store, type CloudHomeFixture } from '../cloudHome.fixture';
import { forgettings } from '../data/forgettings';
import { deletePlainScene } from '../scenes/plainScenes';
import { beginGroup, beginScene, finishForgetting } from './forgetting';

const scene: SceneRecord = {
  sceneId: 7, name: 'Evening', icon: 0, sort: 0, quick: false, groupId: 0, items: [{ destType: 'unit', bdAddr: LAMP, unit: 0 } as SceneItem],
};

let at: CloudHomeFixture;
beforeEach(async () => {
  at = await openCloudHome();
  joinMesh([]);
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', ALL_DEVICES: [] });
  at.home.scenes.push(structuredClone(scene));
  store('homeScene', { scenes: [structuredClone(scene)] });
  forgettings.settle('lakeside', ...forgettings.read('lakeside'));
  await deletePlainScene(scene);
  await settled();
  bridge.sent();
});
afterEach(() => at.close());

/** What the lamp hears of the scene when it has power again. */
async function comeBack(): Promise<unknown[]> {
  joinMesh([unit({})]);
  const device = { btAddrStr: LAMP, vAddr: [0, 0, 0, 1], unitInfoList: [{ groupList: [0] }] } as unknown as BridgeDevice;
  Object.assign(AppGlobals, { UUID: 'lakeside', ALL_DEVICES: [device] });
  const finishing = finishForgetting();
  await settled();
  const told = bridge.sent().filter(([name]) => name === 'sceneDel').map(([, , unitIndex, sceneId]) => [unitIndex, sceneId]);
  bridge.report('onSceneRegDeleteStatus', { status: 0, srcType: 2, addr: LAMP.split(':').reverse().map(byte => parseInt(byte, 16)), unitIndex: 0 });
  if (told.length) await finishing;
  return told;
}

test.each<[string, Partial<SceneRecord> | undefined, boolean, number]>([
  ['forgets it', undefined, true, 0],
  ['stays out of the next one under its number', { items: [{ destType: 'unit', bdAddr: 'AA:02', unit: 0 } as SceneItem] }, true, 0],
  ['waits until it is known who belongs to the next one', { items: [] }, false, 1],
  ['keeps its part of the next one', {}, false, 0],
])('a lamp that had no power when its scene was deleted %s', async (_, next, isTold, left) => {
  if (next) at.home.scenes.push({ ...structuredClone(scene), ...next });
  expect(await comeBack()).toEqual(isTold ? [[AppGlobals.UNIT_MASK_ALL, 7]] : []);
  expect(forgettings.read('lakeside')).toHaveLength(left);
});

test('of 1,000 lamps that are away the phone keeps little, whatever is made meanwhile, and one word tells them all when they are back', async () => {
  const lamps = Array.from({ length: 1000 }, (_, id) => `AA:BB:CC:00:${[id >> 8, id & 255].map(byte => byte.toString(16).padStart(2, '0').toUpperCase()).join(':')}`);
  Object.assign(AppGlobals, { UUID: 'lakeside', ALL_DEVICES: [] });
  store('forgettings', undefined);
  store('homeDevice', { devices: lamps.map(bdAddr => ({ bdAddr, pid: 9, cid: 32771 })) } as never);
  const kept = () => (['forgettings', 'missedNumbers'] as const).map(name => String(ConfigStore.getValue(homeKey('lakeside', name))).length);
  for (let id = 1; id <= 30; id++) {
    void beginScene(id);
    beginGroup(id);
  }
  await settled();
  expect(Math.max(...kept())).toBeLessThan(50_000);

  const devices = lamps.map(btAddrStr => ({ btAddrStr, vAddr: [0, 0, 0, 1], unitInfoList: [{ groupList: [0] }] }));
  Object.assign(AppGlobals, { ALL_DEVICES: devices });
  at.home.scenes = [];
  bridge.sent();
  await finishForgetting();
  expect(bridge.sent()).toHaveLength(30);
  expect(Math.max(...kept())).toBeLessThan(50);
}, 20_000);
