import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { findProduct, productKey } from '../PidCidCache';
import { getCidPidInfo } from '../../cloud/HttpUtil/catalogue';
import { getAllDevices } from './askLists';

/** What the product catalogue says of a device. */

/** Products that the server was asked for in this run. */
const askedFor = new Set<string>();
let isAsking = false;

/** A product that was still missing may have devices on the mesh: they are listed again when it has come. */
async function askFor(pid: number, cid: number): Promise<void> {
  const key = productKey(pid, cid);
  if (askedFor.has(key)) return;
  askedFor.add(key);
  // The catalogue comes whole, so one download answers for all that are missing.
  if (isAsking) return;
  isAsking = true;
  const hasCome = await getCidPidInfo();
  isAsking = false;
  if (hasCome) getAllDevices('getApperance');
}

/** The product's appearance number; 0 while the catalogue does not list it. */
export function getApperance(cid: number, pid: number): number {
  const kind = Number(findProduct(pid, cid)?.deviceType ?? 0);
  if (!kind) void askFor(pid, cid);
  return kind;
}

/** The product's function ids. */
export function getFuncSupport(cid: number, pid: number): number[] {
  const product = findProduct(pid, cid);
  if (!product && isUnset(ConfigStore.getValue('apperance'))) void askFor(pid, cid);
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
