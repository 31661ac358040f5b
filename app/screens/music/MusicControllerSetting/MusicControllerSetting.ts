import { MusicControlerUtil } from '../../../commands/MusicControlerUtil';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { ask } from '../../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { musicVolume } from '../../../mesh/frames/music';

interface Params {
  controlId: string;
  item: { index: number; name: string; pid: number; cid: number };
}

declare module '../../../core/routes' {
  interface RouteParams {
    MusicControllerSetting: Params;
  }
}

const RETRY_MS = 1000;

/** Plays music, and leads to the scenes that go with it. */
export class MusicControllerSetting extends Screen<{ percent?: number }, Params> {
  /** The volume; undefined until the controller has reported it or the user has set it. */
  state: { percent?: number } = {};
  readonly btAddr = this.params.controlId;
  readonly unit = { controlId: this.btAddr, index: this.params.item.index, group: [] };

  protected override mounted(): void {
    this.closeWithDevice(this.btAddr);
    void this.load();
  }

  private async load(): Promise<void> {
    const reported = await ask(this.btAddr, musicVolume);
    if (this.state.percent !== undefined) return;
    if (reported) this.setState({ percent: BleUtil.qxLevel2Percent(reported.level) });
    else this.after('reading', RETRY_MS, () => void this.load());
  }

  play(isOn: boolean): void {
    if (MeshUtil.requireReachable(this.btAddr)) MusicControlerUtil.setMusicPlayStatus(this.btAddr, isOn);
  }

  setVolume(percent: number): void {
    if (!MeshUtil.requireReachable(this.btAddr)) return;
    MusicControlerUtil.setVolume(this.btAddr, percent);
    this.setState({ percent });
  }

  openScenes(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    const { pid, cid } = this.params.item;
    const controller = { btAddr: this.btAddr, pid, cid };
    if (DeviceFunctionByPidCidUtil.isLumenoMusicControlerNew(pid, cid)) this.navigation.navigate('MusicControllerMusicSetting', controller);
    else this.navigation.navigate('MusicControllerSettingScene', { ...controller, name: '' });
  }
}
