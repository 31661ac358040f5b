/** What has changed in the current home: the payload of the event `create`. */
export const HomeChange = {
  /** Rooms, groups or their names. */
  GROUPS: 0,
  /** Another home or mesh is the current one. */
  SWITCHED: 1,
  SCENES: 2,
  QUICK: 3,
  /** A home was created or joined. */
  ADDED: 4,
  /** The current home was deleted, or the user was removed from it. */
  GONE: 5,
  /** The demo home has changed. */
  DEMO: 6,
} as const;
