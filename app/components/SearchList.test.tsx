import { fireEvent, render, screen } from '@testing-library/react-native';
import { RoomTicks } from './RoomTicks';
import { matches } from './SearchList';
import { TabView } from './TabView';

// The list renders further rows later.
jest.useFakeTimers();

const field = () => screen.queryByLabelText('Search');
const type = (text: string) => fireEvent.changeText(field()!, text);
const names = () => screen.queryAllByRole('checkbox').map(row => row.props.accessibilityLabel ?? row.props['aria-label']);

test('a search finds names by any of their words', () => {
  expect(['spot win', 'WINDOW', 'win spot', '', 'door'].map(typed => matches('Spot by the window', typed))).toEqual([true, true, true, true, false]);
});

const lamp = (name: string) => ({ key: name, name });
const pendants = { ...lamp('Pendants'), members: [lamp('Left'), lamp('Right')] };
const kitchen = { key: 'k', name: 'Kitchen', items: [lamp('Sink'), pendants] };
const hall = { key: 'h', name: 'Hall', items: Array.from({ length: 15 }, (_, i) => lamp(`Spot ${i}`)) };

test('a search finds devices in closed rooms and groups, and ticking a room still ticks all of it', () => {
  const onRoom = jest.fn();
  const onItem = jest.fn();
  const view = (...rooms: typeof hall[]) => <RoomTicks rooms={rooms} ticked={new Set(['Sink', 'Spot 3'])} onRoom={onRoom} onItem={onItem} />;
  const { rerender } = render(view(kitchen, { ...hall, items: hall.items.slice(1) }));
  expect(field()).toBeNull();
  rerender(view(kitchen, hall));
  fireEvent.press(screen.getByRole('button', { name: 'Kitchen' }));
  type('left');
  expect(names()).toEqual(['Kitchen', 'Pendants', 'Left']);
  fireEvent.press(screen.getByRole('checkbox', { name: 'Kitchen' }));
  fireEvent.press(screen.getByRole('checkbox', { name: 'Pendants' }));
  expect([onRoom.mock.calls, onItem.mock.calls]).toEqual([[[kitchen]], [[pendants]]]);
  type('hall 3');
  expect(names()).toEqual(['Hall', 'Spot 3', 'Spot 13']);
  type('cellar');
  expect(names()).toEqual([]);
  screen.getByText('No data');
  // A device has been removed from the home meanwhile.
  rerender(view(kitchen));
  type('');
  expect([field(), names()]).toEqual([null, ['Kitchen']]);
});

test('a room that can\'t be ticked opens and closes with a tap on its name', () => {
  render(<RoomTicks rooms={[{ ...kitchen, isHeading: true }]} ticked={new Set()} onRoom={jest.fn()} onItem={jest.fn()} />);
  expect(names()).toEqual(['Sink', 'Pendants']);
  fireEvent.press(screen.getByText('Kitchen'));
  expect(names()).toEqual([]);
});

test('tapping a row while the keyboard of the search is open selects it at once', () => {
  const list = <RoomTicks rooms={[kitchen]} ticked={new Set()} onRoom={jest.fn()} onItem={jest.fn()} />;
  render(<TabView tabs={['Light', 'Curtain']} page={0} onPage={jest.fn()}>{() => list}</TabView>);
  const around = [];
  for (let view = screen.getByRole('checkbox', { name: 'Sink' }).parent; view; view = view.parent) if (String(view.type) === 'RCTScrollView') around.push(view.props.keyboardShouldPersistTaps);
  expect(around).toEqual(['handled', 'handled']);
});
