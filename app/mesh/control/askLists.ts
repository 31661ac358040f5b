import { isDemo } from '../../core/conditions';
import { log } from '../../core/log';
import { publishDemoLists } from '../demo/demoLists';
import { QxBleApi } from '../QxBleApi';

/** Requests the device lists. The bridge answers with an event; the demo home's lists are published at once. */
export function getAllDevices(caller: string): void {
  log('MeshUtilgetAllDevices:', caller);
  if (isDemo()) publishDemoLists();
  else QxBleApi.allDevices();
}
