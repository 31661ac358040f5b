export const DeviceStorageConst = {
  /** Adds an entry or replaces it. */
  StorageSetTypeAdd: -128,
  StorageSetTypeDel: -127,
  /** Stands between a scene's name and the id of its room. */
  SCENE_GROUP_NAME: '#',
} as const;
