import { vendorNumbers as Vendor } from '../../core/AppGlobals/protocol';
import { bytes, type Field, list, restBytes, u16, u32, u8, type Values } from '../../core/frame';
import * as Op from './panelOperations';
import { ANSWER_VALUE, plainSetting, plainTelling, statusSetting } from './setting';

/** Settings of all wall panels, except for their buttons. */

const hours = { startHour: u8, startMinute: u8, endHour: u8, endMinute: u8 };

/** The child lock itself; `lockHours` are the hours of the day in which it is active. */
export const childLock = statusSetting([Op.DISABLE_STATE_GET, Op.DISABLE_STATE_SET, Op.DISABLE_STATE_RET], { value: u8 });
const hoursOfLock = statusSetting([Op.DISABLE_BTN_DURATION_GET, Op.DISABLE_BTN_DURATION_SET, Op.DISABLE_BTN_DURATION_RET], hours);
export const lockHours: typeof hoursOfLock = {
  ...hoursOfLock,
  // Panels report the hours with any status.
  read(data) {
    const answer = hoursOfLock.read(data);
    return answer?.value ? { ...answer, status: ANSWER_VALUE } : answer;
  },
};

/** Colour of the key LEDs: [0, 1] orange, [1, 0] white. */
export const keyColour = plainSetting([Op.SW_LED_COLOR_GET, Op.SW_LED_COLOR_SET, Op.SW_LED_COLOR_RET], { colour: bytes(2) });

const hoursOfBacklight = statusSetting([12, 13, Vendor.LUMENO_SUB_OP_BG_LED_TIME_RET], hours);
/** The hours in which a panel's backlight is on. Some panels don't confirm a change, so it is read back. */
export const backlightHours = {
  ...hoursOfBacklight,
  isSilent: true,
  verdict(data: readonly number[], written: Values<typeof hours>): boolean | undefined {
    const { status, value } = hoursOfBacklight.read(data) ?? {};
    const isSame = status === ANSWER_VALUE && String(hoursOfBacklight.set(value!)) === String(hoursOfBacklight.set(written));
    return isSame || hoursOfBacklight.verdict(data);
  },
};

/** Panels report all of these at once. The backlight is a mesh level, the duration in seconds. */
const panelState = { backlight: u16, secondBacklight: u16, vibration: u16, motionDuration: u16 };
/** The app only sets the first of the two levels. */
const firstLevel: Field<number> = {
  write: (out, level) => bytes(4).write(out, [level, level >> 8, 0xff, 0xff]),
  read: input => u32.read(input) & 0xffff,
};
const partOfState = <Written extends Partial<typeof panelState>>(setOp: number, written: Written) =>
  plainSetting([Op.LUMENO_SUB_OP_SW_SETTING_GET, setOp, Vendor.LUMENO_SUB_OP_SW_SETTING_RET], panelState, written);
export const panelBacklight = partOfState(7, { backlight: firstLevel });
export const panelVibration = partOfState(Op.LUMENO_SUB_OP_SW_KEY_LED_LEVEL, { vibration: u16 });
export const panelMotionDuration = partOfState(Op.LUMENO_SUB_OP_SW_MOTION_DURATION, { motionDuration: u16 });

/** RGB of eight zones. */
export const zoneColours = statusSetting([Op.SW_BG_RGB_GET, Op.SW_BG_RGB_SET, Op.SW_BG_RGB_RET], { unused: u8, colours: bytes(24) });
/** RGB of the buttons, then of the backlight. */
export const twoColours = statusSetting([Op.SW_VQ_RGB_GET, Op.SW_VQ_RGB_SET, Op.SW_VQ_RGB_RET], { colours: bytes(6) });

/** One byte per button: `BTN_TYPE_CLOSED` or `BTN_TYPE_PULSED`. */
export const keyTypes = statusSetting([Op.FUNC_GET, Op.FUNC_SET, Op.FUNC_RET], { types: list(u8) });

/** `text` in UTF-8. */
export const controllerVersion = plainTelling([Op.MCU_VER_GET, Op.MCU_VER_RET], { text: restBytes });
