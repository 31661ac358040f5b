import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor } from '../../../core/conditions';
import { ConfigStore, isUnset } from '../../../core/ConfigStore';
import type { CloudChange } from '../../../core/events';
import { readHome } from '../../../core/homeDocuments';
import { keepUnchanged } from '../../../core/same';
import type { GroupRecord } from '../../../core/types/cloud';
import type { UnitView } from '../../../core/types/mesh';
import { withTimeout } from '../../../core/withTimeout';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { loadHome } from '../../../home/data/loadHome';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { groupTile } from './room';
import type { GroupTile, LightTile, RoomContent, UnitTile } from './types';
import { isIn, isLast, liveTile, roomUnits, type UnitFilter } from './units';

export const emptyRoom: RoomContent = { tiles: [], rows: [], units: [] };

/** How long lamps wait for the home's lists. */
const LISTS_MS = 2000;

const isUserGroup = ({ groupType }: GroupRecord): boolean => groupType === AppGlobals.GROUP_TYPE_GROUP;
export const cachedGroups = (): readonly GroupRecord[] | undefined => readHome('homeGroup')?.groups;
const cachedUnits = () => cachedCloudUnits()?.records;

/**
 * What a page of tiles holds, joined from the mesh, the home's cached records and, for a visitor, the
 * names kept on the mesh.
 */
export abstract class TileData {
  protected units: UnitTile[] = [];
  private groups: GroupTile[] = [];
  protected content = emptyRoom;

  constructor(private readonly onChange: (content: RoomContent) => void) {}

  /** Undefined while it is not known yet. */
  protected abstract get place(): UnitFilter | undefined;
  protected abstract arrange(units: UnitTile[], groups: GroupTile[]): RoomContent;

  /** Addresses of the devices that the page is about, where these are not all of the home. */
  protected get devices(): ReadonlySet<string> | undefined {
    return undefined;
  }

  clear(): void {
    this.units = [];
    this.groups = [];
    this.show(emptyRoom);
  }

  /** Builds everything anew from all its sources. */
  reload(): void {
    if (isDemo()) MeshUtil.getAllDevices('tiles');
    else if (!isUnset(ConfigStore.getValue('homeUid'))) void this.loadGroups();
  }

  private async loadGroups(): Promise<void> {
    if (isVisitor()) return this.takeGroups(AppGlobals.VISITER_GROUPS);
    const known = cachedGroups();
    if (known) return this.takeGroups(known.filter(isUserGroup));
    const uid = AppGlobals.UUID;
    const asked = loadHome('homeGroup');
    // Lamps are shown without waiting any longer for the server; their groups may come later.
    if (!(await withTimeout(LISTS_MS, asked)) && uid === AppGlobals.UUID) this.rebuildUnits();
    const document = await asked;
    if (uid === AppGlobals.UUID) this.takeGroups(document?.groups.filter(isUserGroup));
  }

  /** Without an answer from the server, the present groups stay. */
  private takeGroups(groups?: Parameters<typeof groupTile>[0][]): void {
    if (groups) this.groups = groups.map(groupTile);
    this.rebuildUnits();
  }

  /** Joins the mesh's units with the home's records. */
  private rebuildUnits(): void {
    const { place, devices } = this;
    if (!place) return;
    const live = MeshUtil.initAllDevicesByType(place.kinds).filter(({ controlId }) => devices?.has(controlId) !== false);
    if (isVisitor()) {
      // Visitors have no records of hidden loads; on the mesh, those are in no group any more.
      const isHidden = ({ apperanceType, group }: UnitView) => apperanceType === AppGlobals.LIGHT_TYPE && !group.length;
      this.units = live.filter(unit => !isHidden(unit) && isIn(place, unit.apperanceType, unit.group)).map(unit => ({ ...liveTile(unit), sort: 0, isRhythm: false }));
    } else {
      const cached = cachedUnits()?.filter(({ bdAddr }) => devices?.has(bdAddr) !== false);
      if (!cached) return void this.loadUnits();
      this.units = roomUnits(live, cached, place, AppGlobals.JOIN_MESH === 1 && PingUtil.awaitsDevices());
    }
    this.redraw();
  }

  /** Loads the records, which arrive as `home_device_unit_group`. If they are late or missing, only the mesh's units are shown. */
  private async loadUnits(): Promise<void> {
    const uid = AppGlobals.UUID;
    const isMissing = () => !cachedUnits() && uid === AppGlobals.UUID;
    const asked = ServerUtil.loadHomeUnits();
    await withTimeout(LISTS_MS, asked);
    // Another room may be on show by now.
    const { place } = this;
    if (!place || !isMissing()) return;
    this.units = roomUnits(MeshUtil.initAllDevicesByType(place.kinds), [], place, false);
    if (!this.units.length) {
      // The room isn't known to be empty before the server has answered.
      this.show(emptyRoom);
      await asked;
      if (!isMissing()) return;
    }
    this.redraw();
  }

  /** Units of the demo home. Its groups follow at once, and only they update the page. */
  takeDemoUnits(units: UnitView[]): void {
    const { place } = this;
    if (place && units.length) this.units = units.filter(({ apperanceType, group }) => isIn(place, apperanceType, group)).map(liveTile);
  }

  takeDemoGroups(groups: { controlId: number | string; name: string; sort?: number; isRhythm?: boolean }[]): void {
    if (!this.place) return;
    this.groups = groups.map(({ controlId, name, sort, isRhythm }) => groupTile({ groupId: Number(controlId), name, sort, rhythmEffective: isRhythm }));
    this.redraw();
  }

  /** Takes over new names and positions of units; any other change rebuilds the page. */
  updateDeviceUnit({ resourceType }: CloudChange): void {
    const isOfRecord = ['DeviceUnit', 'DeviceUnitAttr', 'homeDeviceUnit', 'homeDeviceUnitAttr'].includes(resourceType ?? '');
    if (!isOfRecord) return this.rebuildUnits();
    // One event may stand for several changes in quick succession.
    const records = new Map(cachedUnits()?.map(record => [`${record.bdAddr}${record.unit}`, record]));
    this.units = this.units.map(unit => {
      const record = records.get(unit.uid);
      return record ? { ...unit, name: record.name, pid: record.pid, sort: isLast(unit.apperanceType) ? unit.sort : record.sort } : unit;
    });
    this.redraw();
  }

  removeDevice(address: string): void {
    if (!this.units.some(({ controlId }) => controlId === address)) return;
    this.units = this.units.filter(({ controlId }) => controlId !== address);
    this.redraw();
  }

  /** Unchanged tiles stay the same objects, so that they are not rendered again. */
  redraw(): void {
    const { content } = this;
    const key = ({ uid }: LightTile) => uid;
    this.units = keepUnchanged(content.units, this.units, key);
    const { tiles, rows, units } = this.arrange(this.units, this.groups);
    this.show({ tiles: keepUnchanged(content.tiles, tiles, key), rows, units: keepUnchanged(content.units, units, key) });
  }

  private show(content: RoomContent): void {
    this.content = content;
    this.onChange(content);
  }
}
