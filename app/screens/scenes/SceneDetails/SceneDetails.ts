import { AppGlobals } from '../../../core/AppGlobals';
import { isBusyWith, isDemo } from '../../../core/conditions';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse, requireMesh } from '../../../core/guards';
import { LoadingKind } from '../../../core/LoadingKind';
import { observable } from '../../../core/observable';
import type { SceneItem } from '../../../core/types/cloud';
import type { AirUnitView } from '../../../core/types/mesh';
import { saveDemoScene } from '../../../home/scenes/demoScene';
import { hasLoad, isItemOf, LOAD, type SceneRow, type SceneUnitRow } from '../../../home/scenes/sceneRows';
import { tellSensorSettings } from '../../../home/scenes/sensorsOfScene';
import { storeShownScene } from '../../../home/scenes/storeShownScene';
import { isAirUnit, keyOf, type Target, targetState } from '../../choice/targets';
import type { ValuesState } from '../../choice/TargetValues';
import { requireOnline, toggleTile } from '../../lights/tiles/control';
import { mayChangeHome } from '../../mayChangeHome';
import { SceneValues, timingOf, type SceneMember, type SceneTarget, type SceneValuesParams } from '../items/SceneValues';

interface SceneDetailsParams extends SceneValuesParams {
  icon?: number;
  isQuick?: boolean;
  /** 0: an existing scene, with its `items`. 1: a new one, with the chosen `devices`; the home tab follows. */
  router: 0 | 1;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SceneDetails: SceneDetailsParams;
  }
}

const delayOf = (row: SceneTarget): number => (isAirUnit(row) ? 0 : row.delayTime ?? 0);

/** Each report contains all units, whichever has changed. */
const isAsShown = (row: Target, now: Target): boolean => Object.entries(now).every(([name, value]) => String(value) === String(row[name as keyof Target]));

/** Edits a scene by controlling its members. At the end, each of them stores the state that it shows. */
export class SceneDetails extends SceneValues<SceneDetailsParams> {
  protected override readonly route = 'SceneDetails';
  protected override readonly keepsUnreached = false;
  /** Members that have not confirmed that they have stored the scene. */
  readonly failed = observable<readonly SceneUnitRow[]>([]);
  private router = this.params.router;
  private isStoring = false;
  private isSending = false;

  /** Sorts the rows by their delay. */
  override setState({ targets, ...change }: Partial<ValuesState<AirUnitView>>): void {
    super.setState(targets ? { ...change, targets: [...targets].sort((a, b) => delayOf(a) - delayOf(b)) } : change);
  }

  /** The scene is recalled before its editor opens, so its curtains may still be moving. */
  protected override begin(chosen: SceneMember): SceneTarget | undefined {
    const row = super.begin(chosen);
    if (!row) return undefined;
    const isMember = this.items.all.some(item => isItemOf(row, item));
    if (hasLoad(row) || (row.apperanceType === AppGlobals.CURTAIN_TYPE && isMember)) this.fixedKeys.add(keyOf(row));
    return hasLoad(row) && !isMember ? { ...row, onOff: !!row.motionOnOff } : row;
  }

  /** Members store what they show, which an offline one can't. */
  override toggle(target: Target): void {
    if (!requireOnline(target)) return;
    if (!hasLoad(target)) return super.toggle(target);
    const onOff = toggleTile({ ...target, index: LOAD }, 'icon');
    if (onOff !== undefined) this.change(target, { onOff });
  }

  protected override follow(row: SceneTarget): SceneTarget {
    const told = this.home.get(keyOf(row));
    if (!told || isAirUnit(row) || !this.isReached(row)) return row;
    const { onOff, level } = this.fixedKeys.has(keyOf(row)) ? row : targetState(told);
    const now = { ...told, onOff, level };
    return isAsShown(row, now) ? row : { ...now, ...timingOf(row) };
  }

  protected override chosen(rows: readonly SceneTarget[]): void {
    super.chosen(rows);
    this.router = 1;
  }

  /** Blocked while the members store the scene. After "Done", a new scene leads to the home tab, as the page below would delete it. */
  override onBack(): boolean {
    if (!this.isSameMesh()) return false;
    const isNewScene = this.params.router === 1 && (this.isStoring || this.items.all.length > 0);
    if (isNewScene && !this.isSending) this.navigation.navigate('Main');
    return this.isSending || isNewScene;
  }

  protected override unmounted(): void {
    super.unmounted();
    this.hideOverlay();
  }

  async done(): Promise<void> {
    if (!requireMesh() || !(await mayChangeHome()) || !(await this.items.requireServer())) return;
    if (!isDemo()) return this.store();
    const { sceneId, name, icon = 0, roomId: groupId = 0, isQuick: quick = false } = this.params;
    saveDemoScene({ sceneId, name, icon, groupId, quick }, this.rows);
    this.leave();
  }

  /** Also sends to members that have confirmed before, as they may have been changed since. */
  async store(): Promise<void> {
    if (this.isStoring) return;
    this.isStoring = true;
    const silent = this.failed.get();
    this.failed.set([]);
    try {
      if (await this.removed()) await this.storeOpen(silent);
    } finally {
      this.isStoring = false;
    }
  }

  /** `silent`: members that have missed an earlier attempt, with what was set for them. By now they may show something else. */
  private async storeOpen(silent: readonly SceneUnitRow[]): Promise<void> {
    const { sceneId } = this.params;
    const rows = this.rowsToStore.map(row => silent.find(one => keyOf(one) === keyOf(row)) ?? row);
    const { items, failed } = await this.send(rows, silent);
    // If the user has left meanwhile, the server's list stays as it was.
    if (!this.isOpen) return;
    void tellSensorSettings(sceneId, items);
    // Air units without a type are leftovers of an older app version.
    const others = this.itemsBeside(rows).filter(({ appearanceType, airType }) => appearanceType !== AppGlobals.AIR_HVAC_TYPE || airType);
    const isKept = (item: SceneItem) => items.some(({ bdAddr, unit }) => bdAddr === item.bdAddr && unit === Number(item.unit));
    const older = (isReached: boolean) => failed
      .filter(row => this.isReached(row) === isReached)
      .flatMap(row => this.items.all.filter(item => isItemOf(row, item) && !isKept(item)));
    // If the mesh has never reported a device, it may still have its old item.
    const refusal = await this.items.save([...items, ...others, ...older(false)], older(true));
    if (!this.isSameMesh()) return;
    this.failed.set(failed);
    if (refusal) toastShort(refusal);
    else if (failed.length) refuse('scene_fail_toast');
    else if (this.isMounted) this.leave();
  }

  private async send(rows: readonly SceneRow[], silent: readonly SceneUnitRow[]): ReturnType<typeof storeShownScene> {
    this.isSending = true;
    try {
      return await storeShownScene(this.params.sceneId, rows, () => this.isOpen, silent);
    } finally {
      this.hideOverlay();
    }
  }

  /** Hides the loading overlay once all members have been sent to, or when the page closes before that. */
  private hideOverlay(): void {
    if (!this.isSending) return;
    this.isSending = false;
    AppGlobals.IS_CONTROL_BTADDR = true;
    if (this.isSameMesh() || isBusyWith(LoadingKind.STORE_SCENES)) events.emit('loading', LoadingKind.NONE);
  }

  private leave(): void {
    if (this.router === 1) this.navigation.navigate('Main');
    else this.navigation.goBack();
  }
}
