import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import type { MessageKey } from '../../core/MessageCatalog';
import { observable } from '../../core/observable';
import type { SensorTarget } from '../../core/types/vendor';
import { HttpUtil } from '../../home/HttpUtil';
import { MeshUtil } from '../../home/MeshUtil';
import { readPlainScenes } from '../../home/scenes/plainScenes';
import { isScene } from '../../home/sensors/formerTargets';
import { setLampWork, type LampWork } from '../../home/sensors/lampWork';
import type { EffectivePeriod } from '../../home/sensors/limits';
import { noLimit, readLampWork } from '../../home/sensors/readLampWork';
import { readSunTimes } from '../../home/sensors/sunTimes';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { followUnits, keyOf, readTargets } from '../choice/targets';
import { SettingScreen } from '../SettingScreen';
import { SensorTime, type SensorModeParams } from './pages';

/** What is missing nobody has told or chosen. */
type KnownWork = Partial<LampWork>;

const nothing: LampWork = { targets: [], offTime: 0, interval: 0, limit: noLimit };

const isWhole = (work: KnownWork): work is LampWork => Object.keys(nothing).every(name => work[name as keyof LampWork] !== undefined);

/** A mode in which lamps follow people. What sensor and lamps stay silent on can be chosen, and nothing is written before. */
export abstract class LampMode extends SettingScreen<KnownWork, SensorModeParams> {
  /** One of `SensorModeConst`. */
  abstract readonly mode: number;
  abstract readonly targetTexts: { name: MessageKey; note: MessageKey };
  /** What the home calls all that can be a target, by its key. Undefined until the lists have come. */
  readonly names = observable<ReadonlyMap<string, string> | undefined>(undefined);

  protected override mounted(): void {
    super.mounted();
    followUnits(this, 'all_devices', async listed => {
      const [home, scenes = []] = await Promise.all([readTargets(listed), readPlainScenes()]);
      if (!home) return;
      const ofScenes = scenes.map(({ sceneId, name }) => [keyOf({ controlId: sceneId, index: 0, apperanceType: AppGlobals.SCENE_TYPE }), name] as const);
      this.names.set(new Map([...[...home].map(([key, { name }]) => [key, name] as const), ...ofScenes]));
    });
  }

  protected async read(): Promise<KnownWork> {
    const { data, isNewMode } = this.params;
    if (isNewMode) return nothing;
    if (isDemo()) return { ...nothing, targets: data ?? [] };
    const told = await readLampWork(this.params, data);
    if (!data) this.params = { ...this.params, data: told.targets };
    const chosen = Object.entries(this.state.value ?? {}).filter(([, value]) => value !== undefined);
    return { ...told, ...Object.fromEntries(chosen) };
  }

  /** Without lamps and groups that the home has no more. */
  get targets(): readonly SensorTarget[] {
    const names = this.names.get();
    const { targets = [] } = this.state.value ?? {};
    return names ? targets.filter(target => isScene(target) || names.has(keyOf(target))) : targets;
  }

  abstract openTargets(): void;

  protected readonly takeTargets = (targets: readonly SensorTarget[]): void => this.change({ targets });

  choosePeriod(period: EffectivePeriod): void {
    this.change({ limit: { ...noLimit, ...this.state.value?.limit, ...period } });
  }

  chooseTime(router: number, time: number | undefined, callback: (time: number) => void): void {
    const { pid, cid } = this.params;
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('EditSensorTime', { router, time: time ?? 0, pid, cid, callback });
  }

  chooseOffTime(): void {
    this.chooseTime(SensorTime.OFF, this.state.value?.offTime, offTime => this.change({ offTime }));
  }

  // saving

  protected override isReachable(): boolean {
    const { pid, cid } = this.params;
    // A sensor on a battery is in no list of the mesh; whether it is awake shows when it answers.
    return DeviceFunctionByPidCidUtil.isPowerSensor(pid, cid) || super.isReachable();
  }

  protected override fault(work: KnownWork): MessageKey | undefined {
    return isWhole(work) ? undefined : 'toast29';
  }

  override save(): Promise<void> {
    const { value } = this.state;
    if (value && !isWhole(value)) void this.load();
    return super.save();
  }

  protected async write(work: KnownWork): Promise<boolean | undefined> {
    if (isDemo()) return true;
    const sunTimes = await HttpUtil.hasNetwork() ? await readSunTimes() : undefined;
    if (!sunTimes || !this.isMounted) return undefined;
    const { data: former = [], constantIllumination } = this.params;
    return setLampWork(this.params, this.mode, { ...nothing, ...work, targets: this.targets }, { former, constantIllumination, sunTimes });
  }

  protected override accepted({ offTime: step1Time }: KnownWork): void {
    this.params.callback(this.mode, this.targets.map(target => ({ ...target, step1Time })));
  }
}
