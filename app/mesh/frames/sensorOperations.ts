/** Sub-operations of motion and light sensors: read, write, answer. */

export const DEVICE_IDENTIFY = 45;

export const SEPTUM_SENSOR_GET = 111;
export const SEPTUM_SENSOR_SET = 112;
export const SEPTUM_SENSOR_RET = 113;

export const AMBREL_24G_SENSOR_GET = 114;
export const AMBREL_24G_SENSOR_SET = 115;
export const AMBREL_24G_SENSOR_RET = 116;

export const CONSTANT_ILLUMINATION_MODE_GET = 131;
export const CONSTANT_ILLUMINATION_MODE_SET = 132;
export const CONSTANT_ILLUMINATION_MODE_RET = 133;

export const SENSOR_RECORD_GET = 143;
export const SENSOR_RECORD_RET = 144;
