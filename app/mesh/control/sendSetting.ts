import { AppGlobals } from '../../core/AppGlobals';
import { VENDOR_OP_LUMENO } from '../frames/operations';
import { QxBleApi } from '../QxBleApi';
import type { DeviceAddress } from './addressing';

/** On the maker's own operation, whose settings live in unit 0. Answers come back as app events. */
export function sendSetting(address: DeviceAddress, frame: number[]): void {
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, VENDOR_OP_LUMENO, frame);
}
