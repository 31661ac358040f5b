import { SensorModeConst } from '../../../commands/SensorModeConst';
import { getPowerSensorSetting } from '../../../commands/SensorUtil/linkReading';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { refuse } from '../../../core/guards';
import type { ParamsOf } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import type { ReplySource, SensorTarget } from '../../../core/types/vendor';
import { readVersion } from '../../../home/data/newerFirmware';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { onSensorPage } from '../../../home/replacing/ways';
import { readPlainScenes, type PlainScene } from '../../../home/scenes/plainScenes';
import { saveActionRecords } from '../../../home/sensors/actionRecords';
import { demoSensor, saveDemoSensor } from '../../../home/sensors/demoSensor';
import { isScene } from '../../../home/sensors/formerTargets';
import type { LampWork } from '../../../home/sensors/lampWork';
import { programOlderSensor, recordsOf } from '../../../home/sensors/olderSensor';
import { noLimit } from '../../../home/sensors/readLampWork';
import { saveSensor } from '../../../home/sensors/saveSensor';
import { readSunTimes } from '../../../home/sensors/sunTimes';
import { BleUtil } from '../../../mesh/BleUtil';
import { senderAddress } from '../../../mesh/control/sender';
import { getCurrentLux } from '../../../mesh/control/sensors';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { DeviceFunctionTable } from '../../../mesh/devices/DeviceFunctionTable';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { BatteryDevice } from '../../BatteryDevice';
import { followUnits, keyOf, readTargets, type Target } from '../../choice/targets';
import { FirmwareOffer } from '../../FirmwareOffer';
import { Migration } from '../../lights/migration/Migration';
import { SensorTime } from '../pages';
import { SensorIdentity } from '../SensorIdentity';
import { Questions } from './Questions';

/** How it does it, whomever it calls. */
type Manner = Omit<LampWork, 'targets'>;

type Named = SensorTarget & { name: string; apperanceType: string };

interface OlderSensorState {
  isOnline: boolean;
  version: string;
  /** Around the sensor now. */
  lux?: number;
  /** All that it could call, by their keys. Undefined until the home's lists have come. */
  home?: ReadonlyMap<string, Target>;
  scenes?: readonly PlainScene[];

  // chosen here
  targets?: readonly SensorTarget[];
  manner: Partial<Manner>;

  /** The person is asked whether it shall go. */
  leaving?: Named;
}

const FULL = 100;
const UNUSED: Manner = { offTime: 0, interval: 0, limit: noLimit };

const showsWhite = ({ controlId, index, isGroup }: SensorTarget): boolean => AppGlobals.ALL_DEVICES_UNITS
  .find(unit => unit.isHsl && (isGroup ? unit.group.includes(Number(controlId)) : unit.controlId === controlId && unit.index === index))
  ?.functionId === AppGlobals.QX_PROFILE_FUNCTION_ID_CTL;

/** It shall be lit when somebody comes, also if it is dark now. */
const newTarget = (target: SensorTarget): SensorTarget =>
  (isScene(target) ? target : { ...target, level: target.level || FULL, ...(showsWhite(target) && { hue: -1 }) });

/** A sensor whose firmware takes one target after the other. */
export class EditSensor extends Screen<OlderSensorState, ParamsOf<'EditSensor'>> {
  state: OlderSensorState = { isOnline: this.params.isLine !== 0, version: this.params.version, manner: {} };

  readonly identity = new SensorIdentity(this, () => this.state.isOnline);
  readonly questions = new Questions(this, this.identity);
  readonly migration = new Migration(this, onSensorPage);
  readonly firmware = new FirmwareOffer(this, () => {
    const { pid, cid, state: { version }, params: { btAddr } } = this;
    return { btAddr, pid, cid, version, appId: readVersion(version)?.appId ?? 0 };
  });
  readonly battery = DeviceFunctionByPidCidUtil.isPowerSensor(this.pid, this.cid) ? new BatteryDevice(this, {
    btAddr: this.params.btAddr, version: this.params.version,
    ask: () => getPowerSensorSetting(this.params.btAddr, this.identity.unitIndex, 0),
    answered: () => this.reached(),
    changed: (appId, version) => this.hasFirmware(appId, version),
  }) : undefined;
  private isSaved = false;

  protected override mounted(): void {
    const isOwn = (report: ReplySource) => senderAddress(report) === this.params.btAddr;
    this.on('gate_way_ota', () => this.navigation.goBack());
    this.on('get_sensor_setting', reply => isOwn(reply) && this.battery?.answered());
    this.endWith(QxBleApi.on('onClientControlTargetStatus', report => isOwn(report) && this.battery?.answered()));
    this.endWith(QxBleApi.on('onSensorDataReceived', report => {
      const { sensorProperty, data: [low, high] } = report;
      if (isOwn(report) && sensorProperty === AppGlobals.SENSOR_PROPERTY_LUMINANCE && high !== undefined) this.setState({ lux: (low & 0xff) | ((high & 0xff) << 8) });
    }));
    followUnits(this, 'all_devices', async listed => {
      const home = await readTargets(listed);
      if (home) this.setState({ home });
    });
    void readPlainScenes().then(scenes => this.setState({ scenes }));
    void this.identity.loadRooms();
    if (isDemo()) this.showDemo();
    else if (this.battery) this.battery.start();
    else if (this.state.isOnline) this.reached();
  }

  private showDemo(): void {
    const told = demoSensor(this.params.btAddr);
    if (!told) return;
    this.questions.told.set(told);
    this.identity.set({ toldSensitivity: told.sensitivity });
  }

  /** It can be asked for what it keeps. */
  private reached(): void {
    this.setState({ isOnline: true });
    this.identity.askSensitivity();
    void this.questions.ask();
    void this.firmware.check();
    if (this.measuresLight) getCurrentLux(this.params.btAddr, AppGlobals.UNIT0, AppGlobals.SENSOR_PROPERTY_LUMINANCE);
  }

  /** A sensor that slept tells only now what it runs. */
  private hasFirmware(appId: number, version: string): void {
    this.setState({ isOnline: true, version });
    const { versionMajor = 0, versionMinor = 0 } = readVersion(version) ?? {};
    if (!DeviceFunctionTable.getDeviceFunction(appId, versionMajor, versionMinor).includes(DeviceFunctionTable.ONE_CMD_MULTI_DEVICES)) return void this.firmware.check();
    const { btAddr, unitIndex, name, roomId } = this.params;
    this.navigation.push('EditSensorNew', { btAddr, unitIndex, name, roomId, isLine: 1, version, tag: 'EditSensor' });
    this.navigation.goBack();
  }

  get pid(): number {
    return this.identity.pid;
  }

  get cid(): number {
    return this.identity.cid;
  }

  get measuresLight(): boolean {
    return DeviceFunctionByPidCidUtil.isMultipleLoadsSensor(this.pid, this.cid);
  }

  // what the page shows: what the person has chosen, else what was told

  /** With what the home knows of them. What the home has no more is left out. */
  get targets(): readonly Named[] | undefined {
    const { home, scenes, targets = this.questions.told.get().targets } = this.state;
    if (!home || !targets) return undefined;
    return targets.flatMap((target): Named[] => {
      const { controlId } = target;
      if (isScene(target)) return [{ ...target, apperanceType: AppGlobals.SCENE_TYPE, name: scenes?.find(({ sceneId }) => sceneId === controlId)?.name ?? String(controlId) }];
      const known = home.get(keyOf(target));
      return known ? [{ ...known, level: FULL, ...target, ...abilities(known) }] : [];
    });
  }

  get hasScene(): boolean {
    return !!this.targets?.some(isScene);
  }

  /** What nobody has told yet is missing. A sensor that calls others than before begins anew. */
  get manner(): Partial<Manner> {
    const { targets, manner } = this.state;
    const { offTime, interval, limit } = this.questions.told.get();
    const told = offTime !== undefined && interval !== undefined && limit ? { offTime, interval, limit } : targets && UNUSED;
    return { ...told, ...manner };
  }

  get canBeReplaced(): boolean {
    return !this.state.isOnline && !this.battery;
  }

  // what the person does

  change(manner: Partial<Manner>): void {
    this.setState({ manner: { ...this.state.manner, ...manner } });
  }

  private openNumber(router: number, time: number, callback: (time: number) => void): void {
    const { pid, cid } = this;
    if (this.identity.mayChange()) this.navigation.navigate('EditSensorTime', { router, time, pid, cid, callback });
  }

  chooseInterval(): void {
    this.openNumber(SensorTime.TRIGGER, this.manner.interval ?? 0, interval => this.change({ interval }));
  }

  chooseOffTime(): void {
    this.openNumber(SensorTime.OFF, this.manner.offTime ?? 0, offTime => this.change({ offTime }));
  }

  chooseLuxLimit(): void {
    const { limit } = this.manner;
    if (limit) this.openNumber(SensorTime.LUX_LIMIT, limit.luxLimit, luxLimit => this.change({ limit: { ...this.manner.limit!, luxLimit } }));
  }

  chooseTargets(): void {
    const { roomId } = this.params;
    if (!this.identity.mayChange() || !this.targets) return;
    this.navigation.navigate('SensorChangeDevice', { chooseData: this.targets, isNew: false, roomId, callback: targets => this.choose(targets) });
  }

  /** Those that stay keep their light. */
  choose(targets: readonly SensorTarget[]): void {
    const before = new Map(this.targets?.map(target => [keyOf(target), target]));
    this.setState({ targets: targets.map(target => before.get(keyOf(target)) ?? newTarget(target)) });
  }

  openLight(target: Named): void {
    if (isDemo() || isScene(target) || !MeshUtil.authorityAdminOrUser()) return;
    const { controlId, index, isGroup, name, isHsl, isCtl, level, hue, saturation, temperature, pid, cid } = target;
    const key = keyOf(target);
    this.navigation.navigate('ColorControl', {
      controlId, isGroup, name, isHsl, isCtl, level, hue, saturation, temperature, router: 'EditSensor', index, item: { index, pid, cid },
      callback: set => this.setState({
        targets: this.targets?.map(one => (keyOf(one) === key ? { ...one, level: set.level, hue: set.hue, saturation: set.saturation, temperature: set.temperature } : one)),
      }),
    });
  }

  askToRemove(leaving: Named): void {
    if (MeshUtil.authorityAdminOrUser()) this.setState({ leaving });
  }

  remove(): void {
    const { leaving } = this.state;
    this.setState({ leaving: undefined, targets: this.targets?.filter(target => leaving && keyOf(target) !== keyOf(leaving)) });
  }

  openMore(): void {
    const { pid, cid, params: { btAddr }, state: { isOnline, version } } = this;
    this.navigation.navigate('SwitchAndSensorMoreSetting', {
      btAddr, isLine: Number(isOnline), pid, cid, version, tag: 'EditSensor', isOta: !!this.firmware.offer.get(), apperanceType: AppGlobals.SENSOR_TYPE,
    });
  }

  /** Another sensor is to take over all that this one has. */
  replace(): void {
    const { pid, cid, params: { btAddr } } = this;
    if (MeshUtil.authorityAdminOrUser()) this.migration.ask({ btAddr, pid, cid, apperanceType: AppGlobals.SENSOR_TYPE });
  }

  private get hasNewWork(): boolean {
    return !!this.state.targets || Object.keys(this.state.manner).length > 0;
  }

  /** Undefined while nobody knows all of it. */
  private get work(): LampWork | undefined {
    const { targets, manner: { offTime, interval, limit } } = this;
    if (!targets || offTime === undefined || interval === undefined || !limit) return undefined;
    return { targets, offTime: this.hasScene ? 0 : offTime, interval, limit };
  }

  async save(): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser() || !(await HttpUtil.hasNetwork()) || this.isSaved) return;
    const { params: { btAddr }, identity: { name, changes } } = this;
    const work = this.hasNewWork ? this.work : undefined;
    if (this.hasNewWork && !work) return void refuse('toast29');
    if (!isDemo()) {
      if (!this.identity.mayChange() || !BleUtil.isName(name, AppGlobals.DEVICE_NAME_LENGTH)) return;
      if (work && !(await readSunTimes())) return;
      if (!this.isMounted || this.isSaved) return;
    }
    this.isSaved = true;
    if (isDemo()) saveDemoSensor({ btAddr, ...changes, name, work });
    else this.tell(work);
    this.navigation.goBack();
  }

  private tell(work?: LampWork): void {
    const { pid, cid, identity: { unitIndex, changes }, params: { btAddr } } = this;
    const sensor = { btAddr, unitIndex, pid, cid };
    if (work) {
      const records = recordsOf(work);
      programOlderSensor(sensor, records, this.questions.told.get().targets);
      void saveActionRecords(sensor, SensorModeConst.SENSOR_MODE_EXIT, records);
    }
    void saveSensor({ ...sensor, ...changes });
  }

  protected override unmounted(): void {
    MeshUtil.initSyncControl(AppGlobals.ALL_DEVICES_UNITS);
    this.params.callback?.();
  }
}

/** These are the home's to say. */
const abilities = ({ isHsl, isCtl, isLevel, name, apperanceType }: Target) => ({ isHsl, isCtl, isLevel, name, apperanceType });
