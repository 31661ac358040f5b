import { act, render, screen } from '@testing-library/react-native';
import { memo } from 'react';
import { Text } from 'react-native';
import { joinMesh, unit } from '../control/fakeMesh';
import { askGroup, reportUnits, unitNow } from './unitStates';
import { FollowUnits, useUnits } from './useUnits';

const drawn: string[] = [];

const Tile = memo(function Tile({ name }: { name: string }) {
  const { onOff } = useUnits(readUnit, name);
  drawn.push(name);
  return <Text>{`${name} ${onOff ? 'on' : 'off'}`}</Text>;
});

const readUnit = (controlId: string) => unitNow({ controlId, index: 0, group: [] });

const draws = (change: () => void) => {
  drawn.length = 0;
  act(change);
  return drawn.join(' ');
};
const report = (...names: string[]) =>
  reportUnits(Object.fromEntries(names.map(name => [name, [{ unit: 0, onoff: 1, level: 0, temperature: 0, hue: 0, saturation: 0, functionId: 2 }]])));

const tiles = (when: boolean) => <FollowUnits when={when}>{['A', 'B', 'C'].map(name => <Tile key={name} name={name} />)}</FollowUnits>;

test('a report renders only the tile that changed, and none while the tiles are hidden', () => {
  joinMesh(['A', 'B', 'C'].map(controlId => unit({ controlId, group: [160] })));
  const { rerender } = render(tiles(true));
  expect([draws(() => report('B')), draws(() => report('B')), draws(() => askGroup(160, { onOff: true }))]).toEqual(['B', '', 'A C']);
  expect(screen.getByText('C on')).toBeTruthy();

  rerender(tiles(false));
  expect(draws(() => askGroup(160, { onOff: false }))).toBe('');
  expect(draws(() => rerender(tiles(true)))).toBe('A B C');
  expect(screen.getByText('C off')).toBeTruthy();
});
