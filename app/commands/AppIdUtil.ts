/** What the firmware's application id tells of a device. */
export const AppIdUtil = {
  /** Whose load faults are not worth an alert; 0 stands for a device that is not on the mesh. */
  HARD_FAULT_NOT_TIP: [0, 61751] as readonly number[],
};
