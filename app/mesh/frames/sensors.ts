import { vendorNumbers as Vendor } from '../../core/AppGlobals/protocol';
import { block, type Field, frame, i8, list, restBytes, u8, u16 } from '../../core/frame';
import { MeshProfileConst as Profile } from '../profile';
import * as Op from './sensorOperations';
import { plainTelling, statusSetting } from './setting';

/** What motion and light sensors are told and asked, and what their links hold. */

export const identify = (): number[] => [Op.DEVICE_IDENTIFY];

/** Radar sensor: distances in centimetres, the filter time in tenths of a second, the departure delay in seconds. */
export const septumSensor = statusSetting([Op.SEPTUM_SENSOR_GET, Op.SEPTUM_SENSOR_SET, Op.SEPTUM_SENSOR_RET], {
  sensitivity: u8, detectionRange: u16, shieldingDistance: u16, filterTime: u16, departureDelaySetting: u16, admissionSensitivity: u8,
  entryDistanceIndentation: u16,
});

const highOrLow: Field<number> = { write: u8.write, read: input => (input.byte() === 0 ? 0 : 1) };

/** 2.4 GHz sensor: the range in percent, the delay in seconds. */
export const ambrel24GSensor = statusSetting([Op.AMBREL_24G_SENSOR_GET, Op.AMBREL_24G_SENSOR_SET, Op.AMBREL_24G_SENSOR_RET], {
  detectionRange: u8, delayTime: u16, presence: u8, motion: u8, senseHighLow: highOrLow,
});

/** The scene that the sensor is linked to. */
export const sensorLink = statusSetting([Vendor.SENSOR_MODE_GET, Vendor.SENSOR_MODE_SET, Vendor.SENSOR_MODE_RET], { mode: u8, sceneId: u16 });
/** Panels have one, too. */
export const indicatorLed = statusSetting([Vendor.INDICATOR_LED_GET, Vendor.INDICATOR_LED_SET, Vendor.INDICATOR_LED_RET], { onOff: u8 });
/** What a 2.4 GHz sensor drives. */
export const ambrelGroups = frame([Vendor.AMBREL_SENSOR_GROUP_SET], { groups: list(u8) });

export const sensorRecord = plainTelling([Op.SENSOR_RECORD_GET, Op.SENSOR_RECORD_RET], { status: u8, record: restBytes });

/** How the lamps follow once the measured light has passed `lux`. */
const band = block({ lux: u16, levelStep: i8, timeTenths: u16, intervalTenths: u16, count: u8 });

/** Bands: fast and slow above the target, slow and fast below it. */
export const constantIlluminationFields = {
  targetLux: u16, timeType: u8, startMinutes: u16, endMinutes: u16, intervalTenths: u16, bands: list(band, 4),
};
/** A target of 0 lux switches the mode off. */
export const constantIllumination = statusSetting(
  [Op.CONSTANT_ILLUMINATION_MODE_GET, Op.CONSTANT_ILLUMINATION_MODE_SET, Op.CONSTANT_ILLUMINATION_MODE_RET], constantIlluminationFields,
);

// links

/** Light values that a sensor gives to a target, by function. */
export interface SensorAction {
  func: number;
  level?: number;
  temperature?: number;
  deltaUv?: number;
  hue?: number;
  saturation?: number;
  onOff?: number;
  sceneId?: number;
}

const onOff = block({ onOff: u8 });
const valuesOf: Record<number, Field<unknown>> = {
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_HSL]: block({ level: u16, hue: u16, saturation: u16 }),
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_CTL]: block({ level: u16, temperature: u16, deltaUv: u16 }),
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_LEVEL]: block({ level: u16 }),
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_SCENE]: block({ sceneId: u8 }),
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_NONE]: block({}),
};

const action: Field<SensorAction> = {
  write(out, value) {
    u16.write(out, value.func);
    (valuesOf[value.func] ?? onOff).write(out, value as never);
  },
  read(input) {
    const func = u16.read(input);
    return { func, ...(valuesOf[func] ?? onOff).read(input) as object };
  },
};

/** Follows the target's address. `secondStep` is a time and a level; links that only switch off have none. */
export const linkAction = frame([], { action, step1Time: u16, secondStep: list(u16) });

/** Takes the place of a link's targets: the sensor drives nothing. */
export const clearedLink = (): number[] => [0, 255, 0];
