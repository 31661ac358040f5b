import { AppGlobals } from '../../../core/AppGlobals';
import type { DeviceUnit, GroupRecord, RhythmPoint, SceneRecord } from '../../../core/types/cloud';
import type { QuickOperationItem } from '../../../core/types/home';
import type { DeviceUnitRecord, UnitView } from '../../../core/types/mesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { RecordingBridge } from '../../../mesh/QxBleApi/recording';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { type CloudHomeFixture, hear, openCloudHome, settled, store } from '../../cloudHome.fixture';
import { QuickSceneUtil } from './index';

const LAMP = 'AA:01';
const COMPANY = 32771;
const CURTAIN = 80;

let at: CloudHomeFixture;
let bridge: RecordingBridge;

const view = (controlId: string, fields: Partial<UnitView> = {}) => ({
  controlId, index: 0, name: 'mesh name', apperanceType: 'light', group: [], onOff: false, isHsl: false, isCtl: false, isLevel: false, pid: 1, cid: COMPANY, ...fields,
}) as UnitView;
const group = (groupId: number, fields: Partial<GroupRecord> = {}) =>
  ({ groupId, name: `Group ${groupId}`, groupType: 'groupGroupType', quick: true, rhythmEffective: false, ...fields }) as GroupRecord;
const unit = (bdAddr: string, fields: Partial<DeviceUnit> = {}) => ({ bdAddr, unit: 0, name: 'Lamp', quick: true, pid: 9, cid: COMPANY, appId: 0, attr: {}, ...fields }) as DeviceUnit;

beforeEach(async () => {
  at = await openCloudHome();
  bridge = RecordingBridge.install();
  PingUtil.PING_STATUS = PingUtil.PING_FINISH;
  loadProducts([
    { productId: 9, companyId: COMPANY, deviceType: '1984', functions: [2, 3, 14], attributes: {} },
    { productId: CURTAIN, companyId: COMPANY, deviceType: '1860', functions: [3], attributes: { curtainType: 'openingAndClosing' } },
  ]);
  store('homeGroup', { groups: [] });
  store('homeDeviceUnit', { deviceUnits: [] });
});
afterEach(() => at.close());

const soon = (ms = 40) => new Promise(resolve => setTimeout(resolve, ms));

describe('quick operations', () => {
  /** The tiles between the climate tile and the one that adds more. */
  async function tiles(units: UnitView[]): Promise<QuickOperationItem[]> {
    const heard = hear('quick_data');
    await QuickSceneUtil.showShortcuts(units);
    await soon();
    expect(heard.length).toBe(1);
    expect([heard[0][0], heard[0][heard[0].length - 1]]).toMatchObject([{ btAddr: -3, systemType: '' }, { btAddr: -1 }]);
    return heard[0].slice(1, -1);
  }

  test('a group shows what its lamps can and do, and is offline without any', async () => {
    store('homeGroup', { groups: [group(0), group(160), group(161), group(162, { quick: false })] });
    const shown = await tiles([
      view('A:1', { group: [0, 160], isHsl: true, isLevel: true }), view('A:2', { group: [160], onOff: true, apperanceType: 'curtain', pid: CURTAIN }),
      view('A:3', { group: [161], apperanceType: 'switch' }),
    ]);
    expect(shown).toMatchObject([
      { quickId: 0, name: 'All devices', isLine: true, onOff: false },
      { quickId: 160, name: 'Group 160', isLine: true, onOff: true, isHsl: true, isCtl: false, isLevel: true, apperanceType: 'curtain', pid: CURTAIN },
      { quickId: 161, isLine: false, apperanceType: 'light' },
    ]);
  });

  test('a unit shows its own state, and every tile counts as online until the ping is finished', async () => {
    store('homeDeviceUnit', { deviceUnits: [unit(LAMP), unit('AA:02', { pid: CURTAIN }), unit('AA:03', { pid: 12345 }), unit('AA:04', { quick: false })] });
    expect(await tiles([view(LAMP, { onOff: true })])).toMatchObject([
      { quickId: LAMP, name: 'Lamp', onOff: true, isLine: true, isHsl: true, isLevel: true, isCtl: false },
      { quickId: 'AA:02', onOff: false, isLine: false, apperanceType: 'curtain' },
      { quickId: 'AA:03', apperanceType: 'light', isHsl: false, isLevel: false },
    ]);
    PingUtil.PING_STATUS = PingUtil.PING_STATUS_FINISH;
    expect((await tiles([])).map(tile => 'isLine' in tile && tile.isLine)).toEqual([true, true, true]);
    await settled();
  });

  test('only the last of several quick updates is published, and none after the user has left the home', async () => {
    store('homeDeviceUnit', { deviceUnits: [unit(LAMP)] });
    const heard = hear('quick_data');
    await QuickSceneUtil.showShortcuts([view(LAMP)]);
    await QuickSceneUtil.showShortcuts([view(LAMP, { onOff: true })]);
    await soon();
    expect(heard).toMatchObject([[{}, { onOff: true }, {}]]);
    await QuickSceneUtil.showShortcuts([]);
    AppGlobals.UUID = 'hillcrest';
    await soon();
    expect(heard.length).toBe(1);
  });

  test('several quick updates in a home that isn\'t cached yet load its lists once', async () => {
    store('homeGroup', undefined);
    store('homeDeviceUnit', undefined);
    const heard = hear('quick_data');
    await Promise.all([1, 2, 3].map(() => QuickSceneUtil.showShortcuts([])));
    await soon();
    expect([at.arrived().filter(what => what.includes('/homes/')).length, heard.length]).toEqual([2, 1]);
  });

  test('lamps are shown before a slow server returns the groups, which are then added', async () => {
    at.home.groups = [group(160)];
    store('homeGroup', undefined);
    store('homeDeviceUnit', { deviceUnits: [unit(LAMP)] });
    at.installation.faults.push({ route: 'GET /api-home/v5/homes/lakeside/groups', kind: 'slow', value: 2200, times: 1 });
    const heard = hear('quick_data');
    const building = QuickSceneUtil.showShortcuts([]);
    // The mesh is quicker than the server.
    AppGlobals.ALL_DEVICES_UNITS = [view(LAMP) as unknown as DeviceUnitRecord];
    await building;
    await soon();
    expect(heard.pop()).toMatchObject([{}, { quickId: LAMP, isLine: true }, {}]);
    while (!heard.length) await new Promise(resolve => setTimeout(resolve, 10));
    expect(heard.pop()).toMatchObject([{}, { quickId: 160 }, { quickId: LAMP }, {}]);
  });

  test('groups that arrive while the lamps are still loading are shown beside them', async () => {
    at.home.units = [unit(LAMP)];
    store('homeGroup', undefined);
    store('homeDeviceUnit', undefined);
    const heard = hear('quick_data');
    const building = QuickSceneUtil.showWithGroups([], [], []);
    store('homeGroup', { groups: [group(160)] });
    await building;
    await soon();
    expect(heard).toMatchObject([[{ quickId: 160 }, { quickId: LAMP }, {}]]);
  });

  test('an unpinned tile disappears at once, but stays with an error if the server rejects it', async () => {
    at.home.groups = [group(160)];
    store('homeGroup', { groups: [group(160)] });
    store('homeDeviceUnit', { deviceUnits: [unit('AA:99')] });
    const heard = hear('quick_data');
    expect(await QuickSceneUtil.deleteQuick(160, 0, true)).toBeUndefined();
    expect(await QuickSceneUtil.deleteQuick('AA:99', 0, false)).toBe('device unit not found');
    await soon();
    expect(at.home.groups[0].quick).toBe(false);
    expect(heard.pop()).toMatchObject([{}, { quickId: 'AA:99' }, {}]);
  });
});

test('scene tiles hold the pinned scenes in their order; an empty list is read again', async () => {
  const scene = (sceneId: number, sort: number, quick = true) => ({ sceneId, sort, quick, name: '', icon: 0, groupId: 0, items: [] }) as SceneRecord;
  store('homeScene', { scenes: [] });
  at.home.scenes = [scene(1, 2), scene(2, 1), scene(3, 0, false)];
  const heard = hear('scene_data');
  await QuickSceneUtil.showStoredScenes();
  QuickSceneUtil.showScenes(undefined);
  expect(heard.map(tiles => tiles.map(({ sceneId }) => sceneId))).toEqual([[2, 1, -1], [-1]]);
});

describe('a group that a sensor turned on', () => {
  const reached = (groupId: number) => {
    QuickSceneUtil.showGroupOn(groupId, 4, 40);
    return bridge.sent().map(([name]) => name).filter(name => name !== 'getVirtualAddr');
  };

  beforeEach(() => {
    const member = (bdAddr: string, groupId: number) => unit(bdAddr, { group: [groupId] });
    store('homeGroup', { groups: [group(160), group(161, { rhythmEffective: true }), group(162, { rhythmEffective: true })] });
    store('homeDeviceUnit', { deviceUnits: [unit(LAMP), unit('AA:02')] });
    store('homeDeviceUnitGroups', { deviceUnits: [member(LAMP, 160), member('AA:02', 160), member('AA:03', 161)] });
    store('homeRhythm', { rhythms: [0, 1, 2, 3, 4, 5].map(key => ({ destType: 'group', groupId: 161, key, level: 50, temp: 50, time: `${4 * key}:00` }) as RhythmPoint) });
    AppGlobals.ALL_DEVICES_UNITS = [view('AA:02', { onOff: true }) as unknown as DeviceUnitRecord];
    AppGlobals.ALL_DEVICES = [LAMP, 'AA:02', 'AA:03'].map(btAddrStr => ({ btAddrStr, vAddr: [1, 2, 3, 4] }) as never);
  });

  test('shows its members as on, and requests their real states', () => {
    expect(reached(160)).toEqual(['setDeviceOnOff', 'setGroupOnoff', 'allDevicesStatus']);
    expect(reached(161).length).toBeGreaterThan(1);
  });

  test('stays unchanged if its rhythm has no points, and missing lists are loaded', async () => {
    expect(reached(162)).toEqual([]);
    expect(reached(199)).toEqual([]);
    store('homeGroup', undefined);
    expect(reached(160)).toEqual([]);
    await settled();
    expect(at.arrived()).toEqual(['GET /api-home/v5/homes/lakeside/groups?homeUid=lakeside']);
  });
});
