/** Draws button names for panels whose screen takes dots, not texts. */
export * as PanelFontUtil from './operations';
