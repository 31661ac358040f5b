/** Sub-operations of lamps, drivers and partner devices: read, write, answer. */

export const PIN_GET = 65;
export const PIN_SET = 66;
export const PIN_STATUS = 67;

export const FREQ_GET = 81;
export const FREQ_SET = 82;
export const FREQ_RET = 83;

// partner lamps

export const TESMIRE_MODE_GET = 50;
export const TESMIRE_MODE_SET = 51;
export const TESMIRE_MODE_STATUS = 52;

export const RHYTHMIC_MODE_GET = 86;
export const RHYTHMIC_MODE_SET = 87;
export const RHYTHMIC_MODE_RET = 88;

export const KORRANT_SCENE_MODE_SET = 92;

export const KORRANT_LUX_GET = 93;
export const KORRANT_LUX_SET = 94;
export const KORRANT_LUX_RET = 95;

// partner panels

export const FNPK_RESET_PANEL = 54;
export const FENNICK_LOCATION = 84;

export const KESTOVA_KEY_GET = 145;
export const KESTOVA_KEY_SET = 146;
export const KESTOVA_KEY_RET = 147;
