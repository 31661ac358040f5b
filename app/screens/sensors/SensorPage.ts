import { getPowerSensorSetting } from '../../commands/SensorUtil/linkReading';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import type { ParamsOf } from '../../core/routes';
import { Screen } from '../../core/Screen';
import type { ReplySource } from '../../core/types/vendor';
import { readVersion } from '../../home/data/newerFirmware';
import { ServerUtil } from '../../home/data/ServerUtil';
import { MeshUtil } from '../../home/MeshUtil';
import { onSensorPage } from '../../home/replacing/replacementRules';
import { readPlainScenes, type PlainScene } from '../../home/scenes/plainScenes';
import { saveDemoSensor } from '../../home/sensors/demoSensor';
import { saveSensor } from '../../home/sensors/saveSensor';
import { BleUtil } from '../../mesh/BleUtil';
import { senderAddress } from '../../mesh/control/sender';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { BatteryDevice } from '../BatteryDevice';
import { followUnits, readTargets, type Target } from '../choice/targets';
import { FirmwareOffer } from '../FirmwareOffer';
import { Migration } from '../lights/migration/Migration';
import { mayChangeHome } from '../mayChangeHome';
import { sensitivities, SensorIdentity } from './SensorIdentity';
import { SensorReadings } from './SensorReadings';

interface SensorState {
  isOnline: boolean;
  version: string;
  /** All possible targets by their keys; undefined until the home's lists are loaded. */
  home?: ReadonlyMap<string, Target>;
  scenes?: readonly PlainScene[];
  /** Only for battery sensors, which sleep. */
  battery?: BatteryDevice;
}

const { isMultipleLoadsSensor, isPowerSensor, isSwitchSensorChangePid } = DeviceFunctionByPidCidUtil;

/** What the pages of old and new sensors have in common. */
export abstract class SensorPage extends Screen<SensorState, ParamsOf<'EditSensorNew'>> {
  state: SensorState = { isOnline: this.params.isLine !== 0, version: this.params.version };
  protected abstract readonly route: 'EditSensorNew' | 'EditSensor';

  readonly identity = new SensorIdentity(this, () => this.state.isOnline);
  readonly surroundings = new SensorReadings(this, this.params.btAddr);
  readonly migration = new Migration(this, onSensorPage);
  readonly firmware = new FirmwareOffer(this, () => {
    const { pid, cid, appId, state: { version }, params: { btAddr } } = this;
    return { btAddr, pid, cid, appId, version };
  });
  /** Its record is there, and it can be asked. */
  private isKnown = false;
  private isSaved = false;

  protected abstract showDemo(): void;
  /** Requests the sensor's setup. */
  protected abstract askWork(): void;

  protected override mounted(): void {
    this.on('gate_way_ota', () => this.navigation.goBack());
    this.closeWithDevice(this.params.btAddr);
    // Another sensor has taken its place.
    this.on('add_single_device', address => address === this.params.btAddr && this.navigation.goBack());
    followUnits(this, 'all_devices', async listed => {
      const home = await readTargets(listed);
      if (home) this.setState({ home });
    });
    void readPlainScenes().then(scenes => this.setState({ scenes }));
    this.identity.followRooms();
    if (isDemo()) return this.showDemo();
    this.surroundings.listen();
    this.firmware.follow(version => this.setState({ version }));
    this.begin();
    if (this.isKnown) return;
    this.on('home_device_unit_group', () => this.begin());
    this.on('sync_server_data', () => this.begin());
    void ServerUtil.loadHomeUnits();
  }

  protected override focused(): void {
    if (this.isKnown) this.identity.askSensitivity();
  }

  private begin(): void {
    const { pid, cid } = this;
    if (this.isKnown || !pid) return;
    this.isKnown = true;
    if (this.isFocused) this.identity.askSensitivity();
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
        this.heard();
        this.askWork();
      },
      changed: (_, told) => this.learnFirmware(told),
    });
    const heard = (report: ReplySource) => senderAddress(report) === btAddr && battery.answered();
    this.addCleanup(QxBleApi.on('onVendorDataReceived', heard));
    this.addCleanup(QxBleApi.on('onClientControlTargetStatus', heard));
    this.setState({ battery });
    battery.start(tag === 'EditSensor');
  }

  /** Called when the sensor answers, even if it counted as offline. */
  protected readonly heard = (): void => this.setState({ isOnline: true });

  protected learnFirmware(version: string): void {
    this.setState({ version });
    void this.firmware.check();
  }

  protected get sensor() {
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

  get measuresLight(): boolean {
    return isMultipleLoadsSensor(this.pid, this.cid);
  }

  /** Only offline sensors can be replaced. Battery sensors are excluded, as they sleep most of the time. */
  get canBeReplaced(): boolean {
    return !this.state.isOnline && !this.state.battery && !isSwitchSensorChangePid(this.pid, this.cid);
  }

  // what the user does

  chooseSensitivity(): void {
    if (!this.identity.mayChange()) return;
    const model = sensitivities.findIndex(({ name }) => name === this.identity.sensitivity);
    this.navigation.navigate('ModelSelect', {
      model, tag: this.route, cid: this.cid, callback: (level: number) => this.identity.set({ sensitivity: sensitivities[Number(level)]?.value }),
    });
  }

  /** `more`: parameters that only one of the pages has. */
  openMore(more: object = {}): void {
    const { pid, cid, appId, params: { btAddr }, state: { isOnline: isLine, version } } = this;
    this.navigation.navigate('SwitchAndSensorMoreSetting', {
      btAddr, isLine, pid, version, tag: this.route, isOta: !!this.firmware.offer.get(), cid, appId, apperanceType: AppGlobals.SENSOR_TYPE, ...more,
    });
  }

  /** Starts replacing this sensor by another one, which takes over all its settings. */
  replace(): void {
    const { btAddr, pid, cid } = this.sensor;
    if (MeshUtil.authorityAdminOrUser()) this.migration.ask({ btAddr, pid, cid, apperanceType: AppGlobals.SENSOR_TYPE });
  }

  /** Returns whether the page can close; otherwise it has shown why not. */
  protected saveWork(): boolean | Promise<boolean> {
    return true;
  }

  async save(): Promise<void> {
    if (!(await mayChangeHome()) || this.isSaved) return;
    const { identity, sensor, params: { btAddr, tag } } = this;
    if (!isDemo() && (!identity.mayChange() || !BleUtil.isName(identity.name, AppGlobals.DEVICE_NAME_LENGTH))) return;
    this.isSaved = true;
    this.isSaved = await this.saveWork();
    if (!this.isSaved) return;
    if (isDemo()) saveDemoSensor({ btAddr, ...identity.changes, name: identity.name });
    else void saveSensor({ ...sensor, ...identity.changes });
    // Returns to the list, which shows the changes.
    this.navigation.pop(tag === 'DeviceConfigureSensor' ? 2 : 1);
  }

  protected override unmounted(): void {
    MeshUtil.initSyncControl(AppGlobals.ALL_DEVICES_UNITS);
    this.params.callback?.();
  }
}
