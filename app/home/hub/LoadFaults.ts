import { AppIdUtil } from '../../commands/AppIdUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isVisitor } from '../../core/conditions';
import { events } from '../../core/events';
import { readHome } from '../../core/homeDocuments';
import { MainTab } from '../../core/mainFrame';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { ReplySource } from '../../core/types/vendor';
import { getCurrentTimeStamp } from '../../mesh/BleUtil/times';
import { senderAddress } from '../../mesh/control/sender';
import { lightRooms } from '../lists/QuickSceneUtil/lightRooms';
import { VisiterDataUtil } from '../lists/VisiterDataUtil';
import type { HubPage, HubState } from './HubPage';

/** Time for the lights tab to open before it receives the fault. */
const HAND_OVER_MS = 100;

/** Maximum number of alerts for a device that keeps reporting a fault. */
const MOST_ALERTS = 4;

/** After this time without a report, a device counts as working again. */
const QUIET_SECONDS = 10;

/** The repeated reports of a device's load fault. */
interface LoadFaultRecord {
  btAddr: string;
  /** Seconds, of the latest report. */
  timeStamp: number;
  /** The unit's rooms and groups. */
  group: number[];
  /** Reports before the latest. */
  num: number;
}

export type LoadFault = Pick<HubState, 'hardName' | 'hardRoomId' | 'hardRoomName'>;

/** Devices that have reported a short circuit or an overload to one tab. */
export class LoadFaults {
  records: readonly LoadFaultRecord[] = [];
  /** The fault that the user was last shown. */
  private told?: LoadFaultRecord;

  /** Another mesh has other devices. */
  readonly forget = () => {
    this.records = [];
    this.told = undefined;
  };

  /** Takes over what another tab has counted. */
  join(records: readonly LoadFaultRecord[]): void {
    const joined = new Set(records.map(({ btAddr }) => btAddr));
    this.records = [...this.records.filter(({ btAddr }) => !joined.has(btAddr)), ...records.map(record => ({ ...record }))];
  }

  /** Devices that have reported within the last seconds. */
  get recent(): readonly LoadFaultRecord[] {
    const since = getCurrentTimeStamp() - QUIET_SECONDS;
    return this.records.filter(({ timeStamp }) => timeStamp >= since);
  }

  /** Removes devices without recent reports. Their next report alerts the user again. */
  forgetQuiet(): void {
    this.records = this.recent;
  }

  /** Counts the report. Returns what to show to the user, if anything. */
  take(reply: ReplySource): LoadFault | undefined {
    const btAddr = senderAddress(reply);
    const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);
    if (!unit || AppIdUtil.HARD_FAULT_NOT_TIP.includes(unit.appId)) return undefined;
    const { group } = unit;
    if (this.count(btAddr, group) >= MOST_ALERTS) return undefined;
    this.told = this.records.find(known => known.btAddr === btAddr);

    const hardRoomId = group.find(id => id > 0 && id < AppGlobals.LIGHT_GROUP_NUM) ?? 0;
    const rooms = isVisitor() ? VisiterDataUtil.initRoom() : lightRooms();
    const room = hardRoomId ? rooms.find(({ groupId }) => Number(groupId) === hardRoomId) : undefined;
    const record = readHome('homeDeviceUnitGroups')?.deviceUnits.find(({ bdAddr }) => bdAddr === btAddr);
    return { hardName: record?.name ?? unit.name, hardRoomId, hardRoomName: room?.name ?? MessageCatalog.t('room0') };
  }

  /** Call this when the user opens the faulty device. Marks it as if it had just reported, however long the dialog was open. */
  keepMark(): void {
    const { told } = this;
    if (told) this.join([{ ...(this.records.find(({ btAddr }) => btAddr === told.btAddr) ?? told), timeStamp: getCurrentTimeStamp() }]);
  }

  /** Leads to the faulty device on the lights tab. */
  follow(page: Pick<HubPage, 'after' | 'isFocused' | 'navigation'>, { hardRoomId: roomId, hardRoomName: roomName }: LoadFault): void {
    this.keepMark();
    // The page of a room, or of an installer's projects, may cover the tabs.
    if (!page.isFocused) page.navigation.navigate('Main');
    events.emit('tab', MainTab.LIGHTS);
    page.after('faultHandOver', HAND_OVER_MS, () => {
      events.emit('hard_fault_info', { roomId, roomName, data: [...this.records] });
      events.emit('custom_tab_bar', MainTab.LIGHTS);
    });
  }

  /** Returns the number of earlier reports. */
  private count(btAddr: string, group: number[]): number {
    const timeStamp = getCurrentTimeStamp();
    const record = this.records.find(known => known.btAddr === btAddr);
    if (!record) {
      this.records = [...this.records, { btAddr, timeStamp, group, num: 0 }];
      return 0;
    }
    Object.assign(record, { timeStamp, group, num: record.num + 1 });
    return record.num;
  }
}
