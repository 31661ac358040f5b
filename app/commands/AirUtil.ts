import { AppGlobals } from '../core/AppGlobals';
import { VENDOR_OP_LUMENO } from '../mesh/frames/operations';
import { meshConfigChanged } from '../mesh/frames/settings';
import { QxBleApi } from '../mesh/QxBleApi';

export const AirUtil = {
  /** The home's climate is driven by a panel on the mesh. */
  IS_AIR_HVAC: false,

  /** Tells every device that scenes, rooms or names have changed; panels with a screen then ask for them. */
  changeSceneRoom(): void {
    QxBleApi.vendorSend(AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, VENDOR_OP_LUMENO, meshConfigChanged());
  },
};
