import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonDeviceTarget } from '../../core/types/vendor';
import { isWelmora } from './DeviceFunctionByPidCidUtil/fixedProducts';
import { productOf } from './productOf';

/** The music lamp appears as one light, but has two units, which scenes, keys and sensors address together. Without `pid`, the lamp is looked up by its address. */
export function wholeUnit({ controlId, index, pid, cid = 0 }: Pick<ButtonDeviceTarget, 'controlId' | 'index' | 'pid' | 'cid'>): number {
  const product = pid === undefined ? productOf(String(controlId)) : { pid, cid };
  return isWelmora(product.pid, product.cid) ? AppGlobals.UNIT_MASK_ALL : index;
}
