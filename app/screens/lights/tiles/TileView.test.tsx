import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { joinMesh, unit } from '../../../mesh/control/fakeMesh';
import { LampTile } from './TileView';
import type { UnitTile } from './types';

test('the slider of a lamp without power goes back when the finger lifts', async () => {
  const lamp = unit({ isLevel: true });
  joinMesh([lamp]);
  render(<LampTile tile={{ ...lamp, isGroup: false, isLine: 0 } as unknown as UnitTile} actions={{ openMenu: jest.fn(), openColour: jest.fn() }} />);
  const slider = () => screen.getByRole('slider').props;
  const values = ['onResponderGrant', 'onResponderMove', 'onResponderRelease'].map((step, time) => {
    const touches = [{ identifier: 0, pageX: 250, pageY: 0 }];
    const event = { nativeEvent: { touches, changedTouches: touches }, touchHistory: { touchBank: [], numberActiveTouches: 0, mostRecentTimeStamp: time + 1 } };
    void act(() => slider()[step](event));
    return slider()['aria-valuenow'];
  });
  expect(values[1]).toBeGreaterThan(0);
  await waitFor(() => expect(slider()['aria-valuenow']).toBe(0));
});

test('a long press anywhere on the tile of a lamp that can only be switched opens its menu', () => {
  const lamp = unit({ name: 'Bookcase' });
  joinMesh([lamp]);
  const openMenu = jest.fn();
  render(<LampTile tile={{ ...lamp, isGroup: false, isLine: 1 } as unknown as UnitTile} actions={{ openMenu, openColour: jest.fn() }} />);
  for (const half of [screen.getByRole('switch'), screen.getByRole('button')]) fireEvent(half, 'longPress', { nativeEvent: {} });
  expect(openMenu).toHaveBeenCalledTimes(2);
});
