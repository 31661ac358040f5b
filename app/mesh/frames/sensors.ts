import { vendorNumbers as Vendor } from '../../core/AppGlobals/protocol';
import { block, type Field, frame, i8, list, restBytes, u8, u16 } from '../../core/frame';
import * as Op from './sensorOperations';
import { plainTelling, statusSetting } from './setting';

/** Settings and requests for motion and light sensors. */

export const identify = (): number[] => [Op.DEVICE_IDENTIFY];

/** Radar sensor: distances in centimetres, the filter time in tenths of a second, the departure delay in seconds. */
export const septumSensor = statusSetting([Op.SEPTUM_SENSOR_GET, Op.SEPTUM_SENSOR_SET, Op.SEPTUM_SENSOR_RET], {
  sensitivity: u8, detectionRange: u16, shieldingDistance: u16, filterTime: u16, departureDelaySetting: u16, admissionSensitivity: u8,
  entryDistanceIndentation: u16,
});

const highOrLow: Field<number> = { write: u8.write, read: input => (input.byte() === 0 ? 0 : 1) };
const onOrOff: Field<number> = { write: u8.write, read: input => (input.byte() === 1 ? 1 : 0) };

/** 2.4 GHz sensor: the range in percent, the delay in seconds. */
export const ambrel24GSensor = statusSetting([Op.AMBREL_24G_SENSOR_GET, Op.AMBREL_24G_SENSOR_SET, Op.AMBREL_24G_SENSOR_RET], {
  detectionRange: u8, delayTime: u16, presence: onOrOff, motion: onOrOff, senseHighLow: highOrLow,
});

/** The scene that the sensor is linked to. */
export const sensorLink = statusSetting([Vendor.SENSOR_MODE_GET, Vendor.SENSOR_MODE_SET, Vendor.SENSOR_MODE_RET], { mode: u8, sceneId: u16 });
/** Panels use this too. */
export const indicatorLed = statusSetting([Vendor.INDICATOR_LED_GET, Vendor.INDICATOR_LED_SET, Vendor.INDICATOR_LED_RET], { onOff: u8 });
/** Groups that a 2.4 GHz sensor controls. */
export const ambrelGroups = frame([Vendor.AMBREL_SENSOR_GROUP_SET], { groups: list(u8) });

export const sensorRecord = plainTelling([Op.SENSOR_RECORD_GET, Op.SENSOR_RECORD_RET], { status: u8, record: restBytes });

/** How the lamps are adjusted once the measured light has passed `lux`. */
const band = block({ lux: u16, levelStep: i8, timeTenths: u16, intervalTenths: u16, count: u8 });

/** Bands: fast and slow above the target, slow and fast below it. */
export const constantIlluminationFields = {
  targetLux: u16, timeType: u8, startMinutes: u16, endMinutes: u16, intervalTenths: u16, bands: list(band, 4),
};
/** A target of 0 lux switches the mode off. */
export const constantIllumination = statusSetting(
  [Op.CONSTANT_ILLUMINATION_MODE_GET, Op.CONSTANT_ILLUMINATION_MODE_SET, Op.CONSTANT_ILLUMINATION_MODE_RET], constantIlluminationFields,
);
