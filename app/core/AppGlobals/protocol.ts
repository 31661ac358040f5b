/** Protocol numbers of the devices. `AppGlobals` offers them to the screens; the mesh layer imports them from here. */

/** Also part of `MeshProfileConst`. */
export const profileNumbers = {
  QX_PROFILE_FUNCTION_ID_ONOFF: 2,
  QX_PROFILE_FUNCTION_ID_LEVEL: 3,
  QX_PROFILE_FUNCTION_ID_CTL: 4,
  QX_PROFILE_FUNCTION_ID_HSL: 5,
  QX_PROFILE_FUNCTION_ID_SENSOR_CLIENT: 11,

  // requested acknowledgement of a command
  ACK_TYPE_NONE: 0,
  ACK_TYPE_REMOTE: 1,
  ACK_TYPE_ALL: 2,

  UNIT0: 0,
  /** The scene state of a unit is not known yet. */
  SCENE_TOGGLE_INIT: -1,
  SOURCE_ADDRESS_PUBLIC: 2,

  /** One unit: a 6-byte address and the unit as a bit. */
  CLIENT_CONTROL_TARGET_SINGLE: 1,
  /** A group: 1 and the group id. */
  CLIENT_CONTROL_TARGET_MULTI: 2,
  SENSOR_PROPERTY_MOTION: 1,
  SENSOR_PROPERTY_LUMINANCE: 2,

  /** Added to the vendor operation in replies; the sum is a signed 16-bit number. */
  QX_PROFILE_CORE_OP_VENDOR_START: -32768,
} as const;

export const vendorNumbers = {
  // vendor operations, as passed to the mesh bridge
  /** The maker's own settings; the first byte of each frame is the sub-operation. */
  VENDOR_OP_LUMENO: 5,
  VENDOR_OP_LUMENO_NEW: 32765,
  VENDOR_LUMENO_STATUS: 4098,
  VENDOR_CURTAIN_STOP: 4099,
  VENDOR_CURTAIN_CHANGE_DIR: 4100,

  // sub-operations of VENDOR_OP_LUMENO
  LUMENO_SUBOP_SET_BTNFUNC: 0,
  LUMENO_SUBOP_GET_BTNFUNC: 1,
  LUMENO_SUBOP_RET_BTNFUNC: 2,
  LUMENO_SUB_OP_SW_SETTING_RET: 11,
  LUMENO_SUB_OP_BG_LED_TIME_RET: 14,
  LUMENO_SW_CONTROL_TYPE_SINGLE: 0,
  LUMENO_SW_CONTROL_TYPE_MULTI: 1,
  AMBREL_SENSOR_GROUP_GET: 15,
  AMBREL_SENSOR_GROUP_SET: 16,
  AMBREL_SENSOR_GROUP_RET: 17,
  GW_KEY_GET: 20,
  GW_KEY_SET: 21,
  GW_KEY_RET: 22,
  SENSOR_MODE_GET: 23,
  SENSOR_MODE_SET: 24,
  SENSOR_MODE_RET: 25,
  GW_SERVER_CONFIG_GET: 26,
  GW_SERVER_CONFIG_SET: 27,
  GW_SERVER_CONFIG_RET: 28,
  PWM5_PID_GET: 29,
  PWM5_PID_SET: 30,
  PWM5_PID_RET: 31,
  POWER_LEVEL_GET: 35,
  POWER_LEVEL_SET: 36,
  POWER_LEVEL_RET: 37,
  INDICATOR_LED_GET: 40,
  INDICATOR_LED_SET: 41,
  INDICATOR_LED_RET: 42,
} as const;
