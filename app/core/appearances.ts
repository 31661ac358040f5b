/** Bluetooth appearance numbers, as scans report them and a catalogue row's `deviceType` names them. */
export const appearances = {
  APPEARANCE_GENERIC_LIGHT_SOURCE: 1984,
  APPEARANCE_MOTORIZED_CURTAINS: 1860,
  APPEARANCE_MOTORIZED_SWITCH: 1218,
  APPEARANCE_GENERIC_SENSOR: 1344,
  APPEARANCE_NETWORK_DEVICE: 1280,
  APPEARANCE_AIR_PANEL: 1536,
};
