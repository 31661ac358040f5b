import { events } from '../core/events';
import type { Screen } from '../core/Screen';
import { QxBleApi } from '../mesh/QxBleApi';
import { MeshState } from '../mesh/QxBleApi/meshState';

/** Calls `step` whenever the phone has reached the home, and after changes to the list of its devices. Returns a function that ends this. */
export function onReached(step: () => void): () => void {
  // No list of devices follows if their number is unchanged: through a gateway, or after a short loss of the Bluetooth link.
  const endings = [
    events.on('mesh_status', status => status === 1 && step()),
    QxBleApi.on('onMeshStatus', status => status === MeshState.JOINED && step()),
    events.on('devices_change', change => change === 1 && step()),
  ];
  return () => endings.forEach(end => end());
}

/** Calls `ask` now, and again once the phone has reached the home, as pages may open before that. */
export function askWhenReached(page: Pick<Screen<object>, 'addCleanup'>, ask: () => void): void {
  page.addCleanup(onReached(ask));
  ask();
}
