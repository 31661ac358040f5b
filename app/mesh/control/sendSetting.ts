import { AppGlobals } from '../../core/AppGlobals';
import { VENDOR_OP_LUMENO } from '../frames/operations';
import { QxBleApi } from '../QxBleApi';
import { controlAddress, type DeviceAddress } from './addressing';

/**
 * On the maker's own operation, whose settings live in unit 0. Answers come back as app events.
 * A device that `controlAddress` does not reach is given by its address.
 */
export function sendSetting(device: string | DeviceAddress, frame: number[]): void {
  QxBleApi.vendorSend(Array.isArray(device) ? device : controlAddress(device), AppGlobals.UNIT0, VENDOR_OP_LUMENO, frame);
}
