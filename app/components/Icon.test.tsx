import { fireEvent, render } from '@testing-library/react-native';
import { Image } from 'react-native';
import Svg from 'react-native-svg';
import { AppGlobals } from '../core/AppGlobals';
import { DEFAULT_THEME_COLOR } from '../core/AppGlobals/theme';
import { files } from '../platform/files';
import { Icon } from './Icon';

afterEach(() => Object.assign(AppGlobals, { IS_THEME_IMAGE_LOCAL: true, THEME_COLOR: DEFAULT_THEME_COLOR }));

test('a picture comes from the downloaded theme, or from the app if the theme\'s file is missing or broken', () => {
  jest.spyOn(files, 'names').mockReturnValue(['lamp_on@3x.png']);
  Object.assign(AppGlobals, { IS_THEME_IMAGE_LOCAL: false, IMAGE_BASE_URI: 'file:///theme/' });
  const { UNSAFE_queryAllByType: all, rerender } = render(<Icon name="LAMP_OFF" />);
  const kinds = () => [all(Image).length, all(Svg).length];
  expect(kinds()).toEqual([0, 1]);

  rerender(<Icon name="LAMP_ON" />);
  expect(kinds()).toEqual([1, 0]);
  fireEvent(all(Image)[0], 'error');
  expect(kinds()).toEqual([0, 1]);
});

test('a picture uses the theme\'s colours at its next render, or a given colour', () => {
  const { rerender, toJSON } = render(<Icon name="TAB_PRE1" />);
  const look = () => JSON.stringify(toJSON());
  const first = look();

  AppGlobals.THEME_COLOR = { ...DEFAULT_THEME_COLOR, button: { ...DEFAULT_THEME_COLOR.button, specialBackground: '#00FF00' } };
  rerender(<Icon name="TAB_PRE1" />);
  expect(look()).not.toBe(first);
  rerender(<Icon name="TAB_PRE1" color={DEFAULT_THEME_COLOR.button.specialBackground} />);
  expect(look()).toBe(first);
});
