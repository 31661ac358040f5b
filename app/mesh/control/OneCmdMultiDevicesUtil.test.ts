import { AppGlobals } from '../../core/AppGlobals';
import { storeHome } from '../../core/store.fixture';
import { unit } from './fakeMesh';
import { OneCmdMultiDevicesUtil } from './OneCmdMultiDevicesUtil';

const { getAppearanceType, getGroupsByScene, getGroupsOnOff, getGroupsOnOffGroup, getGroupsSwitchButton } = OneCmdMultiDevicesUtil;
const { BTN_FUNC_CUSTOM, BTN_FUNC_OFF, BTN_FUNC_ON, BTN_FUNC_TEMPERATURE } = AppGlobals;

const twelveGroups = Array.from({ length: 12 }, (_, i) => 160 + i);

beforeEach(() => {
  AppGlobals.UUID = 'home';
  AppGlobals.ALL_DEVICES_UNITS = [
    unit({ controlId: 'a:', group: [0, 1, 160] }),
    unit({ controlId: 'b:', group: [0, 1] }),
    unit({ controlId: 'c:', group: [32, 33], apperanceType: 'curtain' }),
    unit({ controlId: 'd:', group: [] }),
    unit({ controlId: 'e:', group: twelveGroups.slice(1) }),
  ];
});

test('switching a unit or a group lists the affected groups with their new state', () => {
  expect(getGroupsOnOff('a:', 0, true)).toEqual([0, 1, 1, 1, 160, 1]);
  expect(getGroupsOnOff('c:', 0, false)).toEqual([32, 0, 33, 0]);
  expect(getGroupsOnOff('d:', 0, true)).toEqual([]);
  expect(getGroupsOnOff('a:', 7, true)).toEqual([]);
  expect(getGroupsOnOffGroup('160', false)).toEqual([0, 0, 1, 0, 160, 0]);
  expect(getGroupsOnOffGroup(33, true)).toEqual([]);
  expect([getAppearanceType('c:', 0), getAppearanceType('x:', 0)]).toEqual(['curtain', 'light']);
});

const item = (target: string | number, onOff: boolean) => (
  typeof target === 'number' ? { destType: 'group', groupId: target, onOff } : { destType: 'unit', bdAddr: target, unit: 0, onOff }
);

test.each([
  ['one lamp on, another off: their group counts as on', [item('a:', false), item('b:', true)], [0, 1, 1, 1, 160, 0]],
  ['a lamp\'s own item outweighs its group\'s', [item('a:', true), item(160, false)], [0, 1, 1, 1, 160, 1]],
  ['curtains affect no group', [item('c:', true), item(33, true)], []],
  ['at most nine groups are listed', [item('e:', true)], twelveGroups.slice(1, 10).flatMap(group => [group, 1])],
])('recalling a scene: %s', (_, items, groups) => {
  storeHome('home', { homeScene: { scenes: [{ sceneId: 4, items: [item('b:', false)] }, { sceneId: 5, items }] } });
  expect(getGroupsByScene(5)).toEqual(groups);
  expect(getGroupsByScene(6)).toEqual([]);
});

test('a panel button lists the groups of its targets with their new state', () => {
  const targets = [{ isGroup: true, controlId: 160, index: 0, onOff: false }, { isGroup: false, controlId: 'b:', index: 0, onOff: true }];
  expect(getGroupsSwitchButton(BTN_FUNC_ON, targets)).toEqual([0, 1, 1, 1, 160, 1]);
  expect(getGroupsSwitchButton(BTN_FUNC_OFF, targets)).toEqual([0, 0, 1, 0, 160, 0]);
  expect(getGroupsSwitchButton(BTN_FUNC_CUSTOM, targets)).toEqual([0, 1, 1, 1, 160, 0]);
  expect(getGroupsSwitchButton(BTN_FUNC_TEMPERATURE, targets)).toEqual([]);
  expect(getGroupsSwitchButton(BTN_FUNC_ON, [{ isGroup: false, controlId: 'e:', index: 0 }])).toHaveLength(18);
});
