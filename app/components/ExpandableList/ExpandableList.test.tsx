import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { Text } from 'react-native';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { ExpandableList, ExpandableList2, ExpandableList3, type ExpandableGroup, type ExpandableListProps } from '.';

interface Room {
  name: string;
  apperanceType: string;
}

const group = (name: string, rows: number, apperanceType = 'light'): ExpandableGroup<Room, string> => ({
  groupHeaderData: { name, apperanceType },
  groupListData: Array.from({ length: rows }, (_, row) => `${name}${row}`),
});

const drawing: Partial<ExpandableListProps<Room, string>> = {
  renderGroupHeader: ({ item, status, toggleStatus }) => (
    <Text onPress={() => toggleStatus(true)}>{`${item.name} ${status ? 'open' : 'closed'}`}</Text>
  ),
  renderGroupListItem: ({ item }) => <Text>{item}</Text>,
};

const rows = () => screen.queryAllByText(/^[a-z]\d$/).map(row => row.props.children);

test('a header opens its group alone and closes it again', () => {
  const list = createRef<ExpandableList2<Room, string>>();
  render(<ExpandableList2 ref={list} data={[group('a', 1), group('b', 0), group('c', 2)]} {...drawing} initialOpenGroups={[0]} />);
  expect(rows()).toEqual(['a0']);
  fireEvent.press(screen.getByText('c closed'));
  expect(rows()).toEqual(['c0', 'c1']);

  act(() => list.current!.toggleGroupStatus(0));
  expect(rows()).toEqual(['a0', 'c0', 'c1']);
  fireEvent.press(screen.getByText('c open'));
  expect(rows()).toEqual([]);

  act(() => list.current!.toggleGroupStatus(0));
  act(() => list.current!.closeAll());
  expect(rows()).toEqual([]);
});

test('a list that grows closes its groups', () => {
  const { rerender } = render(<ExpandableList2 data={[group('a', 1)]} {...drawing} />);
  fireEvent.press(screen.getByText('a closed'));
  rerender(<ExpandableList2 data={[group('a', 1), group('b', 1)]} {...drawing} />);
  expect(rows()).toEqual([]);
  fireEvent.press(screen.getByText('b closed'));
  expect(rows()).toEqual(['b0']);
});

test('lines separate only rows of the selected kind, also after the selection changes', () => {
  const lines = () => screen.queryAllByTestId('row-line').length;
  AppGlobals.SELECT_TYPE = 'light';
  const data = [group('a', 3), group('b', 2, 'curtain')];
  const { unmount } = render(<ExpandableList data={data} {...drawing} />);
  expect(rows()).toEqual(['a0', 'a1', 'a2', 'b0', 'b1']);
  expect(lines()).toBe(2);
  unmount();

  render(<ExpandableList3 data={data} {...drawing} initialOpenGroups={[0, 1]} />);
  AppGlobals.SELECT_TYPE = 'curtain';
  act(() => events.emit('fresh_expandable_list', 1));
  expect(lines()).toBe(1);
  AppGlobals.SELECT_TYPE = 'light';
});
