import { downloadFirmware } from '../../../commands/firmware/OtaUtil';
import { refuse } from '../../../core/guards';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { LinkMethod } from './LinkMethod';
import { MeshMethod } from './MeshMethod';
import type { Runner, UpgradeMethod } from './UpgradeMethod';

/** The phone downloads the whole image before it contacts a device. */
export class DownloadMethod implements UpgradeMethod {
  private link?: LinkMethod;

  constructor(private readonly runner: Runner) {}

  start(): void {
    if (RemoteUtil.SET_DATA_TRANSMIT_BY_BLE) void this.download();
    else refuse('remote_control_tips3');
  }

  private async download(): Promise<void> {
    const { runner } = this;
    const { pid = 0, cid = 0, isMcu } = runner.params;
    PingUtil.IS_POWER_OTA = true;
    runner.progress(0);
    const file = await downloadFirmware(runner.params);
    if (!runner.isMounted) return;
    if (!file) return runner.fail();
    // The mesh reaches neither sleeping devices nor controllers behind a device's Bluetooth module.
    const needsLink = isMcu || DeviceFunctionByPidCidUtil.isPower(pid, cid);
    if (!needsLink) return new MeshMethod(runner).start(file);
    this.link = new LinkMethod(runner, file.image);
    this.link.start();
  }

  /** An upgrade over the mesh is continued by the bridge. */
  leave(): void {
    this.link?.leave();
  }
}
