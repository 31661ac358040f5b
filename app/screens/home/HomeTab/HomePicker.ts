import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor, isProvider, isWithoutAccount } from '../../../core/conditions';
import { ConfigStore, homeKey, isUnset } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { refuse } from '../../../core/guards';
import { askMissingPermissions } from '../../../core/permissions';
import type { HomeNetItem } from '../../../core/types/home';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { AreaUtil } from '../../../mesh/transport/AreaUtil';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import type { HomeTab } from './HomeTab';

/** The list behind the title: every home of the account, and the networks of the current one. */
export class HomePicker {
  constructor(private readonly page: HomeTab) {}

  open(): void {
    const isLocal = AppGlobals.IS_THEME_IMAGE_LOCAL;
    if (isWithoutAccount()) {
      if (isLocal) refuse('no_login');
      return;
    }
    if (isLocal && AppGlobals.JOIN_MESH === 0) events.emit('search_dnssd', 1);
    // Shows the homes that are already known, as the reply may take long or fail.
    if (!this.page.state.data.length) void ServerUtil.getHomes();
    void HttpUtil.getHomeList();
    this.page.showModal('homes');
  }

  isCurrent({ isHome, uuid, netId }: HomeNetItem): boolean {
    if (AppGlobals.JOIN_MESH !== 1 || isDemo()) return false;
    const isCurrentHome = AppGlobals.IS_THEME_IMAGE_LOCAL && isHome && uuid === ConfigStore.getValue('homeUid');
    return isCurrentHome || String(netId) === ConfigStore.getValue('using');
  }

  choose(row: HomeNetItem): void {
    if (row.name === AppGlobals.DEMO_NET_NAME) {
      this.page.onRequestClose();
      return MeshUtil.saveDemo();
    }
    if (AppGlobals.NETWORK_ERROR === 1 && isUnset(ConfigStore.getValue(homeKey(row.uuid, 'homeGroup')))) return void refuse('authority_tips3');
    if (askMissingPermissions()) return;
    if (RemoteUtil.IS_PROVIDER_REMOTE) return void refuse('toast_tips1');
    if (row.isHome) return this.page.hub.switching.chooseHome(row);
    AreaUtil.switchArea(row.netId, row.pwd, row.name, ServerUtil.getDeviceMeshUid(row.netId), true);
    this.page.setState({ isJoinMesh: false });
    this.page.showModal('connecting');
  }

  /** "Family management". */
  manage(): void {
    if (isWithoutAccount() || isVisitor() || isDemo()) return;
    this.page.onRequestClose();
    if (!isProvider() || isUnset(ConfigStore.getValue('using'))) return this.page.openAway('HomeManagement');
    const { USING_NAME: name, UUID: uuid, HOME_MESH_LIST } = AppGlobals;
    const meshs = HOME_MESH_LIST.map(mesh => ({ ...mesh, meshName: mesh.name, uuid, name }));
    this.page.openAway('HomeDetails', { name, meshs, uuid });
  }
}
