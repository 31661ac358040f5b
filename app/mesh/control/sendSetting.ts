import { AppGlobals } from '../../core/AppGlobals';
import { VENDOR_OP_LUMENO } from '../frames/operations';
import { QxBleApi } from '../QxBleApi';
import { controlAddress, type DeviceAddress } from './addressing';

/**
 * Uses the maker's vendor operation, whose settings belong to unit 0. Answers arrive as app events.
 * Pass the raw address of a device that `controlAddress` can't resolve.
 */
export function sendSetting(device: string | DeviceAddress, frame: number[]): void {
  QxBleApi.vendorSend(Array.isArray(device) ? device : controlAddress(device), AppGlobals.UNIT0, VENDOR_OP_LUMENO, frame);
}
