import { AppGlobals } from '../core/AppGlobals';
import { airUnitView } from '../mesh/devices/unitViews';
import { bridge, joinMesh, LAMP as PANEL, LAMP_BYTES as ADDRESS, unit } from '../mesh/control/fakeMesh';
import { VENDOROP_TC } from '../mesh/frames/operations';
import { afterIndoorChange, afterIndoorUnits, afterItems } from './airReports';
import { AirUtil, ALL_INDOOR_UNITS as ALL } from './AirUtil';

const joinPanel = (pid: number) => joinMesh([unit({ pid, cid: 32771 })]);

test.each<[string, (airIndex: number) => void, plain: number[], one: number[], all: number[]]>([
  ['switching off', i => AirUtil.acOnOff(PANEL, 0, i), [2, 1, 0, 0], [168, 3, 1, 0, 0], [167, 255, 255, 0, 0, 0x7f, 0x44]],
  ['switching on', i => AirUtil.acOnOff(PANEL, 1, i), [2, 1, 0, 1], [168, 3, 1, 0, 1], [167, 255, 255, 0, 0, 0xff, 0x44]],
  ['cooling', i => AirUtil.acMode(PANEL, 0, i), [2, 2, 0, 0], [168, 3, 2, 0, 0], [167, 255, 255, 0, 0, 0xff, 0x40]],
  ['the wind speed', i => AirUtil.acWindSpeed(PANEL, 3, i), [2, 3, 0, 3], [168, 3, 3, 0, 3], [167, 255, 255, 0, 0, 0x3f, 0x34]],
  ['26.5 degrees', i => AirUtil.setAcTemperature(PANEL, 265, 1, i), [2, 4, 1, 9], [168, 3, 4, 1, 9], [167, 255, 255, 0, 0, 26, 0x44]],
])('%s has its own frame for a panel, for one indoor unit and for all', (_, say, ...frames) => {
  joinPanel(122);
  say(0);
  const sent = bridge.sent();
  joinPanel(211);
  say(3);
  say(ALL);
  expect([...sent, ...bridge.sent()]).toEqual(frames.map(frame => ['vendorSend', ADDRESS, 0, VENDOROP_TC, frame]));
});

test('floor heating and fresh air have their own frames, and nothing is sent without an address', () => {
  joinPanel(122);
  AirUtil.fhOnOff(PANEL, 1);
  AirUtil.setAcTemperature(PANEL, 210, AirUtil.TYPE_FH, 1);
  AirUtil.faOnOff(PANEL, 0);
  AirUtil.faWindSpeed(PANEL, 2);
  AirUtil.acOnOff('', 1, 0);
  AirUtil.getAirIraccSetting('');
  expect(bridge.sent().map(call => call.at(-1))).toEqual([[2, 7, 0, 1], [2, 8, 0, 210], [2, 12, 0, 0], [2, 13, 0, 2]]);
  AirUtil.getAirsSetting();
  expect(bridge.sent()).toEqual([['vendorSendGroupsWithMac', [AppGlobals.CURTAIN_GROUP_NUM], VENDOROP_TC, [0]]]);
});

const panel = { controlId: PANEL, version: '', appId: 0, pid: 211, cid: 32771, bright: 0, motionOnOff: false };
const air = (airIndex: number, airType = 1) => airUnitView(panel, { name: `${airIndex}`, group: [], index: airIndex, airIndex, airType, visible: false });
const items = (...pairs: [type: number, value: number][]) => pairs.map(([type, value]) => ({ type, value }));

test.each<[string, airType: number, [number, number][], object]>([
  ['an air conditioner that is off keeps its mode', 1, [[1, 0], [2, 2]], { onOff: false, mode: 8, initMode: 7 }],
  ['an air conditioner returns to its mode when it is switched on', 1, [[2, 3], [1, 0], [1, 1]], { onOff: true, mode: 0 }],
  ['wind speed and temperatures', 1, [[3, 0x102], [4, 265], [16, 237]], { windSpeed: 2, isAuto: true, settingTemperature: 26.5, environmentTemperature: 23 }],
  ['a room below zero', 2, [[16, 0xffe7]], { environmentTemperature: -2 }],
  ['floor heating only uses its own values', 2, [[1, 1], [4, 300], [7, 1], [8, 215], [13, 3]], { onOff: true, mode: 1, settingTemperature: 21.5, windSpeed: 1 }],
  ['fresh air that is on', 3, [[12, 1], [13, 3]], { onOff: true, mode: 0, windSpeed: 3 }],
  ['fresh air that is off', 3, [[12, 1], [12, 0]], { onOff: false, mode: 8 }],
])('reports of an air panel are applied: %s', (_, airType, told, expected) => {
  expect(afterItems(air(0, airType), items(...told))).toMatchObject(expected);
});

test('a gateway\'s list updates its units and adds new ones, and the last one that is on represents all', () => {
  const list = [163, 0, 1, 0, 2, 0, 240, 0, 237, 1, 0, 1, 3, 1, 4, 0, 237, 7, 0, 0, 1, 0, 200, 0, 200, 9, 9];
  const after = afterIndoorUnits([air(0), air(1), air(2), air(ALL), { ...air(0), id: 'another' }], PANEL, list, reported => ({ ...air(reported.airIndex), ...reported, visible: true }));
  expect(after.map(({ airIndex, visible, onOff, mode, windSpeed, environmentTemperature }) => [airIndex, visible, onOff, mode, windSpeed, environmentTemperature])).toEqual([
    [0, true, true, 2, 2, 23.7], [1, true, false, 8, 3, 23.7], [2, false, false, 8, 1, 26], [ALL, true, true, 2, 2, 23.7], [0, false, false, 8, 1, 26], [7, true, false, 8, 1, 20],
  ]);
});

test('a change of one indoor unit shows in it and in the unit that represents all', () => {
  const before = [air(0), air(5), air(ALL)];
  const change = (...told: number[]) => afterIndoorChange(before, PANEL, [160, 0, 0, 0, 0, 0, 0, ...told]);
  const after = change(254, 0, 5, 1, 0, 1, 2, 0, 0, 16, 0, 215);
  expect(after.map(({ airIndex, onOff, mode, environmentTemperature }) => [airIndex, onOff, mode, environmentTemperature])).toEqual([[0, false, 8, 21], [5, true, 2, 21], [ALL, true, 2, 21]]);
  expect(change(1, 0, 1)).toEqual(before);
});
