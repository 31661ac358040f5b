import { fireEvent, render, screen } from '@testing-library/react-native';
import type { PanelKey } from '../../../components/PanelFace';
import { COMPANY, product, useProducts } from '../../../mesh/devices/catalogue.fixture';
import { buttonFaces } from './ButtonFace';
import { SettingsFace, settingsPlan } from './SettingsFace';

const SWITCH = 1218;
const PANEL = 1;
const ELEVEN_KEYS = 123;
const names = [...'abcdefghij'];

/** Rows are parted by "|", the keys of a column by "/"; "." is an empty place, "-" the half of a rocker. */
const text = <Place,>(rows: readonly (readonly (Place | readonly Place[])[])[], key: (place: Place) => unknown) =>
  rows.map(row => row.map(part => (Array.isArray(part) ? part.map(key).join('/') : key(part as Place))).join(' ')).join(' | ');

function settings(keyCount: number, layout: string): string {
  const plan = settingsPlan(keyCount, layout);
  if (!plan) return 'none';
  if ('picture' in plan) return [text(plan.bands, String), plan.picture, plan.round].join(' ').trimEnd();
  return text(plan, place => place || '.');
}

const buttons = (panel: Partial<Parameters<typeof buttonFaces>[0]> = {}) =>
  buttonFaces({ pid: PANEL, cid: COMPANY, names, ...panel }).map(face => text<PanelKey>(face, ({ button, name = '' }) => (button ? `${button}${name}` : '.')));

test.each([
  [16, '', '1 2 | 3 4 |  | 5 6 | 7 8 |  | 9 10 | 11 12 |  | 13 14 | 15 16', '1a 2b | 3c 4d | 5e 6f | 7g 8h | 9i 10j | 11 12 | 13 14 | 15 16'],
  [10, '', '1 6 | 2 7 |  | 3 8 | 4 9 | 5 10', '1a 6f | 2b 7g | 3c 8h | 4d 9i | 5e 10j'],
  [8, '', '1 5 | 2 6 |  | 3 7 | 4 8', '1a 5e | 2b 6f | 3c 7g | 4d 8h'],
  [6, 'layout1Switch6', '6 | 3 4 | 1 2 YKQ_ICON6 5', '3c 4d 5e | 1a 2b 6f'],
  [6, 'layout2Switch6', '1 | 2 4 | 3 YKQ1_ICON', '1a 3c 5e | 2b 4d 6f'],
  [6, 'pg6key', '1 | 2 | 3 4 | 5 6', '1a 3c 5e | 2b 4d 6f'],
  [6, 'left3right3', '1 4 | 2 5 | 3 6', '1a 4d | 2b 5e | 3c 6f'],
  [6, '', '1 3 5 | 2 4 6', '1a 3c 5e | 2b 4d 6f'],
  [5, 'left3right2', '1/2/3 4/5', '1a/2b/3c 4d/5e'],
  [5, 'left2right3', '1/2 3/4/5', '1a/2b 3c/4d/5e'],
  [5, '', '. . 1/2 | 3 4 5', '. . 1a/2b | 3c 4d 5e'],
  [4, 'layout1Switch4', '1 | 2 / 3 | 4', '1a 3c | 2b 4d'],
  [4, 'layout3Switch4', '4 | 3 1 | 2 YKQ1_ICON', '. 4d . | 3c . 1a | . 2b .'],
  [4, 'layout3Switch4V2', '4 | 1 3 | 2 YKQ1_ICON', '. 4d . | 1a . 3c | . 2b .'],
  [4, 'pg4key', '1 | 2 | 3 | 4', '1a 3c | 2b 4d'],
  [4, 'left2right2', '1 3 | 2 4', '1a 3c | 2b 4d'],
  [3, '', '-/1 -/2 -/3', '1a 2b 3c'],
  [2, '', '-/1 -/2', '1a 2b'],
  [1, '', '1', '1a'],
  [12, '', 'none', undefined],
])('%d keys of layout "%s" are arranged as on the panel', (switches, layout, inSettings, ofButton) => {
  useProducts(product(PANEL, SWITCH, [], { switches, panel: { layout } }));
  expect([settings(switches, layout), buttons()[0]]).toEqual([inSettings, ofButton]);
});

test.each([[12, 3, '9i 10j | 11 12'], [14, 4, '13 14 | 15 16'], [44, 10, '37 38 | 39 40'], [0, 0, undefined]])(
  'a screen with %d keys has %d pages of four', (switches, pages, last) => {
    useProducts(product(PANEL, SWITCH, [], { switches, panel: { layout: '146' } }));
    expect([buttons().length, buttons().at(-1), settings(switches, '146')]).toEqual([pages, last, settings(16, '')]);
  },
);

test('a panel that the catalogue lacks has as many keys as it reports', () => {
  useProducts();
  expect([undefined, 6, 5].map(keyCount => buttons({ keyCount })[0])).toEqual([undefined, '1a 3c 5e | 2b 4d 6f', '. . 1a/2b | 3c 4d 5e']);
});

test('five keys with numbers up to eleven are identified by position on the settings page', () => {
  useProducts(product(ELEVEN_KEYS, SWITCH, [], { switches: 5 }));
  expect(buttons({ pid: ELEVEN_KEYS })).toEqual(['. . 5a/8b | 9c 10d 11e']);
  const onPress = jest.fn();
  render(<SettingsFace pid={ELEVEN_KEYS} cid={COMPANY} onPress={onPress} />);
  fireEvent.press(screen.getByRole('button', { name: '3' }));
  expect(onPress.mock.calls).toEqual([[3]]);
});
