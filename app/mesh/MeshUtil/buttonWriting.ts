import { AppGlobals } from '../../core/AppGlobals';
import { closingFrame } from '../frames/buttonConfiguration';
import { BTN_FUNC_SET } from '../frames/operations';
import { QxBleApi } from '../QxBleApi';
import type { DeviceAddress } from './addressing';

export const buttonWriting = {
  /** True from the closing frame of a writing until the device's refusal of that frame. */
  IS_BUTTON_SETTING_SEND_FF: false,
};

/** Stores one button's configuration, or one link of a sensor, in the device. */
export function writeButton(address: DeviceAddress, configuration: number[]): void {
  if (!address.length) return;
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, BTN_FUNC_SET, configuration);
  buttonWriting.IS_BUTTON_SETTING_SEND_FF = true;
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, BTN_FUNC_SET, closingFrame());
}
