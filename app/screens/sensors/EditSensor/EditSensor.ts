import { SensorModeConst } from '../../../commands/SensorModeConst';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import type { DeviceKind } from '../../../core/deviceKinds';
import { withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { observable } from '../../../core/observable';
import type { SensorTarget } from '../../../core/types/vendor';
import { readVersion } from '../../../home/data/newerFirmware';
import { MeshUtil } from '../../../home/MeshUtil';
import { saveActionRecords } from '../../../home/sensors/actionRecords';
import { demoSensor, saveDemoSensor } from '../../../home/sensors/demoSensor';
import { isScene } from '../../../home/sensors/formerTargets';
import { noLimit } from '../../../home/sensors/loadSensorSettings';
import { programOlderSensor, recordsOf } from '../../../home/sensors/olderSensor';
import type { SensorSettings } from '../../../home/sensors/sensorSettings';
import { readSunTimes } from '../../../home/sensors/sunTimes';
import { DeviceFunctionTable } from '../../../mesh/devices/DeviceFunctionTable';
import { keyOf, type Target } from '../../choice/targets';
import { SensorTime } from '../pages';
import { SensorPage } from '../SensorPage';
import { IDLE, isReported, OlderSensorReader } from './OlderSensorReader';

/** A target with what the home knows of it. */
export type NamedTarget = SensorTarget & { name: string; apperanceType: DeviceKind | 'scene' };

const FULL = 100;

/** Motion must switch the lamp on, even if its present level is 0. */
const newTarget = (target: SensorTarget): SensorTarget => (isScene(target) ? target : { ...target, level: target.level || FULL });

const recorded = ({ name, apperanceType, isHsl, isCtl, isLevel }: Target) => ({ name, apperanceType, isHsl, isCtl, isLevel });

/** The page of a sensor whose firmware accepts one target per command. */
export class EditSensor extends SensorPage {
  protected override readonly route = 'EditSensor';
  readonly questions = new OlderSensorReader(this, this.heard);
  readonly chosen = observable<Partial<SensorSettings>>({});

  protected override showDemo(): void {
    const reported = demoSensor(this.params.btAddr);
    if (!reported) return;
    this.questions.reported.set(reported);
    this.identity.set({ reportedSensitivity: reported.sensitivity });
  }

  protected override askWork(): void {
    void this.questions.ask(this.sensor);
  }

  /** A sensor that was asleep only reports its firmware now. Newer firmware has another page. */
  protected override learnFirmware(version: string): void {
    const { appId = 0, versionMajor = 0, versionMinor = 0 } = readVersion(version) ?? {};
    if (!DeviceFunctionTable.getDeviceFunction(appId, versionMajor, versionMinor).includes(DeviceFunctionTable.ONE_CMD_MULTI_DEVICES)) return super.learnFirmware(version);
    const { btAddr, unitIndex, name } = this.params;
    this.state.battery?.keepAwake();
    this.navigation.push('EditSensorNew', { btAddr, unitIndex, name, isLine: 1, version, tag: this.route });
    this.navigation.goBack();
  }

  /** The user's choices, or else the reported values. If all targets are new, times that are unknown start at their defaults. */
  get work(): Partial<SensorSettings> {
    const chosen = this.chosen.get();
    const { targets: called, ...times } = this.questions.reported.get();
    const before = new Map(called?.map(target => [keyOf(target), target]));
    // Lamps may report their light after the user has changed the list.
    const targets = chosen.targets?.map(target => ({ ...before.get(keyOf(target)), ...target })) ?? called;
    const areNew = chosen.targets?.every(target => !before.has(keyOf(target)));
    return { ...(areNew && IDLE), ...(targets?.every(isReported) && times), ...chosen, targets };
  }

  /** Without targets that the home no longer has. */
  get targets(): NamedTarget[] | undefined {
    const { home, scenes } = this.state;
    return home && this.work.targets?.flatMap((target): NamedTarget[] => {
      const { controlId } = target;
      if (isScene(target)) return [{ ...target, apperanceType: AppGlobals.SCENE_TYPE, name: scenes?.find(({ sceneId }) => sceneId === controlId)?.name ?? String(controlId) }];
      const known = home.get(keyOf(target));
      return known ? [{ ...known, level: FULL, ...target, ...recorded(known) }] : [];
    });
  }

  get hasScene(): boolean {
    return !!this.work.targets?.some(isScene);
  }

  // what the user does

  choose(work: Partial<SensorSettings>): void {
    this.chosen.set({ ...this.chosen.get(), ...work });
  }

  private openNumber(router: number, time: number, callback: (time: number) => void): void {
    const { pid, cid } = this;
    if (this.identity.mayChange()) this.navigation.navigate('EditSensorTime', { router, time, pid, cid, callback });
  }

  chooseInterval(): void {
    this.openNumber(SensorTime.DURATION, this.work.interval ?? 0, interval => this.choose({ interval }));
  }

  chooseOffTime(): void {
    this.openNumber(SensorTime.OFF, this.work.offTime ?? 0, offTime => this.choose({ offTime }));
  }

  chooseLuxLimit(): void {
    this.openNumber(SensorTime.LUX_LIMIT, this.work.limit?.luxLimit ?? 0, luxLimit => this.choose({ limit: { ...noLimit, ...this.work.limit, luxLimit } }));
  }

  /** Sensors get the time from other devices. Only downloaded themes require that one in the home knows it. */
  mayChoosePeriod = (): boolean => AppGlobals.IS_THEME_IMAGE_LOCAL || AppGlobals.IS_SET_TIME_SWITCH || refuse('rhythm_tips10');

  openTargets(): void {
    const { targets: chooseData } = this;
    if (!chooseData || !this.identity.mayChange()) return;
    const { btAddr } = this.params;
    this.navigation.navigate('SensorChangeDevice', { btAddr, chooseData, isNew: false, roomId: this.identity.room?.roomId, callback: targets => this.take(targets) });
  }

  /** Targets that were there before keep their light. */
  private take(targets: readonly SensorTarget[]): void {
    const before = new Map(this.work.targets?.map(target => [keyOf(target), target]));
    this.choose({ targets: targets.map(target => before.get(keyOf(target)) ?? newTarget(target)) });
  }

  /** True if the target has a light to set, and a real lamp to show it. */
  hasLight = (target: NamedTarget): boolean => !isDemo() && !isScene(target);

  openLight(target: NamedTarget): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    const { controlId, index, isGroup, name, isHsl, isCtl, level, hue, saturation, temperature, pid, cid } = target;
    const key = keyOf(target);
    this.navigation.navigate('ColorControl', {
      controlId, isGroup, name, isHsl, isCtl, level, hue, saturation, temperature, router: this.route, item: { index, pid, cid },
      callback: ({ level: set, hue: setHue, saturation: setSaturation, temperature: setTemperature }) => this.choose({
        targets: this.work.targets?.map(one => (keyOf(one) === key ? { ...one, level: set, hue: setHue, saturation: setSaturation, temperature: setTemperature } : one)),
      }),
    });
  }

  remove(target: NamedTarget): void {
    this.choose({ targets: this.work.targets?.filter(one => keyOf(one) !== keyOf(target)) });
  }

  /** Without a change the sensor and its lamps are left alone. */
  protected override async saveWork(): Promise<boolean> {
    if (!Object.keys(this.chosen.get()).length) return true;
    const { targets, sensor, work: { offTime, interval, limit } } = this;
    if (!targets || offTime === undefined || interval === undefined || !limit) return refuse(this.work.targets?.every(isReported) === false ? 'toast21' : 'toast29');
    const work = { targets, offTime: this.hasScene ? 0 : offTime, interval, limit };
    if (isDemo()) {
      saveDemoSensor({ btAddr: sensor.btAddr, name: this.identity.name, work });
      return true;
    }
    if (!(await withProgress(readSunTimes())) || !this.isMounted) return false;
    if (!(await withProgress(this.questions.areThere(sensor, targets)))) return this.isMounted && refuse('toast21');
    const records = recordsOf(work);
    programOlderSensor(sensor, records, this.questions.reported.get().targets ?? []);
    void saveActionRecords(sensor, SensorModeConst.SENSOR_MODE_EXIT, records);
    return true;
  }
}
