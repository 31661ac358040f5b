import { fireEvent, render, screen } from '@testing-library/react-native';
import { joinMesh, LAMP, unit } from '../../../mesh/control/fakeMesh';
import { COMPANY, product, useProducts } from '../../../mesh/devices/catalogue.fixture';
import { Lamp } from './Lamp';
import { HueRow } from './rows';

test('each touch of an arrow turns the hue by one degree', () => {
  useProducts(product(45, 1984, [3, 4, 5]));
  joinMesh([unit({ pid: 45, cid: COMPANY, onOff: true, level: 50, isLevel: true, isHsl: true, hue: 0, saturation: 65535 } as never)]);
  const lamp = new Lamp({ on: () => {}, closeWithDevice: () => {}, endWith: () => {}, after: () => {} } as never, { isGroup: false, controlId: LAMP, index: 0 });
  lamp.open();
  render(<HueRow lamp={lamp} />);
  const seen = [1, 1, 1].map(() => {
    fireEvent.press(screen.getByRole('button', { name: 'RGB +' }));
    return screen.getByLabelText('RGB, °').props.value;
  });
  expect(seen).toEqual(['1', '2', '3']);
});
