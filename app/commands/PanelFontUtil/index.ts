/** Renders button names as dots, for panels whose screen accepts no text. */
export * as PanelFontUtil from './operations';
