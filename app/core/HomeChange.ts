/** What the event `create` announces of the current home. */
export const HomeChange = {
  /** Rooms, groups or their names. */
  GROUPS: 0,
  /** Another home or mesh is the current one. */
  SWITCHED: 1,
  SCENES: 2,
  QUICK: 3,
  /** A home was created or joined. */
  ADDED: 4,
  /** The current home is gone. */
  GONE: 5,
  /** The virtual home was written. */
  DEMO: 6,
} as const;
