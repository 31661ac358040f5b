import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceUnit, GroupRecord, SceneRecord } from '../../core/types/cloud';
import type { AdvancedSceneAction, ScheduleEntry } from '../../core/types/gateway';
import type { HomeAirDevice } from '../../core/types/home';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { timerRows, type TimerRow } from './rows';
import { timerAction, type HomeLists } from './targets';

const LAMP = 'A1:B2:C3:D4:E5:F6';
const PANEL = 'A1:B2:C3:D4:E5:F7';
const lamp = 'A1B2C3D4E5F6';
const panel = 'A1B2C3D4E5F7';

const unit = (bdAddr: string, index: number, name: string, appearanceType = 'light', pid = 45, group = [0]) =>
  ({ bdAddr, unit: index, name, appearanceType, group, pid, cid: 32771 }) as DeviceUnit;

const lists: HomeLists = {
  scenes: [{ sceneId: 3, name: 'Reading' } as SceneRecord],
  units: [unit(LAMP, 0, 'Lamp', 'light', 8, [160]), unit(LAMP, 1, 'Curtain', 'curtain', 2), unit(LAMP, 4, 'Fifth'), unit(PANEL, 0, 'Air', 'HVAC'), unit(PANEL, 1, 'Floor', 'HVAC'), unit(PANEL, 12, 'Indoor', 'HVAC'), unit(PANEL, 13, 'Indoor', 'HVAC')],
  groups: [{ groupId: 160, name: 'Spots' } as GroupRecord],
  airSystems: [
    { index: 2, uid: 'u2', name: '', systemType: 'orvane', versionType: 'system1' } as HomeAirDevice,
    { index: 2, name: '', airSystemName: 'Hall', systemType: 'iracc', versionType: 'system2' } as HomeAirDevice,
  ],
};

const timer = (fields: Partial<ScheduleEntry> = {}): ScheduleEntry =>
  ({ onoff: true, id: 1, name: 'Timer', dateType: 'week', date: [1], hour: 7, minute: 5, sceneID: 1, ...fields });
const rowOf = (schedule: ScheduleEntry, ...actions: Partial<AdvancedSceneAction>[]): TimerRow | undefined => timerRows({
  schedule: [schedule], devices: [],
  advancedScene: [{ id: 1, name: '', actionLoopCounter: 0, actionRoundEndTime: 0, actions: actions as AdvancedSceneAction[] }, { id: 10000, name: 'Party', actionLoopCounter: 0, actionRoundEndTime: 0 }],
}, lists)[0];
const off = { type: 'single', target: `${lamp}0001`, action: 'onoff', parameter: [0] };

beforeAll(() => loadProducts(AppGlobals.APPERANCE));

test.each<[Partial<ScheduleEntry>, when: string, days: number[]]>([
  [{ date: [6, 0] }, 'Weekend 7:05', [6, 0]],
  [{ date: [1, 2, 3, 4, 5] }, 'Working day 7:05', [1, 2, 3, 4, 5]],
  [{ date: [0, 1, 2, 3, 4, 5, 6] }, 'Every day 7:05', [0, 1, 2, 3, 4, 5, 6]],
  [{ date: [3, 1] }, 'Monday Wednesday 7:05', [3, 1]],
  [{ date: [2, 3, 4, 5, 6], hour: 23, minute: 30 }, 'Tuesday Wednesday Thursday Friday Saturday 23:30', [2, 3, 4, 5, 6]],
  [{ dateType: 'once', date: [4e9] }, '7:05', []],
])('a timer with %j runs %s', (fields, when, days) => {
  expect(rowOf(timer(fields), off)).toMatchObject({ when, days, isOn: true });
});

test('a one-time timer in the past is off, and a timer without actions is not listed', () => {
  expect(rowOf(timer({ dateType: 'once', date: [1000] }), off)?.isOn).toBe(false);
  expect(rowOf(timer())).toBeUndefined();
});

test.each<[type: string, target: string, action: string, parameter: number[], name: string, info: string, others: object]>([
  ['single', `${lamp}0001`, 'level', [32750], 'Lamp', 'Level50%', { controlId: LAMP, index: 0, level: 50 }],
  ['single', `${lamp}0002`, 'level', [32750], 'Curtain', 'Status50%', { index: 1, apperanceType: 'curtain' }],
  ['single', `${lamp}0002`, 'onoff', [1], 'Curtain', 'On', { index: 1, onOff: true, isLevel: true }],
  ['single', `${lamp}00016`, 'onoff', [1], 'Fifth', 'On', { index: 4, onOff: true, isHsl: true }],
  ['single', `${lamp}0004`, 'onoff', [0], LAMP, 'Off', { index: 2, onOff: false }],
  ['single', `${lamp}0004`, 'ctl', [6550, 9, 0], LAMP, 'Level10%,Temp1%', { index: 2, isCtl: true }],
  ['group', '160', 'ctl', [65535, 32768, 0], 'Spots', 'Level100%,Temp50%', { controlId: 160, isGroup: true, temperature: 32768, hue: -1, isCtl: true }],
  ['group', '12', 'hsl', [65535, 9, 65535], 'Group12', 'Level100%,RGB', { hue: 9, saturation: 65535, temperature: -1, apperanceType: 'light' }],
  ['ovd8', '2', 'airCondition', [1, 2, 25, 3], '2', 'Mode:Cooling Temp:25℃ Wind speed:Medium', { controlId: 2, airType: 'ovd8', versionType: 'system1' }],
  ['iracc', '2', 'airCondition', [1, 2, 25, 3], '2', 'Mode:Cooling Temp:25℃ Wind speed:Medium', { controlId: 2, airType: 'iracc' }],
  ['Hall', '2', 'iraccs', [0, -1, -1, -1], '2(Hall)', 'Mode:Off', { controlId: 2, airSystemName: 'Hall', mode: 8 }],
  ['single', `${panel}0001`, 'tcMesh', [1, 1, 2, 2, 4, 260, 3, 0], 'Air', 'Mode:Dehumidification Temp:26℃ Wind speed:Auto', { airType: 1, mode: 7, type: 'HVAC', systemType: 'HVAC' }],
  ['single', `${panel}0001`, 'tcMesh', [7, 1, 8, 220], 'Floor', 'Mode:Heating Temp:22℃ Wind speed:Low', { airType: 2, index: 1 }],
  ['single', `${panel}0001`, 'tcMesh', [12, 1, 13, 3], PANEL, 'Mode:Ventilation Temp:16℃ Wind speed:High', { airType: 3, index: 2 }],
  ['single', `${panel}800c`, 'tcMeshs', [1, 0], '12(Indoor)', 'Mode:Off', { airIndex: 12, onOff: false }],
])('the action %s %s %s %j shows %s as "%s", and is saved unchanged', (type, target, action, parameter, name, info, others) => {
  const targets = rowOf(timer(), { type, target, action, parameter })!.targets;
  expect(targets).toEqual([expect.objectContaining({ name, controlInfo: info, ...others })]);
  expect(targets.map(timerAction)).toEqual([{ time: 0, type, target, action, parameter, transitionTime: 0 }]);
});

test.each([['0001', 'level', [0]], ['00016', 'ctl', [0, 9, 0]], ['00016', 'hsl', [0, 9, 65535]]])('an action with level 0 is saved as switching the lamp off: %s %s', (mask, action, parameter) => {
  const [target] = rowOf(timer(), { type: 'single', target: lamp + mask, action, parameter })!.targets;
  expect(timerAction(target)).toMatchObject({ action: 'onoff', parameter: [0] });
});

test.each([[3, 'Reading'], [10000, 'Party'], [9, 'Scene:9']])('a timer that starts scene %i names %s', (sceneId, sceneName) => {
  expect(rowOf(timer(), { type: 'all', target: String(sceneId), action: 'sceneAuto', parameter: [sceneId] })).toMatchObject({ scene: { sceneId, sceneName }, targets: [] });
});
