import { readHome } from '../../../cloud/sync/homeCache';
import { QuickSceneUtil } from '../../../cloud/sync/QuickSceneUtil';
import { VisiterDataUtil } from '../../../cloud/sync/VisiterDataUtil';
import { AppIdUtil } from '../../../commands/AppIdUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ReplySource } from '../../../core/types/vendor';
import { MeshUtil } from '../../../mesh/MeshUtil';
import { isVisitor } from './conditions';
import type { HubState, LoadFaultRecord } from './HubPage';

/** A device that goes on reporting is shown no more than so often. */
const MOST_ALERTS = 4;

/** Devices that have reported a short circuit or an overload to one tab. */
export class LoadFaults {
  readonly records: LoadFaultRecord[] = [];

  /** Counts the report. Answers what to tell the person, if anything. */
  take(reply: ReplySource): Pick<HubState, 'hardName' | 'hardRoomId' | 'hardRoomName'> | undefined {
    const btAddr = MeshUtil.senderAddress(reply);
    const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);
    if (!unit || AppIdUtil.HARD_FAULT_NOT_TIP.includes(unit.appId)) return undefined;
    const { group } = unit;
    if (this.count(btAddr, group) >= MOST_ALERTS) return undefined;

    const hardRoomId = group.find(id => id > 0 && id < AppGlobals.LIGHT_GROUP_NUM) ?? 0;
    const rooms = isVisitor() ? VisiterDataUtil.initRoom() : QuickSceneUtil.initRoom();
    const room = hardRoomId ? rooms.find(({ groupId }) => Number(groupId) === hardRoomId) : undefined;
    const record = readHome('homeDeviceUnitGroups')?.deviceUnits.find(({ bdAddr }) => bdAddr === btAddr);
    return { hardName: record?.name ?? unit.name, hardRoomId, hardRoomName: room?.name ?? MessageCatalog.t('room0') };
  }

  /** Answers how many reports there were before. */
  private count(btAddr: string, group: number[]): number {
    const timeStamp = Math.floor(Date.now() / 1000);
    const record = this.records.find(known => known.btAddr === btAddr);
    if (!record) {
      this.records.push({ btAddr, timeStamp, group, num: 0 });
      return 0;
    }
    Object.assign(record, { timeStamp, group, num: record.num + 1 });
    return record.num;
  }
}
