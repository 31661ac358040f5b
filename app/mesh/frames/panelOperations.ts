/** Sub-operations of wall switches and touch panels: read, write, answer. */

export const LUMENO_SUB_OP_SW_KEY_LED_LEVEL = 8;
export const LUMENO_SUB_OP_SW_MOTION_DURATION = 9;
export const LUMENO_SUB_OP_SW_SETTING_GET = 10;

export const SW_LED_COLOR_GET = 32;
export const SW_LED_COLOR_SET = 33;
export const SW_LED_COLOR_RET = 34;

export const DISABLE_BTN_DURATION_GET = 68;
export const DISABLE_BTN_DURATION_SET = 69;
export const DISABLE_BTN_DURATION_RET = 70;

export const DISABLE_STATE_GET = 71;
export const DISABLE_STATE_SET = 72;
export const DISABLE_STATE_RET = 73;

export const SW_BG_RGB_GET = 89;
export const SW_BG_RGB_SET = 90;
export const SW_BG_RGB_RET = 91;

export const DEVICES_LIST_GET = 117;
export const DEVICES_LIST_GET_RET = 118;
export const DEVICES_LIST_SET = 119;
export const DEVICES_LIST_SET_RET = 120;

export const SW_VQ_RGB_GET = 125;
export const SW_VQ_RGB_SET = 126;
export const SW_VQ_RGB_RET = 127;

export const SW_WITH_SCREEN_TXT_GET = 148;
export const SW_WITH_SCREEN_TXT_SET = 149;
export const SW_WITH_SCREEN_TXT_RET = 150;

export const FUNC_GET = 168;
export const FUNC_SET = 169;
export const FUNC_RET = 170;

export const MCU_VER_GET = 171;
export const MCU_VER_RET = 172;

export const THEME_GET = 173;
export const THEME_SET = 174;
export const THEME_RET = 175;

/** Button names use a vendor operation of their own. */
export const SW_SET_BTN_NAME_OP_CODE = 24;
export const SW_SET_BTN_NAME_CLEAR = 0;
export const SW_SET_BTN_NAME_WRITE = 1;
export const SW_SET_BTN_NAME_FRESH = 3;
