import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { controlAddress } from '../mesh/control/addressing';
import { expectAnswer } from '../mesh/control/ownAnswers';
import { sendSetting } from '../mesh/control/sendSetting';
import { RollerStroke, rollerStroke, slatCalibration, SLATS_DOWN, SLATS_UP, slatTurn, strokeReset } from '../mesh/frames/curtains';
import { powerUpFrames } from '../mesh/frames/powerUp';
import { QxBleApi } from '../mesh/QxBleApi';

/** Teaches curtain motors their stroke and the angle of their slats. */

function send(operation: string, btAddr: string, frame: number[], ...values: number[]): void {
  log(`CurtainUtil${operation}:`, btAddr, ...values);
  sendSetting(btAddr, frame);
}

const stroke = (operation: string, action: number[]) => (btAddr: string): void => send(operation, btAddr, rollerStroke.make({ action }));

const turn = (operation: string, direction: number) => (btAddr: string, degrees: number): void =>
  send(operation, btAddr, slatTurn.make({ direction, degrees }), degrees);

export const CurtainUtil = {
  /** The motor forgets its stroke. */
  clearCurtainStroke(btAddr: string): void {
    expectAnswer('reset', btAddr);
    send('clearCurtainStroke', btAddr, strokeReset.set());
  },

  // a roller curtain's stroke

  openRollerCurtainStroke: stroke('openRollerCurtainStroke', RollerStroke.OPEN),
  closeRollerCurtainStroke: stroke('closeRollerCurtainStroke', RollerStroke.CLOSE),
  stopRollerCurtainStroke: stroke('stopRollerCurtainStroke', RollerStroke.STOP),
  deleteRollerCurtainStroke: stroke('deleteRollerCurtainStroke', RollerStroke.DELETE),
  /** The present position becomes the upper end. */
  setRollerCurtainStrokeUp: stroke('setRollerCurtainStrokeUp', RollerStroke.SET_UPPER_END),
  setRollerCurtainStrokeDown: stroke('setRollerCurtainStrokeDown', RollerStroke.SET_LOWER_END),

  // slats

  /** The angle that the slats take by default, 0 to 65535: the unit's state after a loss of power. */
  setCurtainAngle(btAddr: string, unit: number, value: number): void {
    log('CurtainUtilsetCurtainAngle:', btAddr, unit, value);
    QxBleApi.powerupStateSet(controlAddress(btAddr), unit, powerUpFrames.level.make({ level: value }), AppGlobals.ACK_TYPE_NONE);
  },

  /** 0 degrees is a short jog. */
  setRollerShutterWithAngleUp: turn('setRollerShutterWithAngleUp', SLATS_UP),
  setRollerShutterWithAngleDown: turn('setRollerShutterWithAngleDown', SLATS_DOWN),

  /** The degrees between closed and open slats. */
  setRollerShutterWithAngleCalibrationValue: (btAddr: string, value: number): void =>
    send('setRollerShutterWithAngleCalibrationValue', btAddr, slatCalibration.set({ value }), value),
  getRollerShutterWithAngleCalibrationValue: (btAddr: string): void =>
    send('getRollerShutterWithAngleCalibrationValue', btAddr, slatCalibration.get()),
};
