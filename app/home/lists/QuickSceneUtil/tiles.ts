import { AppGlobals } from '../../../core/AppGlobals';
import { isControlled, kindOfProduct } from '../../../core/deviceKinds';
import { unitKey } from '../../../core/homeDocuments';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { DeviceUnit, GroupRecord } from '../../../core/types/cloud';
import type {
  HomeAirSystem, QuickAddTile, QuickAirTile, QuickGroupTile, QuickUnitTile,
} from '../../../core/types/home';
import type { UnitView } from '../../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { getApperance } from '../../../mesh/devices/products';
import { PingUtil } from '../../../mesh/transport/PingUtil';

/** Creates the home tab's tiles from records and units. */

export const addTile: QuickAddTile = { btAddr: -1, apperanceType: -1 };

export const airTile = (system?: Partial<Pick<HomeAirSystem, 'gatewayIp' | 'ip' | 'port' | 'name' | 'systemType'>>): QuickAirTile => ({
  btAddr: -3,
  apperanceType: -3,
  gatewayIp: system?.gatewayIp ?? system?.ip ?? '',
  port: system?.port ?? '',
  name: system?.name ?? '',
  systemType: system?.systemType ?? '',
});

/** One tile for the conditioning and one for the fresh air of the home, each of the first such system. */
export function airTiles<System extends { systemType: string }>(systems: readonly System[], conditioning: readonly string[]): System[] {
  const first = systems.find(({ systemType }) => conditioning.includes(systemType));
  const freshAir = systems.find(({ systemType }) => systemType === AppGlobals.SYSTEM_NEW_AIR);
  return [first, freshAir].filter(system => system !== undefined);
}

type Member = Pick<UnitView, 'onOff' | 'isHsl' | 'isCtl' | 'isLevel' | 'apperanceType' | 'pid' | 'cid'>;

const hasOwnIcon = ({ pid, cid }: Member): boolean =>
  DeviceFunctionByPidCidUtil.isCurtain1(pid, cid) || DeviceFunctionByPidCidUtil.isDreamCurtain(pid, cid);

/** What a group shows of its members; the last one decides between lamp and curtain, and which curtain. */
export function groupState(members: readonly Member[]): Member {
  const { pid = AppGlobals.CURTAIN2_PID[0], cid = AppGlobals.CURTAIN2_CID[0] } = members.filter(hasOwnIcon).pop() ?? {};
  return {
    onOff: members.some(({ onOff }) => onOff),
    isHsl: members.some(({ isHsl }) => isHsl),
    isCtl: members.some(({ isCtl }) => isCtl),
    isLevel: members.some(({ isLevel }) => isLevel),
    apperanceType: members[members.length - 1]?.apperanceType ?? AppGlobals.LIGHT_TYPE,
    pid, cid,
  };
}

/** The units of each group that is asked for, found in one pass. */
export function membersByGroup(groupIds: Iterable<number>, units: readonly UnitView[]): Map<number, UnitView[]> {
  const members = new Map<number, UnitView[]>([...groupIds].map(id => [id, []]));
  for (const unit of units) for (const id of unit.group) members.get(id)?.push(unit);
  return members;
}

export function groupTiles(groups: readonly GroupRecord[], units: readonly UnitView[]): QuickGroupTile[] {
  const pinned = groups.filter(({ quick }) => quick).map(group => ({ ...group, groupId: Number(group.groupId) }));
  const members = membersByGroup(pinned.map(({ groupId }) => groupId), units.filter(({ apperanceType }) => isControlled(apperanceType)));
  const isBase = (groupId: number) => groupId === 0 || groupId === AppGlobals.LIGHT_GROUP_NUM;
  return pinned.map(({ groupId, name }): QuickGroupTile => {
    const own = members.get(groupId) ?? [];
    return {
      quickId: groupId, name: isBase(groupId) ? MessageCatalog.t('room0') : name, ...groupState(own),
      level: 0, appId: 0, rssi: 0, index: 0, isGroup: true, sort: 1, isLine: !PingUtil.isListFinal() || own.length > 0,
    };
  });
}

export function unitTiles(records: readonly DeviceUnit[], units: readonly UnitView[]): QuickUnitTile[] {
  const pinned = records.filter(({ quick }) => quick);
  if (!pinned.length) return [];
  const live = new Map(units.map(view => [unitKey({ bdAddr: view.controlId, unit: view.index }), view]));
  const { isHsl, isTemp, isLevel } = DeviceFunctionByPidCidUtil;
  return pinned.map((record): QuickUnitTile => {
    const { bdAddr, unit, name, appId, pid, cid } = record;
    const view = live.get(unitKey(record));
    const kind = kindOfProduct(getApperance(cid, pid)) ?? '';
    return {
      quickId: bdAddr, index: unit, name, appId, pid, cid,
      apperanceType: isControlled(kind) ? kind : AppGlobals.LIGHT_TYPE,
      onOff: view?.onOff ?? false, isHsl: isHsl(pid, cid), isCtl: isTemp(pid, cid), isLevel: isLevel(pid, cid), isOnOff: true,
      isGroup: false, sort: 1, isLine: !PingUtil.isListFinal() || view !== undefined,
    };
  });
}
