import { isDemo } from '../../core/conditions';
import type { MessageKey } from '../../core/MessageCatalog';
import { observable } from '../../core/observable';
import type { SensorTarget } from '../../core/types/vendor';
import { HttpUtil } from '../../home/HttpUtil';
import { MeshUtil } from '../../home/MeshUtil';
import { isSceneGone, readPlainScenes } from '../../home/scenes/plainScenes';
import { isScene } from '../../home/sensors/formerTargets';
import { readSunTimes } from '../../home/sensors/sunTimes';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { SunTimesOfYear } from '../../mesh/QxBleApi';
import { sceneKey } from '../choice/scenes';
import { followUnits, keyOf, readTargets, type Target } from '../choice/targets';
import { SettingScreen } from '../SettingScreen';
import { onSensorSet } from './onSensorSet';
import type { SensorModeParams } from './pages';

interface TargetWork {
  targets: readonly SensorTarget[];
}

const RETRY_MS = 1000;

/** What the home's records contain about a target. */
type Known = Pick<Target, 'name'> & Partial<Pick<Target, 'isLevel'>>;

/** A mode in which a sensor controls lamps. Values that were not reported can be chosen, and nothing is saved before all are known. */
export abstract class TargetMode<Work extends TargetWork> extends SettingScreen<Partial<Work>, SensorModeParams> {
  /** One of `SensorModeConst`. */
  abstract readonly mode: number;
  /** A new mode begins with this. */
  protected abstract readonly start: Work;
  /** All possible targets by their keys; undefined until the lists are loaded. */
  readonly home = observable<ReadonlyMap<string, Known> | undefined>(undefined);

  /** What the user has changed here. */
  private readonly chosen = new Set<string>();

  /** `targets`: those that the sensor has already reported, if any. */
  protected abstract ask(targets?: readonly SensorTarget[]): Promise<Partial<Work>>;
  /** Resolves with whether the sensor has accepted the setup. `former`: its previous targets. */
  protected abstract program(work: Work, former: readonly SensorTarget[], sunTimes: SunTimesOfYear): Promise<boolean>;

  protected override mounted(): void {
    super.mounted();
    onSensorSet(this, this.btAddr, () => void this.askAnew());
    followUnits(this, 'all_devices', async listed => {
      const [home, scenes = []] = await Promise.all([readTargets(listed), readPlainScenes()]);
      if (!home) return;
      this.home.set(new Map<string, Known>([...home, ...scenes.map(scene => [sceneKey(scene.sceneId), scene] as const)]));
    });
  }

  protected async read(): Promise<Partial<Work>> {
    const { data, isNewMode } = this.params;
    if (isNewMode) return this.start;
    if (isDemo()) return { ...this.start, targets: data ?? [] };
    const reported = await this.ask(data);
    if (!data) this.params = { ...this.params, data: reported.targets };
    const chosen = Object.entries(this.state.value ?? {}).filter(([, value]) => value !== undefined);
    return { ...reported, ...Object.fromEntries(chosen) };
  }

  override change(part: Partial<Work>): void {
    const before = this.state.value;
    super.change(part);
    for (const name of Object.keys(part) as (keyof Work & string)[]) if (this.state.value?.[name] !== before?.[name]) this.chosen.add(name);
  }

  /** Another phone has changed the sensor. Choices made here stay, and "Done" releases the lamps that the sensor controls now. */
  private async askAnew(): Promise<void> {
    const reported = await this.ask();
    if (!reported.targets || this.state.isSaving) return this.after('set elsewhere', RETRY_MS, () => void this.askAnew());
    this.params = { ...this.params, data: reported.targets };
    if (this.params.isNewMode) return;
    const news = Object.entries(reported).filter(([name, value]) => value !== undefined && !this.chosen.has(name));
    this.setState({ value: { ...this.state.value, ...Object.fromEntries(news) } as Partial<Work> });
  }

  /** Repeats the request if values are missing, as an answer may have been lost. The user's choices stay. */
  protected override async load(): Promise<void> {
    await super.load();
    const { value } = this.state;
    if (value && !this.isWhole(value)) this.after('missing', RETRY_MS, () => void (this.state.isSaving || this.load()));
  }

  /** The page below may have received them already. */
  get areTargetsKnown(): boolean {
    return !!(this.state.value?.targets ?? this.params.data);
  }

  /** Without lamps and groups that the home no longer has. */
  get targets(): readonly SensorTarget[] {
    const home = this.home.get();
    const { data = [], isNewMode } = this.params;
    const targets = this.state.value?.targets ?? (isNewMode ? [] : data);
    return home ? targets.filter(target => isScene(target) || home.has(keyOf(target))) : targets;
  }

  abstract openTargets(): void;

  readonly takeTargets = (targets: readonly SensorTarget[]): void => this.change(this.withTargets(targets));

  protected withTargets(targets: readonly SensorTarget[]): Partial<Work> {
    return { targets } as Partial<Work>;
  }

  chooseTime(router: number, time: number | undefined, callback: (time: number) => void): void {
    const { pid, cid } = this.params;
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('EditSensorTime', { router, time: time ?? 0, pid, cid, callback });
  }

  // saving

  protected override requireReachable(): boolean {
    const { pid, cid } = this.params;
    // A sensor on a battery is in no list of the mesh; whether it is awake shows when it answers.
    return DeviceFunctionByPidCidUtil.isPowerSensor(pid, cid) || super.requireReachable();
  }

  private isWhole(work: Partial<Work>): work is Work {
    return Object.keys(this.start).every(name => work[name as keyof Work] !== undefined);
  }

  protected override fault(work: Partial<Work>): MessageKey | undefined {
    if (!this.isWhole(work)) return 'toast29';
    return this.targets.some(target => isScene(target) && isSceneGone(Number(target.controlId))) ? 'toast25' : undefined;
  }

  override save(): Promise<void> {
    const { value } = this.state;
    if (value && !this.isWhole(value)) void this.load();
    return super.save();
  }

  protected async write(work: Partial<Work>): Promise<boolean | undefined> {
    if (isDemo()) return true;
    const sunTimes = await HttpUtil.hasNetwork() ? await readSunTimes() : undefined;
    if (!sunTimes || !this.isMounted) return undefined;
    return this.program({ ...this.start, ...work, targets: this.targets }, this.params.data ?? [], sunTimes);
  }

  protected override accepted(_work: Partial<Work>): void {
    this.params.callback(this.mode, this.targets);
  }
}
