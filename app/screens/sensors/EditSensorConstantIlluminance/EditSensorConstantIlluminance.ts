import { SensorModeConst } from '../../../commands/SensorModeConst';
import { askConstantIllumination, initSensorConstantIllumination } from '../../../commands/SensorUtil/constantIllumination';
import { askLinks } from '../../../commands/SensorUtil/linkReading';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import type { MessageKey } from '../../../core/MessageCatalog';
import type { SensorTarget } from '../../../core/types/vendor';
import { MeshUtil } from '../../../home/MeshUtil';
import { setConstantLight, type ConstantLight } from '../../../home/sensors/constantLight';
import { getCurrentLux } from '../../../mesh/control/sensors';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { SunTimesOfYear } from '../../../mesh/QxBleApi';
import { askWhenReached } from '../../askWhenReached';
import { SensorTime } from '../pages';
import { SensorReadings } from '../SensorReadings';
import { TargetMode } from '../TargetMode';

function settingOf(stored: readonly number[]): Omit<ConstantLight, 'targets'> {
  const { targetLux, intervalTime: interval, timeType, startHour, startMinute, endHour, endMinute } = initSensorConstantIllumination([...stored]);
  return { targetLux, interval, period: { timeType, startHour, startMinute, endHour, endMinute } };
}

const LAMPS = 1;

/** The sensor measures the light, and dims its lamps to keep the brightness constant. */
export class EditSensorConstantIlluminance extends TargetMode<ConstantLight> {
  readonly mode = SensorModeConst.SENSOR_MODE_CONSTANT_ILLUMINATION;
  readonly surroundings = new SensorReadings(this, this.btAddr);
  readonly measuresLight = DeviceFunctionByPidCidUtil.isMultipleLoadsSensor(this.params.pid, this.params.cid);

  protected get start(): ConstantLight {
    return { targets: [], ...settingOf(this.params.constantIllumination) };
  }

  protected override mounted(): void {
    super.mounted();
    if (!this.measuresLight || isDemo()) return;
    this.surroundings.listen();
    // One request is enough, as the page below goes on polling.
    askWhenReached(this, () => getCurrentLux(this.btAddr, AppGlobals.UNIT0, AppGlobals.SENSOR_PROPERTY_LUMINANCE));
  }

  protected async ask(targets?: readonly SensorTarget[]): Promise<Partial<ConstantLight>> {
    const { constantIllumination } = this.params;
    const [stored, links] = await Promise.all([
      constantIllumination.length ? constantIllumination : askConstantIllumination(this.btAddr),
      targets ? undefined : askLinks(this.btAddr, LAMPS),
    ]);
    return { ...(stored && settingOf(stored)), targets: targets ?? links?.controlData };
  }

  openTargets(): void {
    const { targets: chooseData, takeTargets: callback, params: { btAddr, roomId } } = this;
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('SensorChangeDevice', { btAddr, chooseData, mode: this.mode, isNew: true, roomId, callback });
  }

  chooseLux(): void {
    this.chooseTime(SensorTime.TARGET_LUX, this.state.value?.targetLux, targetLux => this.change({ targetLux }));
  }

  protected override fault(light: Partial<ConstantLight>): MessageKey | undefined {
    return super.fault(light) ?? (light.targetLux === 0 && !isDemo() ? 'sensor_constant_illumination_txt3' : undefined);
  }

  protected program(light: ConstantLight, former: readonly SensorTarget[], sunTimes: SunTimesOfYear): Promise<boolean> {
    return setConstantLight(this.params, light, { former, isNewMode: !!this.params.isNewMode, sunTimes });
  }
}
