import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isAddingAll, isBusyWith } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { LoadingKind } from '../../core/LoadingKind';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { groupNames } from '../lists/groupsAndRooms';
import type { HomeTitle } from './HomeTitle';
import type { HubPage } from './HubPage';

const { NONE, JOIN } = LoadingKind;

const QUIET_MS = 1000;
const NAMES_ARE_NEW = 1;

/** Other work ends its overlay itself, and another phone may have caused the report. */
function endJoining(): void {
  if (isBusyWith(NONE, JOIN)) events.emit('loading', NONE);
}

/** Rooms and groups as the mesh has them. */
export class GroupReports {
  constructor(private readonly page: HubPage, private readonly title: HomeTitle) {}

  listen(): void {
    this.page.addCleanup(QxBleApi.on('onGroupStatus', status => isDemo() || this.changed(status)));
    this.page.addCleanup(QxBleApi.on('onGroupManagementStatusChanged', status => {
      const using = ConfigStore.getValue('using');
      if (!isDemo() && status === NAMES_ARE_NEW && !isUnset(using)) QxBleApi.groupNameManagementGet(String(using));
    }));
    this.page.addCleanup(QxBleApi.on('groupNameManagementGet', names => isDemo() || this.named(names)));
  }

  private named(names: string): void {
    const { USING_NET, USING_NAME } = AppGlobals;
    if (USING_NET) this.title.show();
    void groupNames(names, USING_NET, USING_NAME);
    endJoining();
    events.emit('create', HomeChange.GROUPS);
  }

  /** Many units answer one after another: their groups are read when it is quiet. */
  private changed({ status, groupId, deviceBean }: BridgeEvents['onGroupStatus']): void {
    this.page.after('groups', QUIET_MS, () => QxBleApi.allDevicesGroup());
    if (isAddingAll()) return;
    const hasRoom = status === 0 && !!deviceBean?.unitInfoList.length && (groupId & 255) < AppGlobals.SENSOR_GROUP_NUM;
    // A device that was just added has its room now.
    if (hasRoom) AppGlobals.IS_ADD_SINGLE_DEVICE = false;
    endJoining();
  }
}
