import { frame, restBytes, u16, u8 } from '../../core/frame';
import { statusSetting } from './setting';

/** Calibration frames for curtain motors. */

export const LUMENO_SUB_OP_CURTAIN_FACTORY_RESET = 43;
export const LUMENO_SUB_OP_CURTAIN_FACTORY_RESET_STATUS = 44;
export const LUMENO_ROLLER_STROKE = 85;
export const ROLLER_SHUTTER_WITH_ANGLE_CALIBRATION_VALUE_GET = 137;
export const ROLLER_SHUTTER_WITH_ANGLE_CALIBRATION_VALUE_SET = 138;
export const ROLLER_SHUTTER_WITH_ANGLE_CALIBRATION_VALUE_RET = 139;

/** Makes the motor forget its stroke. */
export const strokeReset = {
  set: (): number[] => [LUMENO_SUB_OP_CURTAIN_FACTORY_RESET],
  answer: (): number[] => [LUMENO_SUB_OP_CURTAIN_FACTORY_RESET_STATUS],
};

/** Actions of a roller curtain's motor while its stroke is being taught. */
export const RollerStroke = { OPEN: [1], CLOSE: [2], STOP: [3], DELETE: [7], SET_UPPER_END: [9, 1], SET_LOWER_END: [9, 2] };
export const rollerStroke = frame([LUMENO_ROLLER_STROKE, 3], { action: restBytes });

/** Turns slats by an angle; 0 degrees is a short jog. */
export const SLATS_UP = 25;
export const SLATS_DOWN = 26;
export const slatTurn = frame([LUMENO_ROLLER_STROKE, 2], { direction: u8, degrees: u16 });

const calibration = statusSetting(
  [
    ROLLER_SHUTTER_WITH_ANGLE_CALIBRATION_VALUE_GET,
    ROLLER_SHUTTER_WITH_ANGLE_CALIBRATION_VALUE_SET,
    ROLLER_SHUTTER_WITH_ANGLE_CALIBRATION_VALUE_RET,
  ],
  { value: u16 },
);
/** The angle between closed and open slats, in degrees. */
export const slatCalibration = {
  ...calibration,
  isSilent: true,
  // A different value may answer an earlier request.
  verdict: (data: readonly number[], { value }: { value: number }) => calibration.read(data)?.value?.value === value || undefined,
};
