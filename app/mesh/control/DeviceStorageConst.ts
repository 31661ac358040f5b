export const DeviceStorageConst = {
  /** Adds or replaces an entry. */
  StorageSetTypeAdd: -128,
  StorageSetTypeDel: -127,
  /** Separates a scene's name from its room id. */
  SCENE_GROUP_NAME: '#',
} as const;
