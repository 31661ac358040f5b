import { CurtainUtil } from '../../../commands/CurtainUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { screen } from '../../../core/Screen';
import type { UnitView } from '../../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { ChoicePage } from '../../choice/ChoicePage';
import { DeviceChoice } from '../../choice/DeviceChoice';
import { choiceOf, type Choice, type Kind } from '../../choice/rooms';
import type { RoomOrGroup } from '../../choice/targets';

interface SyncCurtainSettingParams {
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
  override readonly kinds: readonly Kind[] = ['curtain'];

  protected override arrange(rooms: readonly RoomOrGroup[]): RoomOrGroup[] {
    return super.arrange(rooms).filter(({ groupId }) => groupId !== AppGlobals.LIGHT_GROUP_NUM);
  }

  protected override choices(units: readonly UnitView[]): Choice[] {
    const { btAddr } = this.params;
    return units
      .filter(({ controlId, pid, cid }) => controlId !== btAddr && DeviceFunctionByPidCidUtil.isRollerShutterWithAngleCurtain(pid, cid))
      .map(choiceOf);
  }

  protected override confirmed(): void {
    for (const { controlId } of this.chosenUnits) CurtainUtil.setRollerShutterWithAngleCalibrationValue(controlId, this.params.settingPara);
    this.navigation.goBack();
  }
}

export default screen(SyncCurtainSetting, ChoicePage);
