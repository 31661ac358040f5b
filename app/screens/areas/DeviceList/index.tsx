import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { hasTile, type DeviceKind } from '../../../core/deviceKinds';
import type { RoomRef } from '../../../core/events';
import { requireMesh } from '../../../core/guards';
import { readHome } from '../../../core/homeDocuments';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { loadHome } from '../../../home/data/loadHome';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { NO_ROOM } from '../../lights/RoomDevice/place';
import { LoadFailed } from '../../LoadFailed';
import { areaRooms } from './areaRooms';

interface Params {
  meshUid: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    DeviceList: Params;
  }
}

const isShown = (kind: DeviceKind): boolean => hasTile(kind) && kind !== AppGlobals.SWITCH_TYPE;

interface State {
  /** Undefined until they are known. */
  rooms?: readonly RoomRef[];
  hasLoadFailed: boolean;
}

/** The devices of one area, by their rooms. */
export class DeviceList extends Screen<State, Params> {
  state: State = { hasLoadFailed: false };

  protected override mounted(): void {
    for (const change of ['home_group', 'home_device', 'home_device_unit_group'] as const) this.on(change, () => this.show());
    void this.load();
  }

  async load(): Promise<void> {
    this.setState({ hasLoadFailed: false });
    await Promise.all([
      readHome('homeGroup') ?? loadHome('homeGroup'),
      readHome('homeDeviceUnitGroups') ?? ServerUtil.loadHomeUnits(),
    ]);
    this.show();
    this.setState({ hasLoadFailed: !this.state.rooms });
  }

  /** Devices may have been moved to another room on a room's page. */
  protected override focused(): void {
    this.show();
  }

  private show(): void {
    const groups = readHome('homeGroup')?.groups;
    const records = readHome('homeDeviceUnitGroups')?.deviceUnits;
    if (!groups || !records) return;
    const own = new Set(ServerUtil.getMeshDevicesByMeshUid(this.params.meshUid).map(({ bdAddr }) => bdAddr));
    const units = records.filter(({ bdAddr, visible, appearanceType }) => visible && own.has(bdAddr) && isShown(appearanceType));
    this.setState({ rooms: areaRooms(units, groups, { groupId: NO_ROOM, name: MessageCatalog.t('devices_no_rooms') }) });
  }

  open({ groupId: roomId, name }: RoomRef): void {
    if (requireMesh()) this.navigation.navigate('RoomDevice', { roomId, name, meshUid: this.params.meshUid });
  }
}

function DeviceListView({ screen: page, state: { rooms, hasLoadFailed } }: ViewProps<DeviceList>) {
  return (
    <Page title={MessageCatalog.t('device_list')}>
      <LongSection
        items={rooms ?? []} keyOf={({ groupId }) => String(groupId)}
        empty={rooms ? <EmptyState /> : hasLoadFailed ? <LoadFailed onRetry={() => void page.load()} /> : <WaitingRows />}
        renderRow={room => <ListRow title={room.name} onPress={() => page.open(room)} />}
      />
    </Page>
  );
}

export default screen(DeviceList, DeviceListView);
