import { createContext } from 'react';
import { StyleSheet } from 'react-native';
import { AppGlobals } from '../core/AppGlobals';

/** The colours of the current theme. They may change while the app runs, so call this on every render. */
export const theme = () => AppGlobals.THEME_COLOR;

/** Styles with colours of the theme, created once per theme, as lists use them hundreds of times. */
export function themed<Style extends object>(make: () => Style): () => Style {
  let known: { colours: unknown; styles: { made: Style } } | undefined;
  return () => {
    if (known?.colours !== theme()) known = { colours: theme(), styles: StyleSheet.create({ made: make() }) };
    return known!.styles.made;
  };
}

const dark = themed(() => ({ borderWidth: 1, backgroundColor: theme().button.commonBackground, borderColor: look.edge }));
const lit = themed(() => ({ borderWidth: 1, ...look.lit }));

/** Whether the background is light, so that texts and icons must be dark. */
export const OnLight = createContext(false);

/** Background and border of everything on a page; amber while the device is on. */
export const panel = (isLit = false) => (isLit ? lit() : dark());

/** Measurements for all screens. */
export const look = {
  /** Between rows, and between a panel and the window's edge. */
  gap: 10,
  /** Padding of rows and panels. */
  inset: 15,
  radius: 10,
  row: 50,
  /** Minimum size of a touch target. */
  touch: 44,

  title: 17,
  text: 15,
  small: 13,

  line: '#78787880',
  faint: '#B4BBC4',
  /** Texts and icons on the theme's highlight colour. */
  onAccent: '#101418',
  mask: 'rgba(0, 0, 0, 0.6)',
  /** Sets a panel off from a black background. */
  edge: '#FFFFFF1F',
  field: '#FFFFFF14',
  /** Amber stands for light; the theme's highlight colour is for what the user selects or does. */
  lit: { backgroundColor: '#FFCB84', borderColor: '#FFB44F80' },
} as const;
