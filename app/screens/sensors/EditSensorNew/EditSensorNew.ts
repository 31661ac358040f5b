import { getPowerSensorSetting } from '../../../commands/SensorUtil/linkReading';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import type { ParamsOf } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import type { ReplySource, SensorTarget } from '../../../core/types/vendor';
import { readVersion } from '../../../home/data/newerFirmware';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { onSensorPage } from '../../../home/replacing/ways';
import { readPlainScenes, type PlainScene } from '../../../home/scenes/plainScenes';
import { demoSensor, saveDemoSensor } from '../../../home/sensors/demoSensor';
import { isScene } from '../../../home/sensors/olderSensor';
import { saveSensor } from '../../../home/sensors/saveSensor';
import { BleUtil } from '../../../mesh/BleUtil';
import { senderAddress } from '../../../mesh/control/sender';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { BatteryDevice } from '../../BatteryDevice';
import { followUnits, keyOf, readTargets, type Target } from '../../choice/targets';
import { FirmwareOffer } from '../../FirmwareOffer';
import { Migration } from '../../lights/migration/Migration';
import { modes } from '../modes';
import { sensitivities, SensorIdentity } from '../SensorIdentity';
import { Surroundings } from '../Surroundings';
import { ReadBack } from './ReadBack';

interface SensorState {
  isOnline: boolean;
  version: string;
  /** All that it could drive, by their keys. Undefined until the home's lists have come. */
  home?: ReadonlyMap<string, Target>;
  scenes?: readonly PlainScene[];
  /** Of a sensor that sleeps. */
  battery?: BatteryDevice;
}

const { isAmbrelSensorNew, isMultipleLoadsSensor, isPowerSensor, isSeptumSensor, isSwitchSensorChangePid } = DeviceFunctionByPidCidUtil;
const WITH_LOAD = 2;

/** A sensor that takes several targets in one command. */
export class EditSensorNew extends Screen<SensorState, ParamsOf<'EditSensorNew'>> {
  state: SensorState = { isOnline: this.params.isLine !== 0, version: this.params.version };

  readonly identity = new SensorIdentity(this, () => this.state.isOnline);
  readonly readBack = new ReadBack(this, () => this.setState({ isOnline: true }));
  readonly surroundings = new Surroundings(this, this.params.btAddr);
  readonly migration = new Migration(this, onSensorPage);
  readonly firmware = new FirmwareOffer(this, () => {
    const { pid, cid, appId, state: { version }, params: { btAddr } } = this;
    return { btAddr, pid, cid, appId, version };
  });
  /** Its record is there, and it can be asked. */
  private isKnown = false;
  private isSaved = false;

  protected override mounted(): void {
    this.on('gate_way_ota', () => this.navigation.goBack());
    followUnits(this, 'all_devices', async listed => {
      const home = await readTargets(listed);
      if (home) this.setState({ home });
    });
    void readPlainScenes().then(scenes => this.setState({ scenes }));
    void this.identity.loadRooms();
    if (isDemo()) return this.showDemo();
    this.surroundings.listen();
    this.on('change_sensor_constant_illumination', ([, ...illumination]) => this.readBack.told.set({ ...this.readBack.told.get(), illumination }));
    this.begin();
    if (this.isKnown) return;
    this.on('home_device_unit_group', () => this.begin());
    this.on('sync_server_data', () => this.begin());
    void ServerUtil.initHomeDeviceUnitGroups({ action: 'update' });
  }

  protected override focused(): void {
    if (this.isKnown) this.identity.askSensitivity();
  }

  private showDemo(): void {
    const { sensitivity, targets = [] } = demoSensor(this.params.btAddr) ?? {};
    const { mode } = this.readBack.work;
    this.readBack.save({ mode, targets });
    this.identity.set({ toldSensitivity: sensitivity });
  }

  private begin(): void {
    const { pid, cid } = this;
    if (this.isKnown || !pid) return;
    this.isKnown = true;
    void this.firmware.check();
    if (isPowerSensor(pid, cid)) return this.waitForTouch();
    this.surroundings.follow();
    this.askWork();
  }

  private waitForTouch(): void {
    const { btAddr, version, tag } = this.params;
    const battery = new BatteryDevice(this, {
      btAddr, version,
      ask: () => getPowerSensorSetting(btAddr, AppGlobals.UNIT0, 0),
      answered: () => {
        this.setState({ isOnline: true });
        this.askWork();
      },
      changed: (_, told) => {
        this.setState({ version: told });
        void this.firmware.check();
      },
    });
    const heard = (report: ReplySource) => senderAddress(report) === btAddr && battery.answered();
    this.endWith(QxBleApi.on('onVendorDataReceived', heard));
    this.endWith(QxBleApi.on('onClientControlTargetStatus', heard));
    this.setState({ battery });
    battery.start(tag === 'EditSensor');
  }

  private askWork(): void {
    void this.readBack.ask(this.sensor, this.hasNormalMode);
  }

  private get sensor() {
    const { btAddr } = this.params;
    const { unitIndex, pid, cid } = this.identity;
    return { btAddr, unitIndex, pid, cid };
  }

  // what the page shows

  get pid(): number {
    return this.identity.pid;
  }

  get cid(): number {
    return this.identity.cid;
  }

  get appId(): number {
    return readVersion(this.state.version)?.appId ?? 0;
  }

  /** A sensor with a load has its keys only while the load is there. */
  get hasNormalMode(): boolean {
    const { pid, cid, params: { btAddr, unitIndex } } = this;
    if (isPowerSensor(pid, cid)) return false;
    return !isMultipleLoadsSensor(pid, cid) || AppGlobals.ALL_DEVICES_UNITS.some(unit => unit.controlId === btAddr && unit.index === unitIndex && unit.unitCount === WITH_LOAD);
  }

  get measuresLight(): boolean {
    return isMultipleLoadsSensor(this.pid, this.cid);
  }

  /** It has more to set than how sensitive it is. */
  get hasParameters(): boolean {
    return isSeptumSensor(this.pid, this.cid) || isAmbrelSensorNew(this.pid, this.cid);
  }

  get hasSensitivity(): boolean {
    return !this.hasParameters && !this.state.battery;
  }

  /** Without those that the home has no more. The last one comes first. */
  get targetNames(): string | undefined {
    const { home, scenes } = this.state;
    const { targets } = this.readBack.work;
    if (!targets || !home) return undefined;
    const nameOf = (target: SensorTarget) => (isScene(target)
      ? scenes?.find(({ sceneId }) => sceneId === Number(target.controlId))?.name ?? String(target.controlId)
      : home.get(keyOf(target))?.name);
    return targets.flatMap(target => nameOf(target) || []).reverse().join(' , ');
  }

  /** Only one that is offline can be replaced, and battery sensors are asleep most of the time. */
  get canBeReplaced(): boolean {
    return !this.state.isOnline && !this.state.battery && !isSwitchSensorChangePid(this.pid, this.cid);
  }

  // what the person does

  openMode(): void {
    if (!this.identity.mayChange()) return;
    const { mode, targets: data } = this.readBack.work;
    this.navigation.navigate(modes[mode].route, {
      ...this.sensor, version: this.state.version, roomId: this.identity.room?.roomId, data, isNormalMode: this.hasNormalMode,
      constantIllumination: this.readBack.told.get().illumination ?? [],
      callback: (saved, targets) => this.readBack.save({ mode: saved, targets }),
    });
  }

  chooseSensitivity(): void {
    if (!this.identity.mayChange()) return;
    const model = sensitivities.findIndex(({ name }) => name === this.identity.sensitivity);
    this.navigation.navigate('ModelSelect', {
      model, tag: 'EditSensorNew', cid: this.cid, callback: (level: number) => this.identity.set({ sensitivity: sensitivities[Number(level)]?.value }),
    });
  }

  openParameters(): void {
    const { btAddr, pid, cid } = this.sensor;
    if (this.identity.mayChange()) this.navigation.navigate('EditSeptumSensor', { btAddr, pid, cid });
  }

  openMore(): void {
    const { pid, cid, appId, params: { btAddr }, state: { isOnline: isLine, version } } = this;
    const { isSensing } = this.identity.values.get();
    this.navigation.navigate('SwitchAndSensorMoreSetting', {
      btAddr, isLine, pid, version, tag: 'EditSensorNew', isOta: !!this.firmware.offer.get(), cid, appId,
      isMotionOnOff: isSensing ?? false, isSensorOnOff: isSensing !== undefined, apperanceType: AppGlobals.SENSOR_TYPE, mode: this.readBack.work.mode,
    });
  }

  /** Another sensor is to take over all that this one has. */
  replace(): void {
    const { btAddr, pid, cid } = this.sensor;
    if (MeshUtil.authorityAdminOrUser()) this.migration.ask({ btAddr, pid, cid, apperanceType: AppGlobals.SENSOR_TYPE });
  }

  async save(): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser() || !(await HttpUtil.hasNetwork()) || this.isSaved) return;
    const { sensor, identity: { name, changes }, params: { btAddr, tag } } = this;
    if (isDemo()) saveDemoSensor({ btAddr, ...changes, name });
    else if (!this.identity.mayChange() || !BleUtil.isName(name, AppGlobals.DEVICE_NAME_LENGTH)) return;
    else void saveSensor({ ...sensor, ...changes });
    this.isSaved = true;
    // The list that led here shows what has changed.
    this.navigation.pop(tag === 'DeviceConfigureSensor' ? 2 : 1);
  }

  protected override unmounted(): void {
    MeshUtil.initSyncControl(AppGlobals.ALL_DEVICES_UNITS);
    this.params.callback?.();
  }
}
