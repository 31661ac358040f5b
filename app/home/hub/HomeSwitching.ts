import { accountRequests } from '../../cloud/account/accountRequests';
import { getLoginAuthority } from '../../cloud/HttpUtil/home';
import { AppGlobals } from '../../core/AppGlobals';
import { isMember, isProvider, isWithoutAccount } from '../../core/conditions';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { MeshRecord } from '../../core/types/cloud';
import { QxBleApi } from '../../mesh/QxBleApi';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { closeHome } from '../roads/leaveAccount';
import { enterMeshes, findHomeGateway, findMeshes } from '../roads/storedHome';
import type { HubPage } from './HubPage';

export interface HomeRef {
  uuid: string;
  name: string;
}

/** From one home to another: nothing of the old one reaches the new. */
export class HomeSwitching {
  /** The home that was chosen last; answers for another come too late. */
  private chosen = '';

  constructor(private readonly page: HubPage) {}

  listen(): void {
    this.page.endWith(QxBleApi.on('switch_home', ({ uuid, netId, pwd, name, netName }) => {
      if (!isWithoutAccount()) this.switchHome({ uuid, name }, [{ homeUid: uuid, meshId: netId, pwd, name: netName, uid: '' }]);
    }));
  }

  /** The page has asked rights and network before. */
  chooseHome(home: HomeRef): void {
    void this.findMeshes(home).then(meshs => meshs && this.switchHome(home, meshs));
    this.page.showModal('connecting');
  }

  /** The home's meshes. Undefined when they cannot be read, or when the person has gone elsewhere meanwhile. */
  async findMeshes({ uuid, name }: HomeRef): Promise<MeshRecord[] | undefined> {
    const before = AppGlobals.UUID;
    this.chosen = uuid;
    AppGlobals.USING_HOME_NAME = name;
    const { error, meshs } = await findMeshes(uuid);
    if (this.chosen !== uuid || AppGlobals.UUID !== before || !this.page.isMounted) return undefined;
    if (!error && meshs?.length) return meshs;
    AppGlobals.USING_HOME_NAME = AppGlobals.USING_NAME;
    if (this.page.state.dialog === 'connecting') {
      this.page.onRequestClose();
      toastShort(error || MessageCatalog.t('toast5'));
    }
    return undefined;
  }

  /** Over Bluetooth into the one mesh, or through the gateways to several. */
  switchHome(home: HomeRef, meshs: MeshRecord[]): void {
    closeHome();
    const { uuid, name } = home;
    Object.assign(AppGlobals, {
      MESH_DEMO: 0, UUID: uuid, USING_NAME: name, USING_HOME_NAME: name, AUTHORITY: isProvider() ? AppGlobals.AUTHORITY : AppGlobals.OTHER,
    } satisfies Partial<typeof AppGlobals>);
    ConfigStore.putValue('homeUid', uuid);
    enterMeshes(uuid, meshs);
    this.page.setState({ useName: name, netName: meshs[0].name });
    void getLoginAuthority();
    void this.readAccount(uuid);
    events.emit('create', HomeChange.SWITCHED);
  }

  /** The account's own kind counts only for providers, and until the role in the home is known. */
  private async readAccount(home: string): Promise<void> {
    const kind = await accountRequests.customerType();
    if (!kind.ok || AppGlobals.UUID !== home) return;
    const customerType = kind.reply;
    ConfigStore.putValue('customer', customerType);
    if (AppGlobals.PROVIDER.includes(customerType) || AppGlobals.AUTHORITY === AppGlobals.OTHER) AppGlobals.AUTHORITY = customerType;
    if (isMember() && (!isProvider() || RemoteUtil.IS_PROVIDER_REMOTE)) void findHomeGateway(home);
    if (RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('ble_modal', 1);
  }
}
