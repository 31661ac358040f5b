import { bridgeUpgrades } from '../../../home/data/newerFirmware';
import { MeshUtil } from '../../../home/MeshUtil';
import { ownFirmware } from '../ownFirmware';
import type { Road, Runner } from './Road';

/** A bridge fetches the firmware of its network module by itself, and never tells how that went. */
export class BridgeRoad implements Road {
  constructor(private readonly runner: Runner) {}

  start(): void {
    const { btAddr, uri } = this.runner.params;
    if (!MeshUtil.isReachable(btAddr)) return;
    MeshUtil.updateBridge(btAddr, uri);
    this.runner.progress(0);
    this.runner.notice('bridge_upgrade_tips1');
  }
}

/** Follows an upgrade over the mesh: the network module of a bridge keeps up with the rest of it. */
export async function renewBridge({ params: { btAddr, pid, cid } }: Pick<Runner, 'params'>): Promise<void> {
  if (ownFirmware(pid, cid) !== 'bridge') return;
  const [newer] = (await bridgeUpgrades()) ?? [];
  if (newer) MeshUtil.updateBridge(btAddr, newer.uri);
}
