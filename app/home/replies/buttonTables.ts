import { vendorNumbers } from '../../core/AppGlobals/protocol';
import type { ButtonDeviceTarget, ButtonSetting } from '../../core/types/vendor';
import { BleUtil } from '../../mesh/BleUtil';
import {
  buttonRecords, type ButtonRecord, oldButtonTable, readUnitTarget, TARGET_GROUPS, TARGET_UNIT, unitOfBit,
} from '../../mesh/frames/buttonTable';
import { readWhole } from '../../mesh/frames/fields';

/** Button tables of older panels, which report all buttons at once. */

/** The oldest panels: four buttons with one target each. */
export function readOldButtonTable(data: number[]): ButtonSetting[] | undefined {
  return readWhole(oldButtonTable, data)?.buttons.map((button, key) => {
    const unit = readUnitTarget(button.target);
    const isUnset = button.targetType === TARGET_UNIT && !unit;
    return {
      key,
      btn: isUnset ? -1 : key,
      func: button.func,
      isAck: button.isAck === 1,
      addrType: button.targetType,
      addr: button.targetType === TARGET_UNIT ? unit?.btAddr ?? '' : BleUtil.byte2short(button.target, 0),
      index: button.targetType === TARGET_UNIT ? unit?.unit ?? 0 : 0,
      scene: button.scene,
      per: BleUtil.qxLevel2Percent(button.level),
    };
  });
}

function targetsOf({ targetType, target }: ButtonRecord): ButtonDeviceTarget[] {
  if (targetType === TARGET_GROUPS) {
    const [count] = target;
    // 255 stands for none.
    return count >= target.length ? [] : target.slice(1, 1 + count).map(controlId => ({ controlId, index: 0, isGroup: true }));
  }
  const unit = targetType === TARGET_UNIT ? readUnitTarget(target) : undefined;
  return unit ? [{ controlId: unit.btAddr, index: unitOfBit(unit.unit), isGroup: false }] : [];
}

function buttonNumber({ targetType, target }: ButtonRecord, key: number): number {
  if (targetType === TARGET_GROUPS) return key;
  if (targetType !== TARGET_UNIT) return 0;
  return readUnitTarget(target) ? key : -1;
}

/** The panel's function numbers for stepwise changes: brightness (5, and 11, which can also go down), white, curtain and colour. */
const withLevel = [5, 11, 13, 18, 24];

export function readButtonRecords(data: number[]): ButtonSetting[] | undefined {
  return buttonRecords.answer.read(data)?.buttons.map((button, key) => ({
    key,
    btn: buttonNumber(button, key),
    func: button.func,
    scene: button.scene,
    per: withLevel.includes(button.func) ? Math.trunc(button.para / 655) : 10,
    controlData: targetsOf(button),
    opcode: vendorNumbers.LUMENO_SUBOP_RET_BTNFUNC,
  }));
}
