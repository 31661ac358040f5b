import { AppGlobals } from '../../core/AppGlobals';
import { readHome } from '../../core/homeDocuments';
import type { ButtonDeviceTarget } from '../../core/types/vendor';
import { isWelmora } from './DeviceFunctionByPidCidUtil/fixedProducts';
import { unitsNow } from './units';

/** From its record if the device has no power. */
const productAt = (btAddr: string) => unitsNow().device(btAddr) ?? readHome('homeDevice')?.devices.find(({ bdAddr }) => bdAddr === btAddr);

/** The music lamp appears as one light, but has two units, which scenes, keys and sensors address together. Without `pid`, the lamp is looked up by its address. */
export function wholeUnit({ controlId, index, pid, cid }: Pick<ButtonDeviceTarget, 'controlId' | 'index' | 'pid' | 'cid'>): number {
  const product = pid === undefined ? productAt(String(controlId)) : { pid, cid };
  return isWelmora(product?.pid ?? 0, product?.cid ?? 0) ? AppGlobals.UNIT_MASK_ALL : index;
}
