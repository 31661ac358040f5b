import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { unitsNow } from '../devices/units';
import { acceptNextReport, SLATS } from '../devices/unitStates';
import { VENDOR_CURTAIN_CHANGE_DIR, VENDOR_CURTAIN_STOP } from '../frames/operations';
import { QxBleApi } from '../QxBleApi';
import { areGiven, controlAddress, whole } from './addressing';

/** The motor moves the slats too, so both stop. */
function heedStop(btAddr: string, index: number): void {
  acceptNextReport(btAddr, index);
  acceptNextReport(btAddr, SLATS);
}

export function curtainStop(btAddr: string): void {
  log('MeshUtilcurtainStop:', btAddr);
  QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, VENDOR_CURTAIN_STOP, []);
  heedStop(btAddr, AppGlobals.UNIT0);
}

export function curtainGroupStop(groupId: number | string): void {
  log('MeshUtilcurtainGroupStop:', groupId);
  if (!areGiven(groupId)) return;
  QxBleApi.vendorSendGroup(whole(groupId), VENDOR_CURTAIN_STOP, [0]);
  for (const { apperanceType, controlId, index } of unitsNow().group(whole(groupId))) {
    if (apperanceType === AppGlobals.CURTAIN_TYPE) heedStop(controlId, index);
  }
}

export function changeCurtainDir(btAddr: string): void {
  log('MeshUtilchangeCurtainDir:', btAddr);
  QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, VENDOR_CURTAIN_CHANGE_DIR, []);
}
