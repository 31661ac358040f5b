import { bindingMac, climateGateway } from '../../commands/climateGateway';
import { hasGateway } from '../../core/conditions';
import type { AirBinding, AirBinding2 } from '../../core/types/gateway';

/** The air units behind the home gateway that a panel drove are shown by themselves again. */
export function unbindPanel(btAddr: string): void {
  if (!hasGateway()) return;
  const isOther = (entry: AirBinding | AirBinding2) => entry.type !== 'tcMesh' || bindingMac(entry.mac) !== bindingMac(btAddr);
  void climateGateway.bindings.change(entries => entries.filter(isOther));
  void climateGateway.bindings2.change(entries => entries.filter(isOther));
}
