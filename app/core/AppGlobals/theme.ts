/** Colours are "#" and six or eight hexadecimal digits. */
export interface ThemeColor {
  topNavigationBar: { background: string; text: string };
  bottomNavigationBar: { background: string; text: string };
  button: { commonBackground: string; specialBackground: string };
  popupBackground: string;
  airConditioning: {
    colds: string[];
    warns: string[];
    scheduleBackground: string;
    controlBackground: string;
    controlFunctionBackground: string;
  };
  text: { common: string; warn: string; prompt: string };
}

/** A theme as the store and the catalogue service hold it. */
export interface ThemeEntry {
  uid: string;
  version: number;
  colors: ThemeColor;
  /** Device kinds whose tab the theme hides. */
  functions?: { notSupportS?: string[] | null };
}

export interface ThemeRecord {
  data: ThemeEntry[];
}

export const DEFAULT_THEME_COLOR: ThemeColor = {
  topNavigationBar: { background: '#1A1A1A', text: '#ffffff' },
  bottomNavigationBar: { background: '#1A1A1A', text: '#ffffff' },
  button: { commonBackground: '#07070766', specialBackground: '#81AFF9' },
  popupBackground: '#000000',
  airConditioning: {
    colds: ['#0271C5', '#0E85E0', '#86CCFD'],
    warns: ['#E66F2D', '#F2863F', '#F3A979'],
    scheduleBackground: '#67b1EACC',
    controlBackground: '#07070780',
    controlFunctionBackground: '#4C4C4C33',
  },
  text: { common: '#ffffff', warn: '#E67979', prompt: '#81AFF9' },
};

/** The current theme. */
export const themeFields = {
  THEME_UID: '1',
  THEME_COLOR: DEFAULT_THEME_COLOR,
  /** True: the app's own pictures; false: the files of a downloaded theme, where they are there. */
  IS_THEME_IMAGE_LOCAL: true,
  /** Folder of a downloaded theme's pictures, ends in "/". */
  IMAGE_BASE_URI: '',
  IS_LIGHT_TAB_SHOW: true,
  IS_CURTAIN_TAB_SHOW: true,
  IS_SENSOR_TAB_SHOW: true,
};
