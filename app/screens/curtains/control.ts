import { AppGlobals } from '../../core/AppGlobals';
import { MeshUtil } from '../../home/MeshUtil';

type Curtain = { isGroup: false; controlId: string; index: number } | { isGroup: true; controlId: number };

/** Call this on release only: a curtain would stop and start with every step of a drag. */
export function moveCurtain(curtain: Curtain, percent: number): void {
  if (curtain.isGroup) MeshUtil.levelGroupCurtain(curtain.controlId, percent, 1);
  else MeshUtil.level(curtain.controlId, curtain.index, percent, 1);
}

/** Opens or closes a curtain fully. The command goes to the motor, which is the device's first unit. */
export const driveCurtain = (curtain: Curtain, isOpen: boolean): void =>
  moveCurtain(curtain.isGroup ? curtain : { ...curtain, index: AppGlobals.UNIT0 }, isOpen ? 100 : 0);

export function stopCurtain({ isGroup, controlId }: Curtain): void {
  if (isGroup) MeshUtil.curtainGroupStop(controlId);
  else MeshUtil.curtainStop(controlId);
}
