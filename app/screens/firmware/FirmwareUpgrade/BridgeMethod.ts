import { bridgeUpgrades } from '../../../home/data/newerFirmware';
import { MeshUtil } from '../../../home/MeshUtil';
import { ownFirmware } from '../ownFirmware';
import type { Runner, UpgradeMethod } from './UpgradeMethod';

/** A bridge downloads the firmware of its network module itself, and never reports the result. */
export class BridgeMethod implements UpgradeMethod {
  constructor(private readonly runner: Runner) {}

  start(): void {
    const { btAddr, uri } = this.runner.params;
    if (!MeshUtil.requireReachable(btAddr)) return;
    MeshUtil.updateBridge(btAddr, uri);
    this.runner.progress(0);
    this.runner.notice('bridge_upgrade_tips1');
  }
}

/** After an upgrade over the mesh, a bridge also gets the newest firmware for its network module. */
export async function renewBridge({ params: { btAddr, pid, cid } }: Pick<Runner, 'params'>): Promise<void> {
  if (ownFirmware(pid, cid) !== 'bridge') return;
  const [newer] = (await bridgeUpgrades()) ?? [];
  if (newer) MeshUtil.updateBridge(btAddr, newer.uri);
}
