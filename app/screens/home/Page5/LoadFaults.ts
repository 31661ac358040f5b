import { AppIdUtil } from '../../../commands/AppIdUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { homeKey, readJson } from '../../../core/ConfigStore';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { DeviceUnit } from '../../../core/types/cloud';
import type { VendorReply } from '../../../core/types/vendor';
import { QuickSceneUtil } from '../../../cloud/sync/QuickSceneUtil';
import { VisiterDataUtil } from '../../../cloud/sync/VisiterDataUtil';
import { MeshUtil } from '../../../mesh/MeshUtil';
import type { LoadFaultRecord } from '../hub/HubPage';

export interface LoadFault {
  deviceName: string;
  roomId: number;
  roomName: string;
}

/** A device that goes on reporting is not announced for ever. */
const MOST_ALERTS = 4;

/** Short circuits and overloads that devices have reported since the app started. */
export class LoadFaults {
  readonly records: LoadFaultRecord[] = [];

  /** Notes the report. Answers what the person is to read, or nothing. */
  take(reply: VendorReply): LoadFault | undefined {
    const btAddr = MeshUtil.senderAddress(reply);
    const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);
    if (!btAddr || !unit || AppIdUtil.HARD_FAULT_NOT_TIP.includes(unit.appId)) return undefined;
    if (this.note(btAddr, unit.group) >= MOST_ALERTS) return undefined;

    const roomId = unit.group.find(id => id > 0 && id < AppGlobals.LIGHT_GROUP_NUM) ?? 0;
    const rooms = AppGlobals.AUTHORITY === AppGlobals.VISITER ? VisiterDataUtil.initRoom() : QuickSceneUtil.initRoom();
    const roomName = rooms.find(({ groupId }) => Number(groupId) === roomId && roomId !== 0)?.name ?? MessageCatalog.t('room0');
    const known = readJson<{ deviceUnits: DeviceUnit[] }>(homeKey(AppGlobals.UUID, 'homeDeviceUnitGroups'))?.deviceUnits;
    return { deviceName: known?.find(({ bdAddr }) => bdAddr === btAddr)?.name ?? unit.name, roomId, roomName };
  }

  /** The device's reports before this one. */
  private note(btAddr: string, group: number[]): number {
    const timeStamp = Math.floor(Date.now() / 1000);
    const record = this.records.find(known => known.btAddr === btAddr);
    if (record) return Object.assign(record, { timeStamp, group, num: record.num + 1 }).num;
    this.records.push({ btAddr, timeStamp, group, num: 0 });
    return 0;
  }
}
