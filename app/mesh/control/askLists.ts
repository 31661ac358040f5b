import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { publishDemoLists } from '../demo/demoLists';
import { QxBleApi } from '../QxBleApi';

/** Asks for the device lists anew. The bridge answers with an event; the demo home's lists go out at once. */
export function getAllDevices(caller: string): void {
  log('MeshUtilgetAllDevices:', caller);
  if (AppGlobals.MESH_DEMO === 1) publishDemoLists();
  else QxBleApi.allDevices();
}
