import { AirUtil } from '../../../commands/AirUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { keepUnchanged } from '../../../core/same';
import type { SceneItem } from '../../../core/types/cloud';
import type { AirUnitView } from '../../../core/types/mesh';
import { panelUnitName } from '../../../home/climate/associatedUnits';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { MeshUtil } from '../../../home/MeshUtil';
import { readDemoScene } from '../../../home/scenes/demoScene';
import { isSceneGone, knownPlainScenes } from '../../../home/scenes/plainScenes';
import { forgetScene } from '../../../home/scenes/takeOutOfScene';
import { SceneItems } from '../../../home/scenes/SceneItems';
import { airValuesOf, hasSlats, isAirRow, isItemOf, membersOfAll, reportedSaturation, SLATS, spreadItem, type SceneTiming } from '../../../home/scenes/sceneRows';
import { unitToSet } from '../../../home/scenes/sceneStoring';
import { BleUtil } from '../../../mesh/BleUtil';
import { saturationOf } from '../../../mesh/control/scenePart';
import { unitsNow } from '../../../mesh/devices/units';
import { airUnitView } from '../../../mesh/devices/unitViews';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { openAirSetting } from '../../choice/AirUnits';
import { isAirUnit, keyOf, type Named, type Target } from '../../choice/targets';
import { TargetValues, type ValuesParams } from '../../choice/TargetValues';

export interface SceneValuesParams extends ValuesParams {
  sceneId: number;
  name: string;
  /** The scene's room; 0 for the whole home. */
  roomId?: number;
  /** The items that the scene already has. */
  items?: readonly SceneItem[];
}

export type SceneTarget = Target | AirUnitView;

export type SceneMember = Named & SceneTiming;

/** Only the scene's timing, with defaults: a device may have a fade time of its own. */
export const timingOf = ({ transitionTime = 0, delayTime = 0, rhythmType = '' }: SceneTiming): SceneTiming => ({ transitionTime, delayTime, rhythmType });

export type Timed = Required<Pick<SceneTiming, 'transitionTime' | 'delayTime'>> & { rhythmValue: number };
/** What the colour page returns for a lamp. */
export type LightSet = Timed & Pick<Target, 'level' | 'temperature' | 'hue' | 'saturation' | 'deltaUv'>;

const COLDEST = 65535;

/** Predefined scenes store the coldest white as -1, which elsewhere means that the lamp shows a colour. */
const whiteOf = ({ isHsl, hue, temperature }: Pick<SceneItem, 'isHsl' | 'hue' | 'temperature'>): number => (temperature === -1 && (!isHsl || hue === -1) ? COLDEST : temperature);

const partOf = ({ destType, groupId, bdAddr = '', unit, deltaUV: deltaUv, ...values }: SceneItem): SceneMember & { temperature: number; saturation: number; deltaUv?: number } =>
  ({ ...values, temperature: whiteOf(values), saturation: values.isHsl ? saturationOf(values) : values.saturation, deltaUv, ...(destType === 'group' ? { controlId: Number(groupId), index: 0 } : { controlId: bdAddr, index: Number(unit) }) });

function airUnitOf(item: SceneItem): AirUnitView {
  const { bdAddr = '', unit = 0 } = item;
  // The unit may have been renamed since the scene was stored.
  const name = panelUnitName(cachedCloudUnits()?.ofDevice.get(bdAddr) ?? [], Number(unit), AirUtil.isAirIraccGateway(bdAddr)) ?? item.name;
  const panel = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === bdAddr);
  const values = airValuesOf(item);
  const unknown = { controlId: bdAddr, version: '', appId: 0, pid: 0, cid: 0, bright: 0, motionOnOff: false };
  return { ...airUnitView(panel ?? unknown, { name, group: [], index: Number(unit), airIndex: Number(unit), airType: values.airType }), ...values };
}

const rowOf = (item: SceneItem): SceneMember => (item.appearanceType === AppGlobals.AIR_HVAC_TYPE ? airUnitOf(item) : partOf(item));

const itemKey = (item: SceneItem): string => `${item.destType} ${item.airType} ${keyOf(partOf(item))}`;

function isIn(items: readonly SceneItem[]): (item: SceneItem) => boolean {
  const keys = new Set(items.map(itemKey));
  return item => keys.has(itemKey(item));
}

/** The items of a scene, each with its controls. */
export abstract class SceneValues<Params extends SceneValuesParams> extends TargetValues<Params, AirUnitView> {
  protected override readonly list = isDemo() ? 'room_devices' : 'devices';
  /** The scene's items on the server. Those without a row are kept. */
  protected readonly items = new SceneItems(this.params.sceneId, this.params.items ?? []);
  private removing: Promise<unknown> = Promise.resolve();
  /** Keys of the rows whose values were set here. */
  private readonly setKeys = new Set<string>();

  protected get rows(): readonly SceneTarget[] {
    return this.state.targets ?? [];
  }

  protected override mounted(): void {
    super.mounted();
    this.on('home_scene', () => {
      // Otherwise its devices would keep it, also for the next scene with its number.
      if (isSceneGone(this.params.sceneId)) this.closeAsDeleted();
      else this.takeOver();
    });
    this.on('sync_scene_time', ({ data, type }) => {
      for (const item of data) {
        const { transitionTime, rhythmType, delayTime } = item;
        this.change(item, type === 'transitionTime' ? { transitionTime } : type === 'sceneRhythm' ? { rhythmType } : { delayTime });
      }
    });
  }

  protected override unmounted(): void {
    if (!isDemo()) void this.items.close();
  }

  protected get isOpen(): boolean {
    return this.isMounted && this.isSameMesh();
  }

  protected override start(): void {
    const { devices } = this.params;
    if (devices) return this.choose(devices);
    if (isDemo()) return this.choose((readDemoScene(this.params.sceneId)?.item ?? []) as readonly SceneMember[]);
    this.items.all = this.items.all.flatMap(item => spreadItem(item, [...this.home.values()]));
    this.choose(this.items.all.map(rowOf));
  }

  /** Takes over what another user has changed in the scene, except values that were set here too. */
  private takeOver(): void {
    const now = knownPlainScenes()?.find(({ sceneId }) => Number(sceneId) === this.params.sceneId)?.items;
    const before = this.items.recorded;
    if (!now || !this.state.targets || isDemo()) return;
    this.items.recorded = now;
    const [isOld, isKept, isOwn] = [before, now, this.items.all].map(isIn);
    const home = [...this.home.values()];
    const joined = now.filter(item => !isOld(item)).flatMap(item => spreadItem(item, home)).filter(item => !isOwn(item));
    // A member that was removed here may have been chosen again since.
    const left = before.filter(item => !isKept(item)).flatMap(item => spreadItem(item, home)).filter(isOwn);
    if (left.length) this.items.drop(isIn(left));
    const changed = keepUnchanged(before, [...now], itemKey).filter(item => isOld(item) && !before.includes(item));
    const byKey = new Map(changed.map(item => [itemKey(item), item]));
    this.items.all = [...this.items.all.map(item => byKey.get(itemKey(item)) ?? item), ...joined];
    this.choose([...this.rows.filter(row => !left.some(item => isItemOf(row, item))), ...joined.map(rowOf)]);
    const latest = new Map(changed.map(rowOf).map(row => [keyOf(row), row]));
    this.setState({ targets: this.rows.map(row => {
      const other = this.setKeys.has(keyOf(row)) ? undefined : latest.get(keyOf(row));
      const begun = other && this.begin(other);
      return begun ? this.follow(begun) : row;
    }) });
  }

  protected override change(target: Named, value: object): void {
    this.setKeys.add(keyOf(target));
    super.change(target, value);
  }

  protected override deleted(address: string): void {
    super.deleted(address);
    this.items.drop(({ bdAddr }) => bdAddr === address);
  }

  /** Without duplicates. An item for all lamps or all curtains of the home becomes one for each of them. */
  override choose(chosen: readonly SceneMember[]): void {
    const home = [...this.home.values()];
    const single = chosen.flatMap((one): SceneMember[] => {
      const members = typeof one.controlId === 'number' ? membersOfAll(one.controlId, home) : undefined;
      return members?.map(member => ({ ...member, ...timingOf(one) })) ?? [one];
    });
    const keys = single.map(keyOf);
    super.choose(single.filter((_, index) => keys.indexOf(keys[index]) === index));
  }

  protected override begin(chosen: SceneMember): SceneTarget | undefined {
    if (chosen.apperanceType === AppGlobals.AIR_HVAC_TYPE) return chosen as AirUnitView;
    const target = super.begin(chosen) as Target | undefined;
    return target && {
      ...target, ...timingOf(chosen), ...(target.isHsl && { saturation: reportedSaturation(target.saturation) }), ...(hasSlats(target) && { angle: this.angleOf(target) }),
    };
  }

  /** The slats have an item of their own. */
  private angleOf({ controlId }: Target): number {
    return this.items.all.find(({ bdAddr, unit }) => bdAddr === controlId && Number(unit) === SLATS)?.level ?? 0;
  }

  protected isReached(row: SceneTarget): boolean {
    const units = unitsNow();
    if (isAirRow(row)) return !!units.device(row.controlId);
    return row.isGroup ? units.group(row.controlId).length > 0 : !!units.unit(row.controlId, row.index);
  }

  /** True for a member that hasn't answered in time: its item stays as it is. */
  override isFixed(row: SceneTarget): boolean {
    return PingUtil.isListFinal() && !this.isReached(row) && this.items.all.some(item => isItemOf(row, item));
  }

  /** Rows whose items are stored again. */
  protected get rowsToStore(): SceneTarget[] {
    return this.rows.filter(row => !this.isFixed(row));
  }

  /** The scene's items without a row among these. */
  protected itemsBeside(rows: readonly SceneTarget[]): SceneItem[] {
    return this.items.all.filter(item => !rows.some(row => isItemOf(row, item)));
  }

  // what is set on pages of its own

  /** The items that can take over a time or rhythm of this one. */
  private others(target: Target, isOffered: (other: Target) => boolean): Target[] {
    return this.rows.filter(row => !isAirUnit(row)).filter(row => keyOf(row) !== keyOf(target) && !this.isFixed(row) && isOffered(row));
  }

  protected setTiming(target: Target, { transitionTime, delayTime, rhythmValue }: Timed): void {
    this.change(target, { transitionTime, delayTime, rhythmType: BleUtil.rhythmValueToString(rhythmValue) });
  }

  protected lightSet(target: Target, set: LightSet): void {
    this.setTiming(target, set);
  }

  private curtainSet(target: Target, { angle, level, delayTime }: Pick<Target, 'angle' | 'level' | 'delayTime'>): void {
    this.fixedKeys.add(keyOf(target));
    this.change(target, { angle, delayTime, level, onOff: level > 0 });
  }

  override openColour(target: Target): void {
    const { controlId, isGroup, name, isHsl, isCtl, onOff, level, temperature, hue, saturation, deltaUv, transitionTime: time, delayTime } = target;
    this.navigation.navigate('ColorControl', {
      controlId, isGroup, name, isHsl, isCtl, onOff, level, temperature, hue, saturation, deltaUv, time, delayTime, router: this.route,
      item: isGroup ? target : { ...target, index: unitToSet({ ...target, controlId }, this.params.sceneId) },
      chooseData: this.others(target, other => other.isHsl || other.isCtl || other.isLevel), callback: set => this.lightSet(target, set),
    });
  }

  override detailsOf(target: Target) {
    return hasSlats(target)
      ? { icon: 'CL_ICON_JD', name: 'angle', open: () => this.openCurtain(target) } as const
      : { icon: 'JL_ICON_YANSHI', name: 'scene_delay_time', open: () => this.openTiming(target) } as const;
  }

  private openCurtain(item: Target): void {
    if (!item.isGroup) this.navigation.navigate('CurtainControl', { item, tag: this.route, callback: set => this.curtainSet(item, set) });
  }

  private openTiming(target: Target): void {
    const { controlId, isGroup, index: unitIndex, name, isLevel, apperanceType, transitionTime: time = 0, delayTime = 0, rhythmType } = target;
    this.navigation.navigate('SwitchLoadDelayTime', {
      controlId, isGroup, unitIndex, name, isLevel, apperanceType, time, delayTime, rhythmValue: BleUtil.rhythmStringToValue(rhythmType),
      chooseData: this.others(target, other => !other.isHsl && !other.isCtl),
      callback: (set: Timed) => this.setTiming(target, isLevel ? set : { ...set, transitionTime: time }),
    });
  }

  openAir(unit: AirUnitView): void {
    if (this.isFixed(unit)) refuse('toast21');
    else openAirSetting(this, this.route, unit, set => this.change(unit, set));
  }

  openChoice(): void {
    const { sceneId, name, roomId } = this.params;
    const data = this.rows;
    this.navigation.push('DevicesSceneQuick', {
      // If the user goes back without choosing, members that were added meanwhile stay in the scene.
      sceneId, type: 1, name, roomId, router: 0, data, callback: rows => this.chosen(rows === data ? this.rows : rows),
    });
  }

  /** That page has already removed the missing members from the scene. */
  protected chosen(rows: readonly SceneTarget[]): void {
    const keys = new Set(rows.map(keyOf));
    const gone = this.rows.filter(row => !keys.has(keyOf(row)));
    this.items.drop(item => gone.some(row => isItemOf(row, item)));
    this.choose(rows);
  }

  // removal

  /** The row disappears once its device has deleted the scene. Groups and panels never confirm this. */
  async remove(row: SceneTarget): Promise<void> {
    if (isDemo()) return this.drop(row);
    if (!this.isOpen || !MeshUtil.authorityAdminOrUser()) return;
    const forgetting = withProgress(forgetScene(this.params.sceneId, [row], this.itemsBeside([row]), () => this.isOpen));
    this.removing = Promise.all([this.removing, forgetting]);
    if ((await forgetting).length) refuse('toast29');
    else this.drop(row);
    // The device may only confirm after the user has left.
    if (!this.isMounted) void this.items.close();
  }

  /** Waits for removals, as a device that must delete and store its item at the same time might do either. */
  protected async removed(): Promise<boolean> {
    await this.removing;
    return this.isOpen;
  }

  private drop(row: SceneTarget): void {
    const key = keyOf(row);
    this.items.remove(item => isItemOf(row, item));
    this.setState({ targets: this.rows.filter(one => keyOf(one) !== key) });
  }
}
