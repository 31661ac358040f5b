import { counted, frame, list, u8, u16 } from '../../core/frame';
import { typedBlock } from './fields';
import { statusSetting } from './setting';

/** Settings that travel on the maker's own vendor operation 5. */

// drivers and sensors

/** The product that a convertible driver runs as. */
export const driverProduct = statusSetting([29, 30, 31], { pid: u16 });
/** A driver's output current in mA. */
export const outputCurrent = statusSetting([35, 36, 37], { current: u16 });
export const sensorLink = statusSetting([23, 24, 25], { mode: u8, sceneId: u16 });
export const indicatorLed = statusSetting([40, 41, 42], { onOff: u8 });
export const ambrelGroups = frame([16], { groups: list(u8) });

// panels

/** The hours in which a panel's backlight is on. */
export const backlightHours = statusSetting([12, 13, 14], { startHour: u8, startMinute: u8, endHour: u8, endMinute: u8 });

// lamps

export const colourLoop = frame([18], { start: u8, mode: u8, timeMs: u16 });
/** The loop of the second RGB lamp kind, on operation 0. */
export const romanticLoop = (): number[] => [127, 180, 1, 8];

// gateways

/** `isMissing` 1: the gateway asks for its key. */
export const gatewayKey = statusSetting([20, 21, 22], { isMissing: u8 }, { key: list(u8) });
/** `isMissing` 1: the gateway asks which home it serves. */
export const gatewayServer = statusSetting([26, 27, 28], { isMissing: u8 }, { homeMeshUid: typedBlock(2), token: typedBlock(3) });

/** A gateway has been reset. */
export const RESET_APP_STATUS = 39;
export const BAUD_RET = 80;

/** An air panel says that its state has changed. */
export const AIRCONDITION_CHANGE = 57;
/** Tells every device that scenes or rooms have changed. */
export const meshConfigChanged = (): number[] => [58];

/** The home that a Wi-Fi gateway serves, on operation 12. */
export const gatewayHome = {
  set: frame([10], { homeUid: counted(u8, u8) }),
  get: (): number[] => [12],
  answer: frame([13], { homeUid: counted(u8, u8) }),
};
