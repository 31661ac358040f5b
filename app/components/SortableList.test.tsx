import { fireEvent, render, screen } from '@testing-library/react-native';
import { ScrollView, Text } from 'react-native';
import { SortableList } from './SortableList';
import { SORT_ROW_HEIGHT } from './SortRow';

test('a long sortable list renders only the rows near the window, and moves them by their full index', () => {
  const onMove = jest.fn();
  const names = Array.from({ length: 1000 }, (_, index) => `Lamp ${index}`);
  render(<SortableList items={names} keyOf={name => name} nameOf={name => name} onMove={onMove} renderRow={name => <Text>{name}</Text>} />);
  const rows = () => screen.getAllByRole('listitem');
  expect(screen.queryByText('Lamp 700')).toBeNull();
  fireEvent.scroll(screen.UNSAFE_getByType(ScrollView), { nativeEvent: { contentOffset: { x: 0, y: 700 * SORT_ROW_HEIGHT } } });
  expect(rows().length).toBeLessThan(80);
  fireEvent(screen.getByLabelText('Lamp 700'), 'accessibilityAction', { nativeEvent: { actionName: 'increment' } });
  expect(onMove).toHaveBeenCalledWith(700, 701);
});
