import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { screen } from '../../../core/Screen';
import type { UnitView } from '../../../core/types/mesh';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { PowerUpType } from '../../../mesh/frames/powerUp';
import { ChoicePage } from '../../choice/ChoicePage';
import { DeviceChoice } from '../../choice/DeviceChoice';
import { choiceOf, type Choice } from '../../choice/rooms';
import type { RoomOrGroup } from '../../choice/targets';
import { copying, type LightSetting } from './copySetting';

/** `controlId` and `index` name the light that has the setting already. */
type SyncLightSettingParams = LightSetting & { controlId: string; index: number };

declare module '../../../core/routes' {
  interface RouteParams {
    SyncLightSetting: SyncLightSettingParams;
  }
}

/** Gives a setting of one light to others that can take it. */
export class SyncLightSetting extends DeviceChoice<SyncLightSettingParams> {
  protected override arrange(rooms: readonly RoomOrGroup[]): RoomOrGroup[] {
    return super.arrange(rooms).filter(({ groupId }) => groupId !== 0 || isDemo());
  }

  protected override choices(units: readonly UnitView[]): Choice[] {
    const { controlId, index } = this.params;
    // If a desk lamp has the setting, all its units have it.
    const hasIt = (unit: UnitView) => unit.controlId === controlId && [unit.index, AppGlobals.UNIT_MASK_ALL].includes(index);
    return units.filter(unit => !hasIt(unit) && this.fits(unit)).map(choiceOf);
  }

  private fits(unit: UnitView): boolean {
    const { params } = this;
    const { pid, cid } = params;
    switch (params.router) {
      case 'CurrentSelect':
      case 'PinSetting':
        return unit.pid === pid && unit.cid === cid;
      case 'ModelSelect':
        return DeviceFunctionByPidCidUtil.canBecome(params, unit);
      case 'PowerAction':
        if (params.type === 'powerAction') return params.settingInfo.type !== PowerUpType.CUSTOM || unit.isCtl;
        return MeshUtil.getApperance(unit.cid, unit.pid) !== AppGlobals.APPEARANCE_MOTORIZED_SWITCH;
    }
  }

  protected override confirmed(): void {
    const done = () => this.navigation.goBack();
    if (isDemo()) done();
    else this.startRun(this.chosenUnits, { ...copying(this.params), done });
  }
}

export default screen(SyncLightSetting, ChoicePage);
