import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { findProduct, productKey } from './PidCidCache';

/** What the product catalogue says about a device. */

/** Products for which the catalogue was already requested since the app started. */
const missed = new Set<string>();
let forgetAt = Infinity;

/** Call this after a failed download: once the time is over, missing products cause a request again. */
export function retryMissed(delayMs: number): void {
  forgetAt = Date.now() + delayMs;
}

function miss(pid: number, cid: number): void {
  if (Date.now() >= forgetAt) {
    missed.clear();
    forgetAt = Infinity;
  }
  const key = productKey(pid, cid);
  if (missed.has(key)) return;
  missed.add(key);
  events.emit('catalogue_wanted', 1);
}

/** The product's appearance number; 0 if the catalogue doesn't list it. */
export function getApperance(cid: number, pid: number): number {
  const kind = Number(findProduct(pid, cid)?.deviceType ?? 0);
  if (!kind) miss(pid, cid);
  return kind;
}

export function getFuncSupport(cid: number, pid: number): number[] {
  const product = findProduct(pid, cid);
  if (!product && isUnset(ConfigStore.getValue('apperance'))) miss(pid, cid);
  return product?.functions ?? [];
}

const deviceUnit = (btAddr: string) => AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);

export function getDevicePid(btAddr: string): number {
  return deviceUnit(btAddr)?.pid ?? -1;
}

export function getDeviceCid(btAddr: string): number {
  return deviceUnit(btAddr)?.cid ?? -1;
}

/** The function that the unit last reported. */
export function getFuncId(btAddr: string, unit: number): number {
  return AppGlobals.ALL_DEVICES_UNITS.find(({ controlId, index }) => controlId === btAddr && index === Number(unit))?.functionId ?? 0;
}
