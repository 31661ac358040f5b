import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Platform, ScrollView, StyleSheet, type ViewProps } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { AppGlobals } from '../core/AppGlobals';
import { ActionSheet } from './ActionSheet';
import { Button } from './Button';
import { Dialog } from './Dialog';
import { ListRow } from './ListRow';
import { ALL_DAY, PeriodRow } from './PeriodRow';
import { PickerSheet } from './PickerSheet';
import { ToggleRow } from './SettingRows';
import { TabView } from './TabView';
import { Text } from './Text';
import { TextField } from './TextField';
import { Toggle } from './Toggle';
import { Wheel } from './Wheel';

const press = (role: string, name: string) => fireEvent.press(screen.getByRole(role, { name }));

test('a dialog offers Cancel and Confirm, or buttons of its own', () => {
  const onClose = jest.fn();
  const onConfirm = jest.fn();
  const { rerender } = render(<Dialog title="Edit Name" onClose={onClose} onConfirm={onConfirm} />);
  press('button', 'Confirm');
  press('button', 'Cancel');
  expect([onConfirm.mock.calls.length, onClose.mock.calls.length]).toEqual([1, 1]);

  const later = jest.fn();
  rerender(<Dialog message="New version" buttons={[{ name: 'Later', onPress: later }, { name: 'Now', onPress: later, disabled: true }]} />);
  expect(screen.queryByRole('button', { name: 'Cancel' })).toBeNull();
  press('button', 'Now');
  press('button', 'Later');
  expect(later).toHaveBeenCalledTimes(1);
});

test("a long dialog ends above the phone's own keys", () => {
  render(<SafeAreaInsetsContext value={{ top: 24, right: 0, bottom: 48, left: 0 }}><Dialog message="Terms" onClose={() => {}} /></SafeAreaInsetsContext>);
  let free = 0;
  for (let view = screen.getByLabelText('Terms').parent; view; view = view.parent) {
    if (typeof view.type === 'string') free += Number(StyleSheet.flatten((view.props as ViewProps).style)?.paddingBottom ?? 0);
  }
  expect(free).toBeGreaterThan(48);
});

test('a sheet closes before its action runs', () => {
  const order: string[] = [];
  render(<ActionSheet title="Lamp" onClose={() => order.push('closed')} actions={[{ name: 'Delete', onPress: () => order.push('delete') }]} />);
  press('menuitem', 'Delete');
  expect(order).toEqual(['closed', 'delete']);
});

test('the second tap of the double tap that opened a sheet doesn\'t close it', () => {
  const onClose = jest.fn();
  render(<><Button title="Add" onPress={jest.fn()} /><ActionSheet title="Kind" onClose={onClose} actions={[]} /></>);
  const tap = (target: ReturnType<typeof screen.getByTestId>, timestamp: number) => fireEvent.press(target, { nativeEvent: { pageX: 100, pageY: 700, timestamp } });
  tap(screen.getByText('Add'), 1000);
  tap(screen.getByTestId('outside', { includeHiddenElements: true }), 1150);
  expect(onClose).not.toHaveBeenCalled();
  tap(screen.getByTestId('outside', { includeHiddenElements: true }), 2000);
  expect(onClose).toHaveBeenCalledTimes(1);
});

test('a picker hands over what its wheels show', () => {
  const onConfirm = jest.fn();
  const columns = [{ name: 'Hour', labels: ['00', '01', '02'], value: 0 }, { name: 'Half', labels: ['a.m.', 'p.m.'], value: 1 }];
  render(<PickerSheet title="Time" columns={columns} onConfirm={onConfirm} onClose={jest.fn()} />);
  press('radio', '02');
  press('button', 'Confirm');
  expect(onConfirm).toHaveBeenCalledWith([2, 1]);
});

test('tapping a row of a wheel selects it, even the one that was just scrolled away from', () => {
  jest.useFakeTimers();
  const onChange = jest.fn();
  render(<Wheel name="Hour" labels={['00', '01', '02']} value={0} onChange={onChange} />);
  fireEvent.scroll(screen.getByRole('radio', { name: '02' }), { nativeEvent: { contentOffset: { x: 0, y: 88 } } });
  press('radio', '00');
  jest.runAllTimers();
  expect(onChange.mock.calls).toEqual([[0]]);
  jest.useRealTimers();
});

test.each([['owner', 1], ['user', 0]])('the hours of a device only open for a role that may change them: %s', (role, sheets) => {
  AppGlobals.AUTHORITY = role;
  render(<PeriodRow name="Hours" period={ALL_DAY} onChange={jest.fn()} />);
  press('button', 'Hours, All day');
  expect(screen.queryAllByRole('radio', { name: 'Customize' })).toHaveLength(sheets);
});

test('the hours of a device change on Confirm, and are still on the wheels after "All day"', () => {
  AppGlobals.AUTHORITY = 'owner';
  const onChange = jest.fn();
  function Hours() {
    const [period, setPeriod] = useState({ startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 });
    return <PeriodRow name="Hours" period={period} onChange={to => (onChange(Object.values(to)), setPeriod(to))} />;
  }
  render(<Hours />);
  const turnTo = (hour: string, then: string) => {
    press('radio', 'Customize');
    fireEvent.press(screen.getAllByRole('radio', { name: hour })[0]);
    press('button', then);
  };
  press('button', 'Hours, 22:00--06:30');
  turnTo('09', 'Cancel');
  press('button', 'Hours, 22:00--06:30');
  press('radio', 'All day');
  press('button', 'Hours, All day');
  turnTo('21', 'Confirm');
  expect(onChange.mock.calls).toEqual([[[0, 0, 24, 0]], [[21, 0, 6, 30]]]);
});

test('rows, switches and fields have a role, a name and a state for screen readers', () => {
  const onChange = jest.fn();
  const onPress = jest.fn();
  render(
    <>
      <ListRow title="Room" value="Kitchen" onPress={onPress} />
      <ListRow title="CCT" checked isSingle onPress={onPress} />
      <ListRow title="Mode" subtitle="Breathing" onPress={onPress} />
      <ListRow title="Backlight" right={<Toggle name="Backlight" isOn={false} onChange={onChange} />} />
      <TextField name="Password" value="secret" secret onChangeText={onChange} />
    </>,
  );
  press('button', 'Room, Kitchen');
  expect(screen.getByRole('radio', { name: 'CCT', checked: true })).toBeTruthy();
  expect(screen.getByRole('button', { name: 'Mode' }).props.accessibilityHint).toBe('Breathing');
  press('switch', 'Backlight');
  expect(onChange).toHaveBeenLastCalledWith(true);

  const field = screen.getByLabelText('Password');
  expect(field.props.secureTextEntry).toBe(true);
  press('button', 'Show password');
  expect(field.props.secureTextEntry).toBe(false);
});

test('a tap on the words beside a switch also switches', () => {
  const onChange = jest.fn();
  render(<ToggleRow name="Child lock" isOn onChange={onChange} />);
  fireEvent.press(screen.getByText('Child lock'));
  expect(onChange.mock.calls).toEqual([[false]]);
});

test('in a browser the space bar works a switch, but not one that is disabled meanwhile', () => {
  const platform = jest.replaceProperty(Platform, 'OS', 'web');
  const onChange = jest.fn();
  const { rerender } = render(<Toggle name="Lamp" isOn={false} onChange={onChange} />);
  const pressSpace = () => screen.getByRole('switch').props.onKeyDown({ key: ' ', preventDefault: () => {} });
  pressSpace();
  rerender(<Toggle name="Lamp" isOn={false} onChange={onChange} disabled />);
  pressSpace();
  expect(onChange).toHaveBeenCalledTimes(1);
  platform.restore();
});

test('a tab view opens pages when they come to the front, and returns to the first when its tabs change', () => {
  function Rooms({ tabs, disable }: { tabs: string[]; disable?: boolean }) {
    const [page, setPage] = useState(0);
    return <TabView tabs={tabs} page={page} onPage={setPage} disable={disable}>{index => <Text>{`page ${index}`}</Text>}</TabView>;
  }
  const { rerender } = render(<Rooms tabs={['Kitchen', 'Bedroom']} />);
  expect(screen.queryByText('page 1', { includeHiddenElements: true })).toBeNull();
  press('tab', 'Bedroom');
  expect(screen.getByText('page 1')).toBeTruthy();
  expect(screen.queryByText('page 0')).toBeNull();

  rerender(<Rooms tabs={['Kitchen', 'Bedroom']} disable />);
  press('tab', 'Kitchen');
  expect(screen.getByText('page 1')).toBeTruthy();
  rerender(<Rooms tabs={['Garage', 'Bedroom', 'Attic']} />);
  expect(screen.getByText('page 0')).toBeTruthy();
});

test('a locked tab view stays on its page, even if the browser scrolls', () => {
  jest.useFakeTimers();
  const onPage = jest.fn();
  render(<TabView tabs={['Light', 'Scene']} page={0} onPage={onPage} isLocked>{index => <Text>{`page ${index}`}</Text>}</TabView>);
  const pages = screen.UNSAFE_getAllByType(ScrollView)[1];
  fireEvent(pages, 'layout', { nativeEvent: { layout: { width: 390, height: 700 } } });
  fireEvent.scroll(pages, { nativeEvent: { contentOffset: { x: 390, y: 0 } } });
  jest.runAllTimers();
  jest.useRealTimers();
  expect(onPage).not.toHaveBeenCalled();
});
