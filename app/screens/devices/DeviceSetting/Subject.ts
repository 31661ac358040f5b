import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore } from '../../../core/ConfigStore';
import { isDemo, isProvider } from '../../../core/conditions';
import type { Screen } from '../../../core/Screen';
import type { UnitState } from '../../../core/types/mesh';
import { readVersion } from '../../../home/data/newerFirmware';
import { baseRoom, roomKindOf, type RoomKind } from '../../../home/lists/roomLists';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { unitsAt, unitsNow } from '../../../mesh/devices/units';
import { groupNow, together, unitNow } from '../../../mesh/devices/unitStates';
import { LampReadings } from './LampReadings';

export interface DeviceSettingParams {
  /** A unit's address, or a group's id. */
  updateControlId: string | number;
  updateIndex: number;
  updateName: string;
  isUpdateGroup: boolean;
  /** The page that opened this one. */
  tag: string;
  updateMemberCount: number;
  /** "61904 2.4" */
  version: string;
  /** "light" or "curtain". */
  updateApperanceType: string;
  pid: number;
  cid: number;
  /** The page has closed. */
  callback?: () => void;
}

/** A unit by its address, or a group by its id. */
export type Target = { isGroup: false; controlId: string; index: number } | { isGroup: true; controlId: number; index: number };

interface Driver {
  pid: number;
  cid: number;
  maxPower: number;
}

const can = DeviceFunctionByPidCidUtil;
const { LIGHT_TYPE, CURTAIN_TYPE, LIGHT_GROUP_NUM } = AppGlobals;

/** The lamp, curtain or group that is set, as far as it is known. */
export class Subject {
  readonly target: Target;
  readonly kind: RoomKind;
  readonly lamp: LampReadings;

  constructor(private readonly page: Screen<object, DeviceSettingParams>) {
    const { isUpdateGroup, updateControlId, updateIndex, updateApperanceType } = page.params;
    this.target = isUpdateGroup
      ? { isGroup: true, controlId: Number(updateControlId), index: 0 }
      : { isGroup: false, controlId: String(updateControlId), index: updateIndex };
    this.kind = roomKindOf(updateApperanceType);
    this.lamp = new LampReadings(page, this);
  }

  /** The unit, all of a desk lamp, or those of the group. */
  private get units(): readonly UnitState[] {
    const { isGroup, controlId, index } = this.target;
    return isGroup ? unitsNow().group(controlId) : unitsAt(controlId, index);
  }

  /** Of a desk lamp the first. */
  get unit(): UnitState | undefined {
    return this.target.isGroup ? undefined : this.units[0];
  }

  get driver(): Driver {
    const { target, unit, page: { params } } = this;
    if (target.isGroup) return { pid: 0, cid: 0, maxPower: 0 };
    const cid = unit?.cid ?? params.cid;
    const pid = this.lamp.values.get().product?.pid ?? unit?.pid ?? params.pid;
    return { pid, cid, maxPower: can.getMaxPower(pid, cid) };
  }

  get appId(): number {
    return readVersion(this.page.params.version)?.appId ?? this.unit?.appId ?? 0;
  }

  /** Undefined for none. */
  get roomId(): number | undefined {
    const base = baseRoom(this.kind);
    return this.units[0]?.group.find(id => id > base && id < base + LIGHT_GROUP_NUM);
  }

  /** With a theme from the server, what is opened in its room stays there. */
  get canMove(): boolean {
    return AppGlobals.IS_THEME_IMAGE_LOCAL || this.page.params.tag !== 'RoomDevice' || !this.roomId;
  }

  /** What changes with its units: for `useUnits`. */
  readonly standing = () => {
    const { units, unit, target } = this;
    const { onOff } = target.isGroup ? groupNow(target.controlId) : together(units.map(unitNow));
    const isLevel = this.page.params.updateApperanceType !== CURTAIN_TYPE && units.some(one => one.isLevel);
    return { onOff, isLevel, isCtl: units.some(({ isCtl }) => isCtl), pid: unit?.pid, roomId: this.roomId };
  };

  /** What can be set. A theme from the server leaves out what only installers need. */
  get has() {
    const { target: { isGroup, index }, driver: { pid, cid }, page: { params: { tag, updateApperanceType } } } = this;
    const { isLevel, isCtl } = this.standing();
    const isWhole = AppGlobals.IS_THEME_IMAGE_LOCAL;
    const isLight = updateApperanceType === LIGHT_TYPE;
    const isLamp = !isGroup && isLight;
    return {
      onOff: isLight,
      range: !isGroup && isLevel,
      fade: isLevel && !(isWhole && can.isFadeDuration(pid, cid)),
      model: isLamp && can.isLightChangePid(pid, cid),
      wiring: isLamp && isWhole && isProvider() && !can.isLumenoDengdai(pid, cid) && (can.isOnlyCtl(pid, cid) || can.isOnlyLevel(pid, cid)),
      current: isLamp && can.isCurrent(pid, cid),
      powerOn: isLamp && isWhole && !can.isKorrant(pid, cid),
      power: isLamp && isWhole && MeshUtil.getApperance(cid, pid) !== AppGlobals.APPEARANCE_MOTORIZED_SWITCH && ConfigStore.getValue('advancedSettings') === '1',
      rhythm: isCtl,
      keys: !isGroup && isWhole && can.isKestova(pid, cid),
      loads: !isGroup && isWhole && can.isMultipleLoads(pid, cid) && index === 0,
      groups: !isWhole || tag !== 'SearchLightsSetting',
      timer: isWhole && can.isSocket(pid, cid),
      links: isWhole,
      more: !isGroup,
      help: isWhole && isProvider() && !isDemo(),
    };
  }

  /** Some lamps are only kept from becoming too dark. A theme from the server has no row for that. */
  get rangeEnd(): 'min' | 'max' {
    const { pid, cid } = this.driver;
    return AppGlobals.IS_THEME_IMAGE_LOCAL && can.isMinBrightness(pid, cid) ? 'min' : 'max';
  }
}
