import { SensorModeConst } from '../../../commands/SensorModeConst';
import { AppGlobals } from '../../../core/AppGlobals';
import type { SensorTarget } from '../../../core/types/vendor';
import { demoSensor } from '../../../home/sensors/demoSensor';
import { isScene } from '../../../home/sensors/formerTargets';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { keyOf } from '../../choice/targets';
import { modes } from '../modes';
import { onSensorSet } from '../onSensorSet';
import { SensorPage } from '../SensorPage';
import { SensorReader } from './SensorReader';

const { isAmbrelSensorNew, isMultipleLoadsSensor, isPowerSensor, isSeptumSensor } = DeviceFunctionByPidCidUtil;
const WITH_LOAD = 2;

/** The page of a sensor whose firmware accepts several targets in one command. */
export class EditSensorNew extends SensorPage {
  protected override readonly route = 'EditSensorNew';
  readonly readBack = new SensorReader(this, this.heard);

  protected override mounted(): void {
    this.on('change_sensor_constant_illumination', ([, ...illumination]) => this.readBack.told.set({ ...this.readBack.told.get(), illumination }));
    super.mounted();
    onSensorSet(this, this.params.btAddr, () => {
      this.readBack.forget();
      this.askWork();
    });
  }

  protected override showDemo(): void {
    const { sensitivity, targets = [] } = demoSensor(this.params.btAddr) ?? {};
    this.readBack.save({ mode: SensorModeConst.SENSOR_MODE_EXIT, targets });
    this.identity.set({ reportedSensitivity: sensitivity });
  }

  protected override askWork(): void {
    void this.readBack.ask(this.sensor, this.hasNormalMode);
  }

  // what the page shows

  /** A sensor that can have a load only has its keys while the load is there. */
  get hasNormalMode(): boolean {
    const { pid, cid, params: { btAddr, unitIndex } } = this;
    if (isPowerSensor(pid, cid)) return false;
    return !isMultipleLoadsSensor(pid, cid) || AppGlobals.ALL_DEVICES_UNITS.some(unit => unit.controlId === btAddr && unit.index === unitIndex && unit.unitCount === WITH_LOAD);
  }

  /** The sensor has more parameters than its sensitivity. */
  get hasParameters(): boolean {
    return isSeptumSensor(this.pid, this.cid) || isAmbrelSensorNew(this.pid, this.cid);
  }

  get hasSensitivity(): boolean {
    return !this.hasParameters && !this.state.battery;
  }

  /** Without targets that the home no longer has. The last one comes first. */
  get targetNames(): string | undefined {
    const { home, scenes } = this.state;
    const { targets } = this.readBack.work;
    if (!targets || !home) return undefined;
    const nameOf = (target: SensorTarget) => (isScene(target)
      ? scenes?.find(({ sceneId }) => sceneId === Number(target.controlId))?.name ?? String(target.controlId)
      : home.get(keyOf(target))?.name);
    return targets.flatMap(target => nameOf(target) || []).reverse().join(' , ');
  }

  // what the user does

  openMode(): void {
    if (!this.identity.mayChange()) return;
    const { mode, targets: data } = this.readBack.work;
    if (!mode) return;
    this.navigation.navigate(modes[mode].route, {
      ...this.sensor, version: this.state.version, roomId: this.identity.room?.roomId, data, isNormalMode: this.hasNormalMode,
      constantIllumination: this.readBack.told.get().illumination ?? [],
      callback: (saved, targets) => this.readBack.save({ mode: saved, targets }),
    });
  }

  openParameters(): void {
    const { btAddr, pid, cid } = this.sensor;
    if (this.identity.mayChange()) this.navigation.navigate('EditSeptumSensor', { btAddr, pid, cid });
  }

  override openMore(): void {
    const { isSensing } = this.identity.values.get();
    super.openMore({ isSensorOnOff: isSensing !== undefined, mode: this.readBack.work.mode });
  }
}
