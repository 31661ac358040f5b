import { climateGateway, isBindingOf } from '../../commands/climateGateway';
import { hasGateway } from '../../core/conditions';

/** Releases the air units behind the home gateway that a panel drove, so that lists show them again. */
export function unbindPanel(btAddr: string): void {
  if (!hasGateway()) return;
  void climateGateway.bindings.change(entries => entries.filter(entry => !isBindingOf(btAddr, entry)), { isQuiet: true });
  void climateGateway.bindings2.change(entries => entries.filter(entry => !isBindingOf(btAddr, entry)), { isQuiet: true });
}
