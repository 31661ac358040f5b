import { MusicControlerUtil } from '../../../commands/MusicControlerUtil';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { ask } from '../../../mesh/control/ask';
import { senderAddress } from '../../../mesh/control/sender';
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
/** By then, the controller has answered all earlier requests. */
const ANSWER_MS = 5000;

/** Plays music, and leads to the scenes that go with it. */
export class MusicControllerSetting extends Screen<{ percent?: number }, Params> {
  /** The volume; undefined until the controller has reported it or the user has set it. */
  state: { percent?: number } = {};
  readonly btAddr = this.params.controlId;
  readonly unit = { controlId: this.btAddr, index: this.params.item.index, group: [] };

  protected override mounted(): void {
    this.closeWithDevice(this.btAddr);
    // The controller has accepted a volume from another phone, and a step from the old one could be much too loud.
    this.on('music_volume', reply => {
      if (senderAddress(reply) === this.btAddr && musicVolume.verdict(reply.data) && !this.isPending('set here')) void this.load();
    });
    void this.load();
  }

  private async load(): Promise<void> {
    const reported = await ask(this.btAddr, musicVolume);
    // A late answer must not undo what the user has set meanwhile.
    if (this.isPending('set here')) return;
    if (reported) this.setState({ percent: BleUtil.qxLevel2Percent(reported.level) });
    else this.after('reading', RETRY_MS, () => void this.load());
  }

  play(isOn: boolean): void {
    if (MeshUtil.requireReachable(this.btAddr)) MusicControlerUtil.setMusicPlayStatus(this.btAddr, isOn);
  }

  setVolume(percent: number): void {
    if (!MeshUtil.requireReachable(this.btAddr)) return;
    MusicControlerUtil.setVolume(this.btAddr, percent);
    // Another phone may have set the volume right after this one.
    this.after('set here', ANSWER_MS, () => void this.load());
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
