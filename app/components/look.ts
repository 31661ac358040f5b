import { createContext } from 'react';
import { StyleSheet } from 'react-native';
import { AppGlobals } from '../core/AppGlobals';

/** The colours of the current theme; they may change while the app runs, so views ask each time they draw. */
export const theme = () => AppGlobals.THEME_COLOR;

/** Styles out of the theme's colours, made once for each theme: a list asks for them hundreds of times. */
export function themed<Style extends object>(make: () => Style): () => Style {
  let known: { colours: unknown; styles: { made: Style } } | undefined;
  return () => {
    if (known?.colours !== theme()) known = { colours: theme(), styles: StyleSheet.create({ made: make() }) };
    return known!.styles.made;
  };
}

const dark = themed(() => ({ borderWidth: 1, backgroundColor: theme().button.commonBackground, borderColor: look.edge }));
const lit = themed(() => ({ borderWidth: 1, ...look.lit }));

/** Whether texts and pictures stand on light, and are dark therefore. */
export const OnLight = createContext(false);

/** Ground and edge of everything that lies on a page; amber while what it stands for is on. */
export const panel = (isLit = false) => (isLit ? lit() : dark());

/** One set of measures for every screen. */
export const look = {
  /** Between rows, and from a panel's edge to the window's. */
  gap: 10,
  /** Inside rows and panels. */
  inset: 15,
  radius: 10,
  row: 50,
  /** The least that a finger hits safely. */
  touch: 44,

  title: 17,
  text: 15,
  small: 13,

  line: '#78787880',
  faint: '#B4BBC4',
  /** Text and marks on the theme's highlight colour. */
  onAccent: '#101418',
  mask: 'rgba(0, 0, 0, 0.6)',
  /** Lifts a panel off a black ground. */
  edge: '#FFFFFF1F',
  field: '#FFFFFF14',
  /** Amber is light; the theme's highlight colour is for what a person chooses or does. */
  lit: { backgroundColor: '#FFCB84', borderColor: '#FFB44F80' },
} as const;
