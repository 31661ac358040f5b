import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, readJson } from '../../core/ConfigStore';
import { storeKeys } from '../../core/store.fixture';
import type { LocalMesh } from '../../core/types/localHome';
import type { UnitView } from '../../core/types/mesh';
import { hear } from '../cloudHome.fixture';
import { DemoDataUtil } from './DemoDataUtil';
import { VisiterDataUtil } from './VisiterDataUtil';

const LAMP = '11:22:33:00:00:01';

const view = (controlId: string, fields: Partial<UnitView> = {}) =>
  ({ controlId, index: 0, name: 'Own name', apperanceType: 'light', group: [], onOff: false, isHsl: false, isCtl: false, isLevel: true, ...fields }) as UnitView;

describe('the demo home', () => {
  const open = (mesh: Partial<LocalMesh>) => {
    AppGlobals.UUID = '1111';
    storeKeys({ data: { data: [{ uuid: '1111', netData: [{ rooms: [], groups: [], devices: [], quick: [], scene: [], ...mesh }] }] } });
    return () => readJson('data')!.data[0].netData[0];
  };

  test('shows climate and bus systems, units and groups, under the names that they have now', () => {
    const saved = open({
      rooms: [{ roomId: 1, name: 'Study', groups: [], sort: 0 }],
      devices: [{ btAddr: LAMP, index: 0, name: 'null' } as never],
      quick: [
        { type: 'group', controlId: 1, index: 0, name: 'Living room' }, { type: 'light', controlId: LAMP, index: 0, name: 'Lamp' },
        { type: 'group', controlId: 170, index: 0, name: 'Gone' },
      ],
      airSystem: [{ name: 'fresh', gatewayIp: '1', systemType: 'newAir' }, { name: 'air', gatewayIp: '2' }],
    });
    storeKeys({ busSystem: { devices: [{}] } });
    const heard = hear('quick_data');
    DemoDataUtil.initQuickDemo([view(LAMP), view('AA', { group: [1], onOff: true, isCtl: true, apperanceType: 'switch' })]);
    expect(heard).toMatchObject([[
      { btAddr: -3, name: 'air', gatewayIp: '2', port: '3334', systemType: 'air' }, { btAddr: -3, name: 'fresh' }, { btAddr: -2 },
      { quickId: LAMP, name: 'Own name', isLine: true },
      { quickId: 1, name: 'Study', onOff: true, isCtl: true, isLevel: true, apperanceType: 'switch' }, { quickId: 170, name: 'Gone', onOff: false },
      { btAddr: -1 },
    ]]);
    expect(saved().quick[0].name).toBe('Study');

    const changes = hear('create');
    DemoDataUtil.deleteQuick(LAMP, 0);
    DemoDataUtil.deleteQuick(LAMP, 0);
    expect([saved().quick.length, changes]).toEqual([2, [3, 3]]);
  });

  test('shows its pinned scenes in order, and nothing if it doesn\'t exist', () => {
    const scene = (sceneId: number, sort: number, quick: boolean) => ({ sceneId, sort, quick, name: '', icon: 1, groupId: 0 });
    open({ scene: [scene(256, 1, true), scene(1, 0, true), scene(2, 2, false)] });
    const heard = hear('scene_data');
    DemoDataUtil.initSceneDemo();
    expect(heard.map(tiles => tiles.map(({ sceneId }) => sceneId))).toEqual([[1, 256, -1]]);

    ConfigStore.putValue('data', '0');
    const others = [hear('quick_data'), hear('create')];
    DemoDataUtil.initSceneDemo();
    DemoDataUtil.initQuickDemo([]);
    DemoDataUtil.deleteQuick(1, 0);
    expect([heard.length, ...others]).toEqual([1, [], []]);
  });
});

describe('a visitor', () => {
  test('sees the shared tiles whose units the mesh reports', () => {
    AppGlobals.VISITER_AIR_SYSTEM = [{ name: 'air', systemType: 'orvane', gatewayIp: '1' }];
    AppGlobals.VISITER_QUICK = [{ destType: 'unit', bdAddr: LAMP, unit: 0, name: 'Lamp' }, { destType: 'group', groupId: 5, name: 'Study' }, { destType: 'unit', bdAddr: 'AA', unit: 0, name: 'Gone' }];
    const heard = hear('quick_data');
    VisiterDataUtil.initQuickVisiter([view(LAMP, { group: [5], onOff: true })]);
    expect(heard).toMatchObject([[{ systemType: 'orvane' }, { quickId: LAMP, name: 'Lamp' }, { quickId: 5, onOff: true }, { btAddr: -1 }]]);
  });

  test('has the scenes "all on" and "all off" if none was shared, and only light rooms', () => {
    AppGlobals.VISITER_SCENES = [];
    const heard = [hear('scene_data'), hear('scene_data_room')];
    VisiterDataUtil.initPage1SceneVisiter();
    VisiterDataUtil.initSceneVisiter();
    for (const [tiles] of heard) expect(tiles.map(({ sceneId }) => sceneId)).toEqual([256, 257, -1]);
    AppGlobals.VISITER_ROOMS = [0, 31, 32].map(roomId => ({ roomId, name: 'Room' }));
    expect(VisiterDataUtil.initRoom()).toEqual([{ groupId: 31, name: 'Room' }]);
  });
});
