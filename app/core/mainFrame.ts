/** The tabs of the main page by their numbers, which the events `tab` and `custom_tab_bar` carry. */
export const MainTab = { HOME: 1, LIGHTS: 2, CURTAINS: 3, SENSORS: 4, MINE: 5 } as const;

/** State of the main page, for tabs that are rendered later. */
export const mainFrame = {
  /** The `MainTab` in front; 0 until the main page first opens. */
  tab: 0,
  /** The user has chosen "All devices" on the lights tab, which also shows them if there is no room. */
  isAllChosen: false,
};
