import { isDemo, sameMeshCheck } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { readHome } from '../../../core/homeDocuments';
import { observable } from '../../../core/observable';
import type { SceneItem } from '../../../core/types/cloud';
import type { AirUnitView, UnitView } from '../../../core/types/mesh';
import { loadHome } from '../../../home/data/loadHome';
import { isSceneGone } from '../../../home/scenes/plainScenes';
import { spreadItem } from '../../../home/scenes/sceneRows';
import { itemsOfRow, takeOutOfScene } from '../../../home/scenes/takeOutOfScene';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { AirUnits } from '../../choice/AirUnits';
import { DeviceChoice } from '../../choice/DeviceChoice';
import { nearFirst, type Choice, type Kind } from '../../choice/rooms';
import { startWith, type ChoiceState } from '../../choice/TargetChoice';
import { isAirUnit, keyOf, type RoomOrGroup, type Target } from '../../choice/targets';

type Part = Target | AirUnitView;

export interface SceneChoiceParams {
  type: 1;
  sceneId: number;
  name: string;
  /** 0: for an editor, which passes its items. 1: for a new scene, whose editor opens next. */
  router: 0 | 1;
  data?: readonly Part[];
  icon?: number;
  isQuick?: boolean;
  /** The scene's room, which is listed first. */
  roomId?: number;
  /** Called once, with the new members of the scene. */
  callback?: (parts: readonly Part[]) => void;
}

/** Undefined while the phone has no list of the home's scenes. */
const storedItems = (wanted: number): readonly SceneItem[] | undefined => {
  const scene = readHome('homeScene')?.scenes.find(({ sceneId }) => Number(sceneId) === wanted);
  return scene && (scene.items ?? []);
};

/** Limit for units behind one kind of gateway. */
const MOST_GATEWAY_UNITS = 16;

/** Chooses the members of a scene. Removed members delete the scene at once; new ones get it from the editor. */
export class SceneChoice extends DeviceChoice<SceneChoiceParams, AirUnitView> {
  override readonly kinds: readonly Kind[] = ['light', 'curtain', 'air', 'sensor'];
  override state: ChoiceState<AirUnitView> = startWith(this.params.data ?? []);
  /** Members that have not confirmed that they have deleted the scene. */
  readonly failed = observable<readonly Part[]>([]);
  protected override readonly hasRoomTargets = false;
  private readonly air = new AirUnits(this, () => void this.show());
  /** The editor's members, without those that were removed here. */
  private remaining = this.params.data ?? [];
  /** The scene's items as last read from the phone's list; undefined until then. */
  private known?: readonly SceneItem[];
  /** Keys of the scene's members that the list has shown; undefined until both are loaded. */
  private shown?: ReadonlySet<string>;
  private isAnswered = false;

  override get heading(): string {
    return this.params.name;
  }

  protected override mounted(): void {
    this.air.listen();
    super.mounted();
    if (isDemo()) return;
    const read = () => {
      this.known = storedItems(this.params.sceneId) ?? this.known;
      this.follow();
    };
    read();
    if (!this.known) void loadHome('homeScene').then(read);
    this.on('home_scene', () => (isSceneGone(this.params.sceneId) ? this.closeAsDeleted() : read()));
  }

  protected override unmounted(): void {
    this.handBack(this.remaining);
  }

  protected override choices(units: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice<Part>[] {
    const air = this.air.choices().filter((choice): choice is Choice<AirUnitView> => isAirUnit(choice.target));
    // Battery sensors sleep, and don't receive scenes.
    const awake = super.choices(units, groups).filter(({ target: { pid, cid } }) => !DeviceFunctionByPidCidUtil.isPowerSensor(pid, cid));
    return [...awake, ...air];
  }

  protected override arrange(rooms: readonly RoomOrGroup[]): RoomOrGroup[] {
    return nearFirst(rooms, this.params.roomId);
  }

  // a group and its members are ticked together

  private get items(): Choice<Part>[] {
    return (this.state.rooms ?? []).flatMap(({ items }) => items);
  }

  private groupsWith(keys: readonly string[]): Choice<Part>[] {
    const asked = new Set(keys);
    return this.items.filter(({ members }) => members?.some(({ key }) => asked.has(key)));
  }

  protected override async show(): Promise<void> {
    await super.show();
    this.tick(this.items.filter(this.isTicked).flatMap(({ members = [] }) => members.map(({ key }) => key)));
    this.follow();
  }

  override tickItem(item: Choice<Part>): void {
    this.turn(item, [item, ...(item.members ?? [])].map(({ key }) => key));
  }

  protected override tick(keys: readonly string[]): void {
    super.tick(keys);
    super.tick(this.groupsWith(keys).filter(({ members }) => members!.every(this.isTicked)).map(({ key }) => key));
  }

  protected override untick(keys: readonly string[]): void {
    super.untick([...keys, ...this.groupsWith(keys).map(({ key }) => key)]);
  }

  // the new members of the scene

  /** The rows of the list and the members of groups, without duplicates. */
  private get listed(): Map<string, Part> {
    return new Map(this.items.flatMap(item => [item, ...(item.members ?? [])]).map(({ key, target }) => [key, target]));
  }

  /** A group stands for its members. What the list doesn't show stays in the scene. */
  private get parts(): Part[] {
    const { listed, targets } = this;
    const groups = new Set(targets.map(({ controlId }) => controlId));
    return [
      ...targets.filter(target => isAirUnit(target) || target.isGroup || !target.group.some(id => groups.has(id))),
      ...this.remaining.filter(part => !listed.has(keyOf(part))),
    ];
  }

  /** Returns a test whether a member is among these items. */
  private isIn(items: readonly SceneItem[]): (part: Part) => boolean {
    const itemsOf = itemsOfRow(this.spread(items));
    return part => itemsOf(part).length > 0;
  }

  /** Splits items for all lamps or all curtains of the home into single ones. */
  private spread(items: readonly SceneItem[]): SceneItem[] {
    const all = new Map([...this.remaining.map(part => [keyOf(part), part] as const), ...this.listed]);
    const targets = [...all.values()].filter(part => !isAirUnit(part));
    return items.flatMap(item => spreadItem(item, targets));
  }

  /** Ticks members that were added to the scene or the list meanwhile: the user must not remove them without seeing them. */
  private follow(): void {
    if (!this.known || !this.state.rooms?.length) return;
    const isStored = this.isIn(this.known);
    const stored = [...this.listed].filter(([, part]) => isStored(part)).map(([key]) => key);
    const { shown } = this;
    if (shown) this.tick(stored.filter(key => !shown.has(key)));
    this.shown = new Set([...(shown ?? []), ...stored]);
  }

  protected override confirmed(): void {
    void this.save();
  }

  private async save(): Promise<void> {
    const { parts } = this;
    const gatewayUnits = parts.filter(part => isAirUnit(part) && DeviceFunctionByPidCidUtil.isAirIracc(part.pid, part.cid));
    const isAllowed = gatewayUnits.length <= MOST_GATEWAY_UNITS || refuse('air_iracc_tips1');
    if (isAllowed && (isDemo() || (await this.takeOutOthers(parts)))) this.finish(parts);
    else this.setState({ isBusy: false });
  }

  /** Removes all other members from the scene. True once they have confirmed it. */
  private async takeOutOthers(parts: readonly Part[]): Promise<boolean> {
    const { sceneId } = this.params;
    const keys = new Set(parts.map(keyOf));
    const others = [...this.listed].filter(([key]) => !keys.has(key)).map(([, part]) => part);
    const known = this.known ? others.filter(this.isIn(this.known)) : others;
    if (!known.length) return true;
    const isSameMesh = sameMeshCheck();
    const goesOn = () => this.isMounted && isSameMesh();
    const { failed, refusal } = await takeOutOfScene(sceneId, known, items => this.spread(items), goesOn);
    if (refusal) toastShort(refusal);
    if (refusal || !goesOn()) return false;
    const out = new Set(known.filter(part => !failed.includes(part)).map(keyOf));
    this.remaining = this.remaining.filter(part => !out.has(keyOf(part)));
    this.known = storedItems(sceneId);
    this.failed.set(failed);
    return !failed.length || refuse('scene_fail_toast');
  }

  /** Members that could not be removed stay in the scene. */
  leaveFailed(): void {
    this.finish([...this.parts, ...this.failed.get()]);
  }

  private finish(devices: readonly Part[]): void {
    if (!this.isMounted) return;
    const { sceneId, name, icon, isQuick, roomId, router } = this.params;
    this.handBack(devices);
    if (router === 1) this.navigation.navigate('SceneDetails', { sceneId, name, icon, isQuick, roomId, router, devices });
    this.navigation.goBack();
  }

  private handBack(parts: readonly Part[]): void {
    if (!this.isAnswered) this.params.callback?.(parts);
    this.isAnswered = true;
  }
}
