import { changeEntries, homeKitDevices, readSceneEntry } from '../../../commands/homeKitDevices';
import { stillHere } from '../../../core/conditions';
import { awaited, toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';

interface State {
  /** The list as the gateway has reported it; undefined until then. */
  told?: readonly string[];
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
    const told = await awaited(homeKitDevices.read());
    if (told) this.setState({ told, devices: told.filter(entry => !isScene(entry)), scenes: told.filter(isScene) });
  }

  chooseDevices(): void {
    const { told, devices: data } = this.state;
    if (!told) return void refuse('sync_device_txt1');
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('SyncDevice', { data, callback: devices => this.setState({ devices }) });
  }

  chooseScenes(): void {
    const { told, scenes: data } = this.state;
    if (!told) return void refuse('sync_device_txt1');
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('SyncScene', { data, callback: scenes => this.setState({ scenes }) });
  }

  async done(): Promise<void> {
    const { told, devices, scenes } = this.state;
    if (!told) return void refuse('sync_device_txt1');
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.setState({ isBusy: true });
    const isHere = stillHere();
    const kept = await homeKitDevices.change(now => changeEntries(now, told, [...devices, ...scenes]));
    this.setState({ isBusy: false });
    if (!isHere()) return;
    toastShort(MessageCatalog.t(kept ? 'toast28' : 'toast29'));
    if (kept) this.navigation.goBack();
  }
}
