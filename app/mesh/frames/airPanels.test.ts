import {
  airItemSet, airPanelBacklight, airPanelLock, airStatus, indoorUnitChanged, indoorUnits, indoorUnitSet, panelAirTypes, panelBindings, panelCompensation,
  readAirStatus,
} from './airPanels';
import type { Setting } from './setting';

const unit = { type: 1, btAddr: 'C8:2B:03:E9:00:14', index: 3 };
const address = [0x14, 0, 0xe9, 3, 0x2b, 0xc8];
const cooling = { index: 2, onOff: 1, mode: 0, windSpeed: 3, settingTemperature: 265, environmentTemperature: 237 };

test.each<[string, { make(value: never): number[]; read(data: number[]): unknown }, object, number[]]>([
  ['an item', airItemSet, { type: 4, value: 265 }, [2, 4, 1, 9]],
  ['an item of an indoor unit', indoorUnitSet, { index: 3, type: 4, value: 265 }, [168, 3, 4, 1, 9]],
  ['a status', airStatus, { items: [{ type: 1, value: 1 }, { type: 16, value: 237 }] }, [1, 1, 0, 1, 16, 0, 237]],
  ['indoor units', indoorUnits, { units: [cooling] }, [163, 2, 1, 0, 3, 1, 9, 0, 237]],
  ['a change', indoorUnitChanged, { unused: [0, 0, 0, 0, 0, 0], items: [{ type: 254, value: 5 }] }, [160, 0, 0, 0, 0, 0, 0, 254, 0, 5]],
])('%s goes and comes as the same bytes', (_, declared, value, data) => {
  expect(declared.make(value as never)).toEqual(data);
  expect(declared.read(data)).toEqual(value);
});

test('what was cut short is left out, and groups may stand before the items of an indoor unit', () => {
  expect(readAirStatus([11, 1, 0, 1, 16, 0])).toEqual([{ type: 1, value: 1 }]);
  expect(indoorUnits.read([163, 2, 1, 0, 3, 1, 9, 0, 237, 4, 1])?.units).toEqual([cooling]);
  expect(indoorUnits.read([163, 2])?.units).toEqual([]);
  expect(indoorUnitChanged.read([160, 9, 9, 9, 9, 9, 9, 253, 2, 64, 67, 254, 0, 5, 1, 0, 0])?.items).toEqual([{ type: 254, value: 5 }, { type: 1, value: 0 }]);
});

test('what a panel controls is written whole; a panel that controls nothing has one empty entry, or none', () => {
  const two = [unit, { ...unit, index: 4 }];
  expect(panelBindings.set({ bindings: two })).toEqual([150, 1, ...address, 3, 1, ...address, 4]);
  expect(panelBindings.set({ bindings: [] })).toEqual([150, 0, 0, 0, 0, 0, 0, 0, 0]);
  expect(panelBindings.read(panelBindings.answer({ bindings: two }))?.value).toEqual({ bindings: two });
  for (const data of [panelBindings.answer({ bindings: [] }), [151, 254]]) expect(panelBindings.read(data)).toEqual({ status: 254, value: { bindings: [] } });
  expect([panelBindings.verdict([151, 0]), panelBindings.verdict([151, 3]), panelBindings.verdict([151, 254])]).toEqual([true, false, undefined]);
});

test.each<[string, Setting<object>, object, number[]]>([
  ['five degrees less', panelCompensation, { compTemp: -5 }, [15, 0xff, 0xce]],
  ['nine degrees more', panelCompensation, { compTemp: 9 }, [15, 0, 90]],
  ['backlight', airPanelBacklight, { bgLevel: 35 }, [20, 35, 0]],
  ['child lock', airPanelLock, { lock: 1 }, [21, 0, 1]],
  ['air types', panelAirTypes, { workMode: { airTypes: [1, 3], isChangeWorkMode: true } }, [0, 5, 0]],
  ['the one air type', panelAirTypes, { workMode: { airTypes: [2], isChangeWorkMode: false } }, [0, 0, 2]],
])('a panel keeps its %s, and tells it among others', (_, setting, value, item) => {
  expect(setting.set(value)).toEqual([2, ...item]);
  const told = [1, 1, 0, 1, ...item, 5, 0, 7];
  expect([setting.read(told)?.value, setting.verdict(told, value)]).toEqual([value, true]);
  expect([setting.read([1, 1, 0, 1]), setting.verdict([1, 1, 0, 1], value)]).toEqual([undefined, undefined]);
});
