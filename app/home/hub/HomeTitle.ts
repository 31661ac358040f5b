import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { MessageCatalog } from '../../core/MessageCatalog';
import { getAllDevices } from '../../mesh/control/askLists';
import { nameMesh } from '../../mesh/transport/join';
import { getHomes } from '../data/ServerUtil/homes';
import { rememberedQuick } from '../lists/QuickSceneUtil/quickList';
import { rememberedScenes } from '../lists/QuickSceneUtil/sceneTiles';
import { hasStoredHome } from '../transports/storedHome';
import type { HubPage, HubState } from './HubPage';

const noTiles: Pick<HubState, 'sceneData' | 'quickData'> = { sceneData: [{ sceneId: -1 }], quickData: [{ btAddr: -1, apperanceType: -1 }] };

/** What the page shows before the first request: the stored home from the phone's cache. */
export function rememberedHome(): Pick<HubState, 'useName' | 'sceneData' | 'quickData'> {
  if (!hasStoredHome() || isDemo()) return { ...noTiles, useName: MessageCatalog.t('page1_txt1') };
  return { useName: AppGlobals.USING_HOME_NAME, sceneData: rememberedScenes(), quickData: rememberedQuick() };
}

/** Which home the page shows. */
export class HomeTitle {
  constructor(private readonly page: HubPage) {}

  listen(): void {
    const { page } = this;
    page.on('home_data', data => page.setState({ data }));
    page.on('home_list', () => this.takeFromAccount());
    page.on('sync_server_data', () => this.takeFromAccount());
    page.on('update_mesh_name', useName => page.setState({ useName }));
    page.on('delete_home', () => hasStoredHome() || page.setState(noTiles));
    page.on('setLanguage', () => {
      if (isDemo()) page.setState({ useName: AppGlobals.DEMO_NET_NAME });
      else page.showShortcuts();
    });
  }

  /** Replaces the tiles of the previous home by those that the phone has stored for the next one, if any. */
  clear(): void {
    const { sceneData, quickData } = rememberedHome();
    this.page.setState({ sceneData, quickData, isJoinMesh: false });
  }

  showNoHome(): void {
    this.page.setState({ ...noTiles, isJoinMesh: false, useName: MessageCatalog.t('page1_txt1') });
  }

  showDemo(): void {
    getAllDevices('Page1');
    this.show();
  }

  show(): void {
    if (isDemo()) this.page.setState({ useName: AppGlobals.DEMO_NET_NAME, isJoinMesh: true });
    else if (isUnset(ConfigStore.getValue('using'))) return this.showNoHome();
    else this.takeFromAccount();
    this.page.showScenes();
  }

  /** Takes the home's name and the password of its current mesh from the account's list of homes. */
  takeFromAccount(): void {
    if (isDemo()) return;
    if (isVisitor()) return this.page.setState({ useName: AppGlobals.USING_NAME });
    const home = AppGlobals.HOME_LIST.find(({ uuid }) => uuid === ConfigStore.getValue('homeUid'));
    if (home) {
      const { name, homes } = home;
      this.page.setState(homes.length ? { useName: name, netName: name } : { useName: name });
      if (homes.length) AppGlobals.USING_NAME = name;
      const mesh = homes.find(({ meshId }) => String(meshId) === String(AppGlobals.MESH_ID));
      if (mesh) nameMesh(mesh.meshId, mesh.password);
    }
    void getHomes();
  }
}
