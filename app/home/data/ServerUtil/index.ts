import { devicesByAddress } from '../../../core/homeDocuments';
import type { DeviceRecord } from '../../../core/types/cloud';
import { loadHome } from '../loadHome';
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
    return devicesByAddress();
  },

  ...lists,
  ...unitGroups,
  ...airSystems,
  ...deviceFirmware,
  ...emptyGroups,
  ...rhythm,
  ...meshes,
  ...homes,
  ...gateways,

  // Aliases: fixed names of functions that are called otherwise in this app.
  initHomeDevice: lists.loadHomeDevices,
  initHomeDeviceUnit: () => loadHome('homeDeviceUnit'),
  initHomeDeviceUnitGroups: unitGroups.loadHomeUnits,
  initLoadByPellam: unitGroups.moveOldSwitches,
  initHomeGroup: lists.loadHomeGroups,
  initHomeRhythm: lists.loadHomeRhythms,
  initHomeScene: lists.loadHomeScenes,
  initHomeAirSystem: airSystems.loadHomeAirSystems,
  initProviderHomes: homes.showNetworks,
};
