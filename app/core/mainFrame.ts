/** State of the main page, for tabs that are rendered later. */
export const mainFrame = {
  /** Number of the tab in front; 0 until the main page first opens. */
  tab: 0,
  /** The user has chosen "All devices" on the lights tab, which also shows them if there is no room. */
  isAllChosen: false,
};
