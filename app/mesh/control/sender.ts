import { AppGlobals } from '../../core/AppGlobals';
import type { ReplySource } from '../../core/types/vendor';
import { BleUtil } from '../BleUtil';
import { getBtAddr } from '../devices/lookups';

/** The sender's Bluetooth address; empty if the mesh has no device with that virtual address. */
export function senderAddress({ addr, srcType }: ReplySource): string {
  if (srcType !== AppGlobals.SOURCE_ADDRESS_PUBLIC) return getBtAddr(addr.slice(0, 4));
  return addr.length < 6 ? '' : BleUtil.byte2HexStrInv(addr, 0, 6);
}

/** Some gateways report their network, and some phones a battery level, without a sender address. */
export const mayBeFrom = (reply: ReplySource, btAddr: string): boolean => reply.addr.every(byte => byte === 0) || senderAddress(reply) === btAddr;
