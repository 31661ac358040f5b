import { AppGlobals } from '../../core/AppGlobals';
import { isWithoutAccount } from '../../core/conditions';
import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { MeshRecord } from '../../core/types/cloud';
import { QxBleApi } from '../../mesh/QxBleApi';
import { changeHome, type HomeRef } from '../transports/changeHome';
import { enterMeshes, findMeshes } from '../transports/storedHome';
import type { HubPage } from './HubPage';

/** From one home to another: nothing of the old one reaches the new. */
export class HomeSwitching {
  /** The home that was chosen last; answers for another come too late. */
  private chosen = '';

  constructor(private readonly page: HubPage) {}

  listen(): void {
    this.page.addCleanup(QxBleApi.on('switch_home', ({ uuid, netId, pwd, name, netName }) => {
      if (!isWithoutAccount()) this.switchHome({ uuid, name }, [{ homeUid: uuid, meshId: netId, pwd, name: netName, uid: '' }]);
    }));
  }

  /** Call this after the page has checked permissions and network. */
  chooseHome(home: HomeRef): void {
    void this.findMeshes(home).then(meshs => meshs && this.switchHome(home, meshs));
    this.page.showModal('connecting');
  }

  /** The home's meshes. Undefined when they cannot be read, or when the user has gone elsewhere meanwhile. */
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

  /** Joins one mesh over Bluetooth, or several through the gateways. */
  switchHome(home: HomeRef, meshs: MeshRecord[]): void {
    changeHome(home, () => {
      enterMeshes(home.uuid, meshs);
      this.page.setState({ useName: home.name, netName: meshs[0].name });
    });
  }
}
