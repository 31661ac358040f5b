import { fireEvent, render, screen } from '@testing-library/react-native';
import { bridge, joinMesh, LAMP, unit } from '../../../mesh/control/fakeMesh';
import { slid, slideValue, type Slide } from './control';
import { ItemPanel } from './ItemPanel';
import { canSet, delayText, partsOf, partText, secondsText, step, type DynamicSceneItem } from './sceneItem';

const item = (own: Partial<DynamicSceneItem>): DynamicSceneItem => ({
  key: '1', isGroup: false, name: '', controlId: 'A:1', index: 0, appearanceType: 'light', isHsl: false, isCtl: false, isLevel: false,
  onOff: true, level: 60, temperature: 40, hue: -1, delay: 2000, time: 1500, ...own,
});
const air = (airType: string | number, own: Partial<DynamicSceneItem> = {}) =>
  item({ appearanceType: typeof airType === 'number' ? 'HVAC' : 'air', airType, mode: 1, settingTemperature: 24, windSpeed: 3, ...own });

test.each<[string, DynamicSceneItem, string]>([
  ['a colour lamp', item({ isHsl: true, isCtl: true, isLevel: true, temperature: -1 }), 'hue:  temperature: 0% level: 60% delay: 00:02:00 time: 01:500'],
  ['a curtain', item({ appearanceType: 'curtain', isLevel: true }), 'position: 60% delay: 00:02:00'],
  ['a scene', item({ appearanceType: 'scene' }), '(state: On) actionTime: 00:02:00'],
  ['floor heating', air(2), 'mode: Heating settingTemperature: 24℃ (windSpeed: High) delay: 00:02:00'],
  ['fresh air', air(3), 'mode: Heating (settingTemperature: 24℃) windSpeed: High delay: 00:02:00'],
  ['a gateway\'s unit', air('iracc'), 'mode: Heating settingTemperature: 24℃ windSpeed: Medium delay: 00:02:00'],
])('%s shows its values, and those in brackets can\'t be set', (_, shown, expected) => {
  const parts = partsOf(shown).map(part => [`${part}: ${partText(shown, part)}`, canSet(shown, part)] as const);
  expect(parts.map(([text, isSet]) => (isSet ? text : `(${text})`)).join(' ')).toBe(expected);
});

test.each([[0, '00:00:00', '00:00'], [1000, '00:01:00', '01:00'], [65_500, '01:05:500', '65:500']])('%i ms reads %s, without minutes %s', (ms, delay, time) => {
  expect([delayText(ms), secondsText(ms)]).toEqual([delay, time]);
});

test.each<[DynamicSceneItem, 'mode' | 'settingTemperature' | 'windSpeed', -1 | 1, object]>([
  [air('iracc', { mode: 8, onOff: false }), 'mode', -1, { mode: 7, onOff: true }],
  [air('iracc', { mode: 3 }), 'mode', 1, { mode: 3, onOff: true }],
  [air(2), 'mode', -1, { mode: 8, onOff: false }],
  [air('iracc', { settingTemperature: 32 }), 'settingTemperature', 1, { settingTemperature: 32 }],
  [air(1, { settingTemperature: 24.5 }), 'settingTemperature', -1, { settingTemperature: 23.5 }],
  [air('iracc', { windSpeed: 5 }), 'windSpeed', 1, { windSpeed: 5 }],
  [air('ovd8'), 'windSpeed', -1, { windSpeed: 1 }],
])('one step changes mode, temperature or wind speed within its limits (case %#)', (unit, part, by, expected) => {
  expect(step(unit, part, by)).toEqual(expected);
});

test.each<[Slide, number, object]>([
  ['hue', 180, { hue: 32767, temperature: -1 }], ['temperature', 30, { temperature: 30, hue: -1 }], ['level', 0, { level: 0, onOff: false }],
])('the %s slider changes the lamp, and shows the value that was set', (part, value, change) => {
  const lamp = item({ isHsl: true });
  expect(slid(lamp, part, value)).toEqual(change);
  expect(slideValue({ ...lamp, ...change }, part)).toBeCloseTo(value, -0.5);
});

test('an open item switches its lamp at once, and its delay is set with wheels', () => {
  joinMesh([unit({})]);
  const onChange = jest.fn();
  render(<ItemPanel item={item({ name: 'Lamp', controlId: LAMP, delay: 61_500 })} isOpen onToggle={jest.fn()} onLongPress={jest.fn()} onChange={onChange} />);
  fireEvent.press(screen.getByRole('switch', { name: 'Status' }));
  expect([onChange.mock.lastCall, bridge.sent().length]).toEqual([[{ onOff: false }], 1]);

  fireEvent.press(screen.getByRole('button', { name: 'Delay action, 01:01:500' }));
  fireEvent.press(screen.getByRole('radio', { name: '700' }));
  fireEvent.press(screen.getByRole('button', { name: 'Confirm' }));
  expect(onChange).toHaveBeenLastCalledWith({ delay: 61_700 });
});

test('an air unit that is off only offers the arrow that leads to its other modes', () => {
  const onChange = jest.fn();
  render(<ItemPanel item={air('iracc', { mode: 8, onOff: false })} isOpen onToggle={jest.fn()} onLongPress={jest.fn()} onChange={onChange} />);
  expect(screen.getByRole('button', { name: 'Mode +' })).toBeDisabled();
  fireEvent.press(screen.getByRole('button', { name: 'Mode −' }));
  expect(onChange).toHaveBeenCalledWith({ mode: 7, onOff: true });
});
