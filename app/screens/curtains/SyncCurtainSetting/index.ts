import { CurtainUtil } from '../../../commands/CurtainUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { isJoined } from '../../../core/guards';
import type { GroupRecord } from '../../../core/types/cloud';
import type { UnitView } from '../../../core/types/mesh';
import { screen } from '../../../core/Screen';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/DeviceFunctionByPidCidUtil';
import { ChoicePage } from '../../choice/ChoicePage';
import { DeviceChoice } from '../../choice/DeviceChoice';
import { unitChoice, type Choice } from '../../choice/rooms';

export interface SyncCurtainSettingParams {
  /** The shutter that is calibrated already. */
  btAddr: string;
  /** Degrees between closed and open slats. */
  settingPara: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SyncCurtainSetting: SyncCurtainSettingParams;
  }
}

/** Gives the calibration of one shutter's slats to others. */
export class SyncCurtainSetting extends DeviceChoice<SyncCurtainSettingParams> {
  protected override isListed({ groupType, groupId }: GroupRecord): boolean {
    return groupType === AppGlobals.GROUP_TYPE_CURTAIN && groupId !== AppGlobals.LIGHT_GROUP_NUM;
  }

  protected override choices(units: readonly UnitView[]): Choice[] {
    const { btAddr } = this.params;
    return units
      .filter(({ controlId, pid, cid }) => controlId !== btAddr && DeviceFunctionByPidCidUtil.isRollerShutterWithAngleCurtain(pid, cid))
      .map(unitChoice);
  }

  /** Nothing moves a shutter only to show which one it is. */
  override find(): void {
    isJoined();
  }

  protected override confirmed(): void {
    for (const { controlId } of this.chosenUnits) CurtainUtil.setRollerShutterWithAngleCalibrationValue(controlId, this.params.settingPara);
    this.navigation.goBack();
  }
}

export default screen(SyncCurtainSetting, ChoicePage);
