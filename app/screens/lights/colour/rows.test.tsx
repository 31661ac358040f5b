import { fireEvent, render, screen } from '@testing-library/react-native';
import { bridge, joinMesh, LAMP, unit } from '../../../mesh/control/fakeMesh';
import { COMPANY, product, useProducts } from '../../../mesh/devices/catalogue.fixture';
import { Lamp } from './Lamp';
import { LampControls } from './LampControls';
import { ProfessionalControls } from './ProfessionalControls';
import { HueRow } from './rows';

const [COLOUR, OWN_WHITE] = [45, 46];

beforeAll(() => useProducts(product(COLOUR, 1984, [3, 4, 5]), product(OWN_WHITE, 1984, [3, 14])));

function open(pid: number): Lamp {
  joinMesh([unit({ pid, cid: COMPANY, onOff: true, level: 50, isLevel: true, isHsl: true, hue: 0, saturation: 65535 } as never)]);
  const lamp = new Lamp({ on: () => {}, closeWithDevice: () => {}, addCleanup: () => {}, after: () => {} } as never, { isGroup: false, controlId: LAMP, index: 0 });
  lamp.open();
  return lamp;
}

test('each touch of an arrow turns the hue by one degree', () => {
  render(<HueRow lamp={open(COLOUR)} />);
  const seen = [1, 1, 1].map(() => {
    fireEvent.press(screen.getByRole('button', { name: 'RGB +' }));
    return screen.getByLabelText('RGB, °').props.value;
  });
  expect(seen).toEqual(['1', '2', '3']);
});

test('the level of a separate white channel is sent in the same scale as that of the lamp', () => {
  render(<LampControls lamp={open(OWN_WHITE)} isProfessional={false} />);
  bridge.sent();
  const field = screen.getByLabelText('White light brightness, %');
  fireEvent.changeText(field, '50');
  fireEvent(field, 'blur');
  expect(bridge.sent()).toEqual([expect.arrayContaining(['hslSet', 32750])]);
});

test('where the saturation has a row of its own, another hue leaves it as it was set', () => {
  const lamp = open(COLOUR);
  render(<ProfessionalControls lamp={lamp} tab="hsl" onTab={() => {}} />);
  const field = screen.getByLabelText('Saturation adjustment (S), %');
  fireEvent.changeText(field, '0');
  fireEvent(field, 'blur');
  fireEvent.press(screen.getByRole('button', { name: 'Color adjustment (H) +' }));
  expect(lamp.light.get()).toMatchObject({ hue: 182, saturation: 0 });
});
