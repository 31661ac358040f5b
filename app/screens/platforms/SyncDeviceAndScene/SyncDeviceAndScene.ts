import { changeEntries, homeKitDevices, readSceneEntry } from '../../../commands/homeKitDevices';
import { sameMeshCheck } from '../../../core/conditions';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';

interface State {
  /** The list as the gateway has reported it; undefined until then. */
  all?: readonly string[];
  devices: readonly string[];
  scenes: readonly string[];
  isBusy: boolean;
}

const isScene = (entry: string): boolean => readSceneEntry(entry) !== undefined;

/** What the home gateway shows in HomeKit. */
export class SyncDeviceAndScene extends Screen<State> {
  state: State = { devices: [], scenes: [], isBusy: false };

  protected override mounted(): void {
    void this.load();
  }

  private async load(): Promise<void> {
    const all = await withProgress(homeKitDevices.read());
    if (all) this.setState({ all, devices: all.filter(entry => !isScene(entry)), scenes: all.filter(isScene) });
  }

  chooseDevices(): void {
    const { all, devices: data } = this.state;
    if (!all) return void refuse('sync_device_txt1');
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('SyncDevice', { data, callback: devices => this.setState({ devices }) });
  }

  chooseScenes(): void {
    const { all, scenes: data } = this.state;
    if (!all) return void refuse('sync_device_txt1');
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('SyncScene', { data, callback: scenes => this.setState({ scenes }) });
  }

  async done(): Promise<void> {
    const { all, devices, scenes } = this.state;
    if (!all) return void refuse('sync_device_txt1');
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.setState({ isBusy: true });
    const isSameMesh = sameMeshCheck();
    const kept = await homeKitDevices.change(now => changeEntries(now, all, [...devices, ...scenes]));
    this.setState({ isBusy: false });
    if (!isSameMesh()) return;
    toastShort(MessageCatalog.t(kept ? 'toast28' : 'toast29'));
    if (kept) this.navigation.goBack();
  }
}
