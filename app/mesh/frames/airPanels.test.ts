import {
  airItemSet, airPanelBacklight, airPanelLock, airStatus, indoorUnitChanged, indoorUnits, indoorUnitSet, panelAirTypes, panelBindings, panelCompensation,
  readAirStatus,
} from './airPanels';
import type { Setting } from './setting';

const unit = { type: 1, btAddr: 'C8:2B:03:E9:00:14', index: 3 };
const address = [0x14, 0, 0xe9, 3, 0x2b, 0xc8];
const cooling = { index: 2, onOff: 1, mode: 0, windSpeed: 3, settingTemperature: 265, environmentTemperature: 237 };

test.each<[string, { make(value: never): number[]; read(data: number[]): unknown }, object, number[]]>([
  ['an item of an air panel', airItemSet, { type: 4, value: 265 }, [2, 4, 1, 9]],
  ['an item of an indoor unit', indoorUnitSet, { index: 3, type: 4, value: 265 }, [168, 3, 4, 1, 9]],
  ['the status of an air panel', airStatus, { items: [{ type: 1, value: 1 }, { type: 16, value: 237 }] }, [1, 1, 0, 1, 16, 0, 237]],
  ['a list of indoor units', indoorUnits, { units: [cooling] }, [163, 2, 1, 0, 3, 1, 9, 0, 237]],
  ['a change of an indoor unit', indoorUnitChanged, { unused: [0, 0, 0, 0, 0, 0], items: [{ type: 254, value: 5 }] }, [160, 0, 0, 0, 0, 0, 0, 254, 0, 5]],
])('%s is written and read as the same bytes', (_, declared, value, data) => {
  expect(declared.make(value as never)).toEqual(data);
  expect(declared.read(data)).toEqual(value);
});

test('truncated air items are dropped, and groups may precede the items of an indoor unit', () => {
  expect(readAirStatus([11, 1, 0, 1, 16, 0])).toEqual([{ type: 1, value: 1 }]);
  expect(indoorUnits.read([163, 2, 1, 0, 3, 1, 9, 0, 237, 4, 1])?.units).toEqual([cooling]);
  expect(indoorUnits.read([163, 2])?.units).toEqual([]);
  expect(indoorUnitChanged.read([160, 9, 9, 9, 9, 9, 9, 253, 2, 64, 67, 254, 0, 5, 1, 0, 0])?.items).toEqual([{ type: 254, value: 5 }, { type: 1, value: 0 }]);
});

test('the list of units that a panel controls is written and read, even if it is empty', () => {
  const two = [unit, { ...unit, index: 4 }];
  expect(panelBindings.set({ bindings: two })).toEqual([150, 1, ...address, 3, 1, ...address, 4]);
  expect(panelBindings.set({ bindings: [] })).toEqual([150, 0, 0, 0, 0, 0, 0, 0, 0]);
  expect(panelBindings.read(panelBindings.answer({ bindings: two }))?.value).toEqual({ bindings: two });
  for (const data of [panelBindings.answer({ bindings: [] }), [151, 254]]) expect(panelBindings.read(data)).toEqual({ status: 254, value: { bindings: [] } });
  expect([panelBindings.verdict([151, 0]), panelBindings.verdict([151, 3]), panelBindings.verdict([151, 254])]).toEqual([true, false, undefined]);
});

test.each<[string, Setting<object>, object, number[]]>([
  ['an offset of -5 degrees', panelCompensation, { compTemp: -5 }, [15, 0xff, 0xce]],
  ['an offset of 9 degrees', panelCompensation, { compTemp: 9 }, [15, 0, 90]],
  ['its backlight', airPanelBacklight, { bgLevel: 35 }, [20, 35, 0]],
  ['its child lock', airPanelLock, { lock: 1 }, [21, 0, 1]],
  ['several air types', panelAirTypes, { workMode: { airTypes: [1, 3], isChangeWorkMode: true } }, [0, 5, 0]],
  ['a single air type', panelAirTypes, { workMode: { airTypes: [2], isChangeWorkMode: false } }, [0, 0, 2]],
])('an air panel stores %s, which is then read from among other values', (_, setting, value, item) => {
  expect(setting.set(value)).toEqual([2, ...item]);
  const told = [1, 1, 0, 1, ...item, 5, 0, 7];
  expect([setting.read(told)?.value, setting.verdict(told, value)]).toEqual([value, true]);
  expect([setting.read([1, 1, 0, 1]), setting.verdict([1, 1, 0, 1], value)]).toEqual([undefined, undefined]);
});
