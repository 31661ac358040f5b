/** Values of `onMeshStatus`. */
export const MeshState = { LOST: 0, JOINED: 1, JOINING: 3, JOIN_FAILED: 4, WRONG_PASSWORD: 9 } as const;
