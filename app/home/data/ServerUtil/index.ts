import type { DeviceRecord, DeviceUnit } from '../../../core/types/cloud';
import type { UnitView } from '../../../core/types/mesh';
import * as airSystems from './airSystems';
import * as deviceFirmware from './deviceFirmware';
import * as emptyGroups from './emptyGroups';
import * as gateways from './gateways';
import * as homes from './homes';
import * as lists from './lists';
import * as meshes from './meshes';
import * as rhythm from './rhythm';
import * as unitGroups from './unitGroups';

/** The current home's records: loaded from the cloud into the cache, and looked up there. */
export const ServerUtil = {
  /** The home's devices by address text, as the cache has them. */
  get ALL_HOME_DEVICE(): Readonly<Record<string, DeviceRecord>> {
    return meshes.devicesByAddress();
  },
  /** Units of the area whose devices are being looked at, as the mesh and as the cloud have them. */
  ALL_MESH_DEVICE: [] as UnitView[],
  ALL_MESH_DEVICE_UNIT: [] as DeviceUnit[],

  ...lists,
  ...unitGroups,
  ...airSystems,
  ...deviceFirmware,
  ...emptyGroups,
  ...rhythm,
  ...meshes,
  ...homes,
  ...gateways,
};
