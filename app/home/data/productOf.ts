import type { DeviceRecord } from '../../core/types/cloud';
import { unitsNow } from '../../mesh/devices/units';
import { devicesByAddress } from './ServerUtil/meshes';

/** From its record if the device has no power or is asleep. */
export const productOf = (btAddr: string): Pick<DeviceRecord, 'pid' | 'cid'> => unitsNow().device(btAddr) ?? devicesByAddress()[btAddr] ?? { pid: 0, cid: 0 };
