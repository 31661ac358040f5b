/** A browser has no adapter to tell of; that of the simulated phone is heard through its bridge. */
export const bluetooth = {
  watch: (_changed: (state: string) => void) => () => {},
};
