import { AppGlobals } from '../../../core/AppGlobals';
import { fromStored, homeKey } from '../../../core/ConfigStore';
import { readHome } from '../../../core/homeDocuments';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { DeviceUnit } from '../../../core/types/cloud';
import type { UnitState } from '../../../core/types/mesh';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { roomKinds, baseRoom } from '../../../home/lists/roomLists';
import { MeshUtil } from '../../../home/MeshUtil';
import { QxBleApi, type FoundNode } from '../../../mesh/QxBleApi';
import { askWhenReached } from '../../askWhenReached';
import { installedKinds, withRecords } from '../installed';

declare module '../../../core/routes' {
  interface RouteParams {
    FaultDetection: undefined;
  }
}

type Flags = Pick<FoundNode, 'btAddr' | 'linkDownFlag' | 'rebootFlag'>;

export interface Fault extends Flags, Pick<UnitState, 'name' | 'group' | 'pid' | 'cid' | 'apperanceType'> {
  roomName: string;
}

interface State {
  data: readonly Fault[];
  isScan: boolean;
}

const SCAN_MS = 60_000;

const baseRooms = roomKinds.map(baseRoom);

/** Cached, as after a power cut every device of a large home reports a restart. */
const roomNames = fromStored(() => {
  const rooms = readHome('homeGroup')?.groups.filter(({ groupId, groupType }) => groupType !== AppGlobals.GROUP_TYPE_GROUP && !baseRooms.includes(Number(groupId)));
  return new Map(rooms?.map(({ groupId, name }) => [Number(groupId), name]));
});

function roomName(group: readonly number[]): string {
  const names = roomNames(homeKey(AppGlobals.UUID, 'homeGroup'));
  return names.get(group.find(id => names.has(id)) ?? NaN) ?? MessageCatalog.t('room0');
}

/** Visitors have no records of the home, only what the mesh reports. */
function recordOf(btAddr: string): Partial<DeviceUnit> | undefined {
  const records = cachedCloudUnits();
  if (records) return records.ofDevice.get(btAddr)?.[0];
  const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);
  return unit && { name: unit.name, group: unit.group, pid: unit.pid, cid: unit.cid, appearanceType: unit.apperanceType };
}

function faultOf({ btAddr, linkDownFlag, rebootFlag }: Flags): Fault {
  const { name = btAddr, group = [], pid = 0, cid = 0, appearanceType = AppGlobals.LIGHT_TYPE } = recordOf(btAddr) ?? {};
  return { name, btAddr, group, roomName: roomName(group), pid, cid, apperanceType: appearanceType, linkDownFlag, rebootFlag };
}

/** Lists the home's devices that report a restart or a lost connection to the others. */
export class FaultDetection extends Screen<State> {
  state: State = { data: [], isScan: true };

  protected override mounted(): void {
    this.addCleanup(QxBleApi.on('onMeshDeviceFound', nodes => {
      const flagged = nodes.filter(({ linkDownFlag, rebootFlag }) => linkDownFlag || rebootFlag);
      if (flagged.length) withRecords(() => this.add(flagged));
    }));
    this.on('home_device_unit_group', () => this.setState({ data: this.state.data.map(faultOf) }));
    // Devices that are found before the mesh has listed them are not shown.
    askWhenReached(this, () => this.state.isScan && this.scan());
  }

  protected override unmounted(): void {
    QxBleApi.scanMeshDevies(0);
  }

  scan(): void {
    this.setState({ isScan: true });
    QxBleApi.scanMeshDevies(1);
    this.after('scan', SCAN_MS, () => {
      QxBleApi.scanMeshDevies(0);
      this.setState({ isScan: false });
    });
  }

  private add(flagged: readonly Flags[]): void {
    const unlisted = new Set(MeshUtil.initAllDevicesByType(installedKinds).map(({ controlId }) => controlId));
    for (const { btAddr } of this.state.data) unlisted.delete(btAddr);
    const added = flagged.filter(({ btAddr }) => unlisted.delete(btAddr));
    if (added.length) this.setState({ data: [...this.state.data, ...added.map(faultOf)] });
  }
}
