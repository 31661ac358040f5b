import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll, isMember, sameMeshCheck } from '../../core/conditions';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { getHomeKitKey } from '../../mesh/control/gateways';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { cachedCloudUnits, recordOfUnit } from '../data/cloudUnits';
import { loadHome } from '../data/loadHome';
import { getHomeDeviceUnitGroups } from '../data/ServerUtil/unitGroups';
import { GateWayUtil } from '../gateway/GateWayUtil';
import type { HubPage } from '../hub/HubPage';
import { remakeRecords } from './changedProducts';
import { syncDeviceInfo } from './deviceFacts';
import { fillRecordGaps } from './fillRecordGaps';
import { keyOfGap, recordGaps, type RecordGap } from './recordGaps';
import { completeRooms } from './roomGroups';

/** What is known of the cloud's records for the mesh that the phone is in. */
const begun = () => ({
  /** The next list is to be compared with them. */
  isDue: false,
  /** The newest list that no pass has used. `isEarly`: more devices may still answer. */
  list: undefined as { units: readonly DeviceUnitRecord[]; isEarly: boolean } | undefined,
  running: undefined as Promise<void> | undefined,
  /** True if the cache was loaded from the server since the phone entered this mesh. */
  isFresh: false,
  areRoomsComplete: false,
  askedGateways: new Set<string>(),
  /** What the server would refuse again, by `keyOfGap`. */
  refused: new Set<string>(),
});

type Now = ReturnType<typeof begun>;

async function readCloud(): Promise<boolean> {
  const document = await loadHome('homeDeviceUnit');
  return !!document && !!(await getHomeDeviceUnitGroups({ action: 'update' }, document));
}

/**
 * Brings the cloud's records in line with the devices of the mesh. One pass runs at a time, and the next begins with
 * the newest list, so that no two create the same unit. What got no answer is tried again with the next list.
 */
export class RecordsPass {
  private now = begun();

  /** `stepped` is called for each unit that was dealt with. */
  constructor(private readonly page: HubPage, private readonly stepped: () => void) {}

  forget(): void {
    this.now = begun();
  }

  /** Call this when the phone enters this mesh for the first time, or when records of a new device may be missing. */
  requestComparison(): void {
    this.now.isDue = true;
  }

  /** Resolves once no pass is under way. */
  async ended(): Promise<void> {
    await this.now.running;
  }

  syncServerDevices(units: readonly DeviceUnitRecord[]): void {
    const { now } = this;
    if (!isMember() || !(now.isDue || isAddingAll() || PingUtil.CHANGE_PID_MAC.length)) return;
    now.list = { units, isEarly: !PingUtil.isListFinal() };
    now.running ??= this.run(now).finally(() => {
      now.running = undefined;
    });
  }

  private async run(now: Now): Promise<void> {
    const isSameMesh = sameMeshCheck();
    const isCurrent = () => this.now === now && isSameMesh();
    while (now.list && isCurrent()) {
      const { units, isEarly } = now.list;
      now.list = undefined;
      await remakeRecords(units, isCurrent);
      if (!isCurrent() || !(now.isDue || isAddingAll())) continue;
      // Set before the comparison, as the next list may arrive meanwhile.
      now.isDue = isEarly;
      let again = await this.compare(units, now, isCurrent);
      while (again === 'now') again = await this.compare(units, now, isCurrent);
      if (again === 'later') now.isDue = true;
    }
  }

  /** Resolves with whether to compare again: now, later with the next list, or no more as the cloud has everything. */
  private async compare(units: readonly DeviceUnitRecord[], now: Now, isSameMesh: () => boolean): Promise<'now' | 'later' | 'no'> {
    const gaps = await this.gaps(units, now, isSameMesh);
    const cloud = cachedCloudUnits();
    if (!gaps || !cloud || !isSameMesh()) return 'later';
    const { isWhole, refused } = await fillRecordGaps(gaps, cloud, this.page.state.place, isSameMesh, this.stepped);
    if (!isSameMesh()) return 'later';
    for (const need of refused) now.refused.add(keyOfGap(need));
    // Refused records may exist already, and a changed kind isn't cached yet.
    if (refused.length || gaps.some(({ what }) => what === 'kind')) now.isFresh = await readCloud();
    if (!isSameMesh()) return 'later';
    if (refused.length && isWhole) return 'now';
    if (gaps.length) this.page.showShortcuts();
    this.askGateways(units, now);
    // A batch goes on with the next list.
    if (isAddingAll()) return 'later';
    const isTold = await syncDeviceInfo(units, isSameMesh);
    if (!now.areRoomsComplete && isSameMesh()) now.areRoomsComplete = await completeRooms(isSameMesh);
    return isWhole && isTold && now.areRoomsComplete ? 'no' : 'later';
  }

  /** What the cloud's records lack. The cache may be outdated, so they are loaded from the server first. Undefined if that fails. */
  private async gaps(units: readonly DeviceUnitRecord[], now: Now, isSameMesh: () => boolean): Promise<RecordGap[] | undefined> {
    const open = () => {
      const cloud = cachedCloudUnits();
      return cloud && recordGaps(units, cloud).filter(need => !now.refused.has(keyOfGap(need)));
    };
    const gaps = open();
    if (gaps && (now.isFresh || !gaps.length)) return gaps;
    now.isFresh = await readCloud();
    return now.isFresh && isSameMesh() ? open() : undefined;
  }

  /** Asks each gateway once which home it serves, and whether it has its key. Its answers are handled elsewhere. */
  private askGateways(units: readonly DeviceUnitRecord[], { askedGateways }: Now): void {
    for (const { controlId, index, apperanceType, pid } of units) {
      if (apperanceType !== AppGlobals.GATE_WAY || askedGateways.has(controlId)) continue;
      askedGateways.add(controlId);
      const record = recordOfUnit(cachedCloudUnits()?.ofDevice.get(controlId), index);
      if (!record) continue;
      GateWayUtil.getWifiHomeUid(controlId);
      if (AppGlobals.GATE_WAY_DOMIRA_PID.includes(pid) && record.attr?.gateWay?.publicKey !== true) getHomeKitKey(controlId);
    }
  }
}
