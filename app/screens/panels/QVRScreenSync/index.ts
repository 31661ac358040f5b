import { AppGlobals } from '../../../core/AppGlobals';
import { screen } from '../../../core/Screen';
import type { UnitView } from '../../../core/types/mesh';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { roomEntries, sceneEntry, screenEntry, screenKind } from '../../../home/lists/RoomDataUtil/panelList';
import { MeshUtil } from '../../../home/MeshUtil';
import { readFromScreen, transferToScreen } from '../../../home/panels/ScreenTransfer';
import { knownPlainScenes } from '../../../home/scenes/plainScenes';
import { fitsScreen, type ScreenEntry, ScreenRoomFrame, ScreenTarget } from '../../../mesh/frames/screenRoom';
import { AirUnits } from '../../choice/AirUnits';
import { ChoicePage } from '../../choice/ChoicePage';
import { rowsIn, type Choice, type ChoiceRoom, type Kind } from '../../choice/rooms';
import { sceneChoices, sceneKey } from '../../choice/scenes';
import { TargetChoice } from '../../choice/TargetChoice';
import { isAirUnit, keyOf, readPlaces, unreachedUnits, type RoomOrGroup, type Target } from '../../choice/targets';

interface QVRScreenSyncParams {
  btAddr: string;
  /** Where the panel hangs; 0 for no room. */
  roomId: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    QVRScreenSync: QVRScreenSyncParams;
  }
}

/** Pause before a retry, as some panels fail immediately. */
const RETRY_MS = 1000;

/** Identifies air units, too, by address and unit number, as the panel stores them. */
function keyOfEntry(entry: ScreenEntry): string {
  if (entry.target === ScreenTarget.SCENE) return sceneKey(entry.sceneId);
  if (entry.target === ScreenTarget.UNIT) return keyOf({ controlId: entry.btAddr, index: entry.unit });
  return keyOf({ controlId: entry.target === ScreenTarget.GROUP ? entry.groupId : entry.roomId, index: 0 });
}

/** Also true while the home's records can't be read. */
function isInHome(entry: ScreenEntry): boolean {
  if (entry.target === ScreenTarget.UNIT) {
    const units = cachedCloudUnits();
    return !units || !!units.ofDevice.get(entry.btAddr)?.some(({ unit, visible }) => visible && unit === entry.unit);
  }
  return entry.target === ScreenTarget.SCENE && (knownPlainScenes()?.some(({ sceneId }) => sceneId === entry.sceneId) ?? true);
}

/** What can be operated from a touch panel. */
export class QVRScreenSync extends TargetChoice<QVRScreenSyncParams, ScreenEntry> {
  override readonly title = AppGlobals.IS_THEME_IMAGE_LOCAL ? 'sync_setting' : 'room_details_txt1';
  override readonly kinds: readonly Kind[] = ['light', 'curtain', 'air', 'scene'];
  protected override readonly hasRoomTargets = false;
  protected override readonly hasOneScene = false;
  private readonly air = new AirUnits(this, () => void this.show());
  /** The panel's entries; undefined until it has reported all of them. */
  private offered?: readonly ScreenEntry[];

  protected override mounted(): void {
    this.air.listen();
    super.mounted();
    void this.load();
  }

  private async load(): Promise<void> {
    const entries = await readFromScreen(this.params.btAddr);
    if (!entries) return this.after('reading', RETRY_MS, () => void this.load());
    this.offered = entries.filter(({ target }) => target !== ScreenTarget.ROOM);
    this.tick(this.offered.map(keyOfEntry));
    await this.show();
  }

  protected override async show(): Promise<void> {
    if (this.offered) await super.show();
  }

  protected override choices(units: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice<Target | ScreenEntry>[] {
    const air = [...this.air.choices(true), ...this.air.unreachablePanels()].flatMap(({ target, ...row }): Choice<ScreenEntry>[] => {
      if (!isAirUnit(target)) return [];
      const entry = screenEntry({ ...target, isHsl: false, isCtl: false, isLevel: false });
      return [{ ...row, key: keyOfEntry(entry), members: undefined, target: entry }];
    });
    const scenes = (knownPlainScenes() ?? []).filter(({ sceneId }) => fitsScreen(sceneId));
    return [...super.choices(units, groups.filter(({ groupId }) => fitsScreen(groupId))), ...air, ...sceneChoices(scenes, sceneEntry)];
  }

  /** Ticking the row for scenes in no room ticks all scenes. */
  protected override covered(room: ChoiceRoom<ScreenEntry>): ChoiceRoom<ScreenEntry>[] {
    return super.covered(room.key === 'scene 0' ? { ...room, isWhole: true } : room);
  }

  /**
   * Entries of the panel that have no row, such as a lamp in no room or an indoor unit that doesn't answer.
   * They are kept, unless the user unticked them while they had one.
   */
  private get unlisted(): ScreenEntry[] {
    const listed = new Set(this.state.rooms!.flatMap(rowsIn).map(({ key }) => key));
    return this.offered!.filter(entry => {
      const key = keyOfEntry(entry);
      return !listed.has(key) && this.isTicked({ key }) && isInHome(entry);
    });
  }

  async confirm(): Promise<void> {
    const { btAddr, roomId } = this.params;
    if (!MeshUtil.authorityAdminOrUser() || !MeshUtil.requireReachable(btAddr)) return;
    const chosen = this.targets.map(target => ('target' in target ? target : screenEntry(target)));
    const lamps = [...this.units, ...unreachedUnits()].filter(({ apperanceType, group }) => apperanceType === AppGlobals.LIGHT_TYPE && group.includes(roomId));
    const room = (await readPlaces())?.rooms.find(({ groupId }) => groupId === roomId);
    const entries = [...chosen, ...this.unlisted, ...roomEntries(roomId, room?.name ?? '', lamps.map(screenKind))];
    void transferToScreen(btAddr, ScreenRoomFrame.make({ entries }));
    this.navigation.goBack();
  }
}

export default screen(QVRScreenSync, ChoicePage);
