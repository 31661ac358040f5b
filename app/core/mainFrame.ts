/** The main page, as the tabs know it that are drawn later. */
export const mainFrame = {
  /** In front; 0 until it first opens. */
  tab: 0,
  /** A person has chosen "All devices" on the lights tab, which also shows them for want of a room. */
  isAllChosen: false,
};
