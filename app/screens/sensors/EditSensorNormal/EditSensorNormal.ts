import { SensorModeConst } from '../../../commands/SensorModeConst';
import { isDemo } from '../../../core/conditions';
import { refuse } from '../../../core/guards';
import type { MessageKey } from '../../../core/MessageCatalog';
import { observable } from '../../../core/observable';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { faultOf, noJob, takeScene, takeTargets, type ButtonJob } from '../../buttons/SwitchButtonSetting/button';
import { followHome } from '../../buttons/SwitchButtonSetting/knownHome';
import { hasScenesToChoose, type Home } from '../../buttons/SwitchButtonSetting/stored';
import { SettingScreen } from '../../SettingScreen';
import { SensorTime, type SensorModeParams } from '../pages';
import { jobOfKey, readKeys, unsetKey, writeKeys, type SensorKey } from './sensorKeys';

interface Work {
  /** The first key acts when nobody is left, the second one when someone comes. */
  keys: readonly SensorKey[];
}

/** Sets what a sensor does when someone comes, and when nobody is left. Both work like keys of a panel. */
export class EditSensorNormal extends SettingScreen<Work, SensorModeParams> {
  /** What the keys can control. */
  readonly home = observable<Home>({});

  protected override mounted(): void {
    super.mounted();
    followHome(this, part => this.home.set({ ...this.home.get(), ...part }));
  }

  protected async read(): Promise<Work | undefined> {
    const keys = this.params.isNewMode || isDemo() ? [unsetKey, unsetKey] : await readKeys(this.params);
    return keys && { keys };
  }

  /** Undefined while it is not known. */
  jobOf(key: number): ButtonJob | undefined {
    const { value } = this.state;
    return value && jobOfKey(this.params, key, value.keys[key], this.home.get());
  }

  changeKey(key: number, part: Partial<SensorKey>): void {
    this.change({ keys: this.state.value!.keys.map((known, i) => (i === key ? { ...known, ...part } : known)) });
  }

  // pages that are opened from here

  chooseFunction(key: number, job: ButtonJob): void {
    const callback = (func: number) => func !== job.func && this.changeKey(key, { changed: { ...noJob, func } });
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('SwitchBtnFunction', { btnFunc: job.func, tag: 'EditSensorNormal', callback });
  }

  chooseLights(key: number, job: ButtonJob): void {
    const { func: buttonFun, targets: chooseData } = job;
    if (!MeshUtil.authorityAdminOrUser()) return;
    if (!buttonFun) return void refuse('toast23');
    this.navigation.navigate('SwitchChooseDevice', {
      apperanceType: 'light', chooseData, buttonFun, isNew: true, roomId: this.params.roomId,
      callback: (chosen, kind) => this.changeKey(key, { changed: takeTargets(job, chosen, kind) }),
    });
  }

  chooseScene(key: number, job: ButtonJob): void {
    const { func: buttonFun, sceneId } = job;
    if (!MeshUtil.authorityAdminOrUser()) return;
    if (!hasScenesToChoose(this.home.get())) return void refuse('toast22');
    this.navigation.navigate('SwitchChooseScene', { buttonFun, sceneId, callback: chosen => this.changeKey(key, { changed: takeScene(job, chosen) }) });
  }

  chooseLux(key: number, time: number): void {
    const { pid, cid } = this.params;
    const callback = (lux: number) => this.changeKey(key, { lux });
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('EditSensorTime', { router: SensorTime.LUX_LIMIT, time, pid, cid, callback });
  }

  // saving

  protected override fault({ keys }: Work): MessageKey | undefined {
    const jobs = keys.map((_, key) => this.jobOf(key));
    if (!jobs.every(Boolean)) return 'toast29';
    return keys.map(({ changed }) => (changed?.func ? faultOf(changed, hasScenesToChoose(this.home.get())) : undefined)).find(Boolean);
  }

  protected async write({ keys }: Work): Promise<boolean | undefined> {
    if (isDemo()) return true;
    if (!(await HttpUtil.hasNetwork()) || !this.isMounted) return undefined;
    const known = await writeKeys(this.params, keys, keys.map((_, key) => this.jobOf(key)!), this.home.get());
    return !!known;
  }

  protected override accepted(): void {
    this.params.callback(SensorModeConst.SENSOR_MODE_NORMAL, []);
  }
}
