import type { SceneItem } from '../../core/types/cloud';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { AppGlobals } from '../../core/AppGlobals';
import { airItemOf, airValuesOf, groupValues, isItemOf, itemOf, reportedValues, spreadItem, type Reported, type SceneAirRow, type SceneGroupRow, type SceneUnitRow } from './sceneRows';

const CTL = 4;
const HSL = 5;

beforeAll(() => loadProducts(AppGlobals.APPERANCE));

const shown = (own: Partial<Reported>): Reported =>
  ({ onOff: true, isLevel: true, level: 60, temperature: 7000, hue: 900, saturation: 50, deltaUv: 2, functionId: CTL, ...own });
const lamp = (own: Partial<SceneUnitRow> = {}): SceneUnitRow => ({
  isGroup: false, controlId: 'A:1', index: 0, name: 'Lamp', apperanceType: 'light', group: [0, 1], pid: 45, cid: 32771, isHsl: true, isCtl: true,
  ...shown({}), transitionTime: 500, delayTime: 2000, rhythmType: 'ctl', ...own,
});
const group = (groupId: number, own: Partial<SceneGroupRow> = {}): SceneGroupRow => ({ ...lamp(), name: 'Group', ...own, isGroup: true, controlId: groupId, index: 0 });
const air: SceneAirRow = { controlId: 'A:9', index: 1, name: 'Heating', apperanceType: 'HVAC', airType: 2, mode: 8, settingTemperature: 24.5, windSpeed: 2 };

test.each<[string, boolean, Partial<Reported>, object]>([
  ['white', true, {}, { level: 60, temperature: 7000, hue: -1 }],
  ['a colour', true, { functionId: HSL }, { level: 60, temperature: -1, hue: 900 }],
  ['a lamp without colours', false, { functionId: 3 }, { level: 60, temperature: 7000, hue: -1 }],
  ['a lamp that is off', false, { onOff: false }, { onOff: false, level: 0 }],
])('a member of a scene is stored with its current state: %s', (_, isHsl, report, values) => {
  expect(reportedValues(isHsl, shown(report))).toMatchObject(values);
});

test('a group is stored with the state of the last of its brightest members', () => {
  const members = [shown({ level: 30 }), shown({ level: 80, temperature: 1 }), shown({ level: 80, temperature: 2 })];
  expect(groupValues(group(160, { level: 100 }), members)).toMatchObject({ level: 80, temperature: 2 });
  const dimmer = shown({ level: 90, functionId: 3, temperature: 0, hue: 0 });
  expect(groupValues(group(160), [{ ...members[1], isCtl: true }, dimmer])).toMatchObject({ level: 90, temperature: 1, hue: -1 });
  expect(itemOf(group(160), groupValues(group(160), []))).toEqual({
    destType: 'group', groupId: 160, name: 'Group', appearanceType: 'light', isHsl: true, isCtl: true, isLevel: true, onOff: true, level: 60,
    temperature: 7000, hue: 900, saturation: 50, transitionTime: 500, delayTime: 2000, deltaUV: 2, rhythmType: 'ctl', airType: '',
  });
});

test('the scene item of an air unit has its values in the fields of a lamp', () => {
  const item = airItemOf(air);
  expect(item).toMatchObject({ bdAddr: 'A:9', unit: 1, onOff: false, level: 8, temperature: 245, hue: 2, airType: 'floorHeating' });
  expect(airValuesOf(item)).toEqual({ airType: 2, mode: 8, onOff: false, settingTemperature: 24.5, windSpeed: 2 });
  expect(airValuesOf({ ...item, temperature: 0, hue: -1, airType: undefined })).toMatchObject({ airType: 0, settingTemperature: 16, windSpeed: 0 });
});

test('each row knows its own items', () => {
  const slats = lamp({ apperanceType: 'curtain', pid: 121 });
  const items = [itemOf(lamp()), itemOf(lamp(), undefined, 1), itemOf(group(160)), airItemOf({ ...air, controlId: 'A:1', index: 0 }), airItemOf(air), airItemOf({ ...air, airType: 1 })];
  const owned = [lamp(), slats, group(160), air].map(row => items.flatMap((item, index) => (isItemOf(row, item) ? index : [])));
  expect(owned).toEqual([[0], [0, 1], [2], [4]]);
});

test('an item for all lamps is split into one for each group and one for each lamp without a group', () => {
  const rows = [group(160), lamp({ group: [0, 160] }), lamp({ controlId: 'A:2' }), lamp({ controlId: 'A:3', apperanceType: 'curtain' }), group(1)];
  const whole = { ...itemOf(group(0)), level: 20 };
  const targets = (items: SceneItem[]) => items.map(({ groupId, bdAddr, level }) => [groupId ?? bdAddr, level]);
  expect([whole, { ...whole, groupId: 32 }, { ...whole, groupId: 161 }].map(item => targets(spreadItem(item, rows)))).toEqual([[[160, 20], ['A:2', 20]], [['A:3', 20]], [[161, 20]]]);
});
