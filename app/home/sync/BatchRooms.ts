import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll } from '../../core/conditions';
import { traitsOf } from '../../core/deviceKinds';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import type { BridgeEvents } from '../../mesh/QxBleApi';
import { getAllDevices } from '../../mesh/control/askLists';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { keyOfUnit } from '../../mesh/devices/unitIndex';
import { addDeviceGroups } from '../configuration/configurationGroups';
import { cachedCloudUnits, recordOfUnit } from '../data/cloudUnits';
import type { HubPage } from '../hub/HubPage';

const ANSWER_MS = 3000;
const MOST_SENDS = 3;

/** The groups of a new unit in the room of the batch; undefined for one that belongs to no room. */
export function groupsInRoom({ apperanceType, pid, cid }: DeviceUnitRecord, roomId: number): number[] | undefined {
  const { LIGHT_GROUP_NUM, CURTAIN_GROUP_NUM } = AppGlobals;
  const isWholeHome = [0, LIGHT_GROUP_NUM, CURTAIN_GROUP_NUM].includes(roomId);
  switch (traitsOf(apperanceType).tab) {
    case 'light': return isWholeHome ? [0] : [0, roomId];
    case 'curtain': return [LIGHT_GROUP_NUM];
    // A switch that can be a sensor has no second unit for it.
    case 'sensor': return DeviceFunctionByPidCidUtil.isSwitchSensorChangePid(pid, cid) ? undefined : [CURTAIN_GROUP_NUM];
    default: return undefined;
  }
}

/** Assigns all new devices to the room, one unit after another. Devices that don't answer are left out. */
export class BatchRooms {
  /** Units without a room yet. */
  ADD_ALL_PENDING_UNITS: DeviceUnitRecord[] = [];
  /** Addresses of devices that have confirmed their room. */
  readonly ADD_CONFIG_DEVICES = new Set<string>();
  /** Devices that were sent their room, by address: they get a name. */
  readonly ADD_ALL_DEVICES_NAME = new Map<string, DeviceUnitRecord>();
  /** Addresses that came into the mesh with this batch. */
  private readonly joined = new Set<string>();
  /** Names of devices that have not confirmed their room yet, by address. Some never will. */
  private readonly awaited = new Map<string, string>();
  /** By `unitKey`: how often the unit was sent its room. */
  private readonly sends = new Map<string, number>();
  private readonly leftOut = new Map<string, DeviceUnitRecord>();

  /** `stepped` is called after each progress, `waiting` when a device doesn't answer. */
  constructor(private readonly page: HubPage, private readonly stepped: () => void, private readonly waiting: () => void) {}

  clear(): void {
    this.page.cancel('roomAnswer');
    this.ADD_ALL_PENDING_UNITS = [];
    this.ADD_CONFIG_DEVICES.clear();
    this.ADD_ALL_DEVICES_NAME.clear();
    this.joined.clear();
    this.awaited.clear();
    this.sends.clear();
    this.leftOut.clear();
  }

  /** Call this when a device has joined the mesh, or was refused. */
  added(btAddr: string): void {
    if (!isAddingAll() || !btAddr) return;
    this.joined.add(btAddr);
    if (this.ADD_CONFIG_DEVICES.has(btAddr)) return;
    this.awaited.set(btAddr, btAddr);
    this.count();
  }

  /** Call this with every list of the mesh's devices. */
  take(units: readonly DeviceUnitRecord[]): void {
    if (!isAddingAll()) return;
    const records = cachedCloudUnits()?.ofDevice;
    // An older unit may just not have reported its groups yet. The cloud knows them.
    const isNew = ({ controlId, index }: DeviceUnitRecord) => {
      const record = recordOfUnit(records?.get(controlId), index);
      return record?.visible !== false && (this.joined.has(controlId) || (!!records && !record?.group?.length));
    };
    // The answer may have been lost on its way.
    for (const unit of units) if (unit.group.length && this.sends.has(keyOfUnit(unit))) this.placed(unit);
    this.ADD_ALL_PENDING_UNITS = units.filter(unit =>
      !unit.group.length && !this.leftOut.has(keyOfUnit(unit)) && groupsInRoom(unit, AppGlobals.ADD_ALL_ROOM_ID) && isNew(unit));
    for (const { controlId } of units) this.awaited.delete(controlId);
    for (const { controlId, name } of this.ADD_ALL_PENDING_UNITS) this.awaited.set(controlId, name);
    // A device that was asked a moment ago still has time to answer.
    if (!this.page.isPending('roomAnswer')) this.changeDeviceRoom();
    else this.count();
  }

  /** Call this when a device reports its groups. */
  answered({ status, deviceBean }: BridgeEvents['onGroupStatus']): void {
    if (!isAddingAll() || status !== 0 || !deviceBean) return;
    const { btAddrStr, unitInfoList } = deviceBean;
    const found = this.ADD_ALL_PENDING_UNITS.filter(({ controlId, index }) => controlId === btAddrStr && unitInfoList[index]?.groupList.length);
    if (!found.length) return;
    for (const unit of found) this.placed(unit);
    this.ADD_ALL_PENDING_UNITS = this.ADD_ALL_PENDING_UNITS.filter(unit => !found.includes(unit));
    this.changeDeviceRoom();
    this.stepped();
  }

  /** True if every device of this batch has confirmed its room. */
  get isComplete(): boolean {
    return this.ADD_CONFIG_DEVICES.size > 0 && !this.missed().size;
  }

  /** Devices to be named, and the names of those that got no room. */
  result(): { placed: DeviceUnitRecord[]; missed: string[] } {
    const placed = [...this.ADD_CONFIG_DEVICES].flatMap(btAddr => this.ADD_ALL_DEVICES_NAME.get(btAddr) ?? []);
    return { placed, missed: [...this.missed().values()] };
  }

  private missed(): Map<string, string> {
    const units = [...this.leftOut.values(), ...this.ADD_ALL_PENDING_UNITS];
    return new Map([...this.awaited, ...units.map(({ controlId, name }) => [controlId, name.replace(/#\d+$/, '')] as const)]);
  }

  private placed(unit: DeviceUnitRecord): void {
    this.leftOut.delete(keyOfUnit(unit));
    this.ADD_CONFIG_DEVICES.add(unit.controlId);
    this.awaited.delete(unit.controlId);
  }

  /** Sends the next unit its room. */
  changeDeviceRoom(): void {
    this.page.cancel('roomAnswer');
    this.count();
    const unit = this.ADD_ALL_PENDING_UNITS[0];
    const groups = unit && groupsInRoom(unit, AppGlobals.ADD_ALL_ROOM_ID);
    if (!groups) return;
    const key = keyOfUnit(unit);
    this.sends.set(key, (this.sends.get(key) ?? 0) + 1);
    if (!this.ADD_ALL_DEVICES_NAME.has(unit.controlId)) this.ADD_ALL_DEVICES_NAME.set(unit.controlId, unit);
    this.page.after('roomAnswer', ANSWER_MS, () => this.silent(unit));
    this.stepped();
    addDeviceGroups(unit.controlId, unit.index, groups);
  }

  private silent(unit: DeviceUnitRecord): void {
    const key = keyOfUnit(unit);
    if (this.sends.get(key)! >= MOST_SENDS) {
      this.leftOut.set(key, unit);
      this.ADD_ALL_PENDING_UNITS = this.ADD_ALL_PENDING_UNITS.filter(other => keyOfUnit(other) !== key);
    }
    this.waiting();
    // The new list starts the next unit, or the same one again.
    getAllDevices('Page1');
  }

  private count(): void {
    const devices = new Set([...this.ADD_CONFIG_DEVICES, ...this.missed().keys()]);
    this.page.setState({ configNum: this.ADD_CONFIG_DEVICES.size, allConfigNum: devices.size });
  }
}
