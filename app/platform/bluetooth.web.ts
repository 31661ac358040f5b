/** A browser reports no adapter state. That of the simulated phone comes through its bridge. */
export const bluetooth = {
  watch: (_changed: (state: string) => void) => () => {},
};
