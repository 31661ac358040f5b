import { isDemo } from '../../core/conditions';
import { events } from '../../core/events';
import type { Screen } from '../../core/Screen';
import { getApperance } from '../../mesh/devices/products';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { completeCatalogue } from '../data/catalogue';

async function discovered({ companyId: cid, productId: pid, btAddr, level, rssi }: BridgeEvents['onDiscoverableDeviceFound']): Promise<void> {
  if (!getApperance(cid, pid)) await completeCatalogue();
  const apperance = getApperance(cid, pid);
  if (apperance) events.emit('scan_data', { apperance, btAddr, cid, pid, level, rssi });
}

/** Reports devices that can be added as `scan_data` events while the page is open. */
export function tellDiscovered(page: Pick<Screen<object>, 'addCleanup'>): void {
  page.addCleanup(QxBleApi.on('onDiscoverableDeviceFound', device => isDemo() || void discovered(device)));
}
