import { devicesByAddress } from '../../core/homeDocuments';
import type { DeviceRecord } from '../../core/types/cloud';
import { unitsNow } from './units';

/** From its record if the device has no power or is asleep. */
export const productOf = (btAddr: string): Pick<DeviceRecord, 'pid' | 'cid'> => unitsNow().device(btAddr) ?? devicesByAddress()[btAddr] ?? { pid: 0, cid: 0 };
