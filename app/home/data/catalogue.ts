import { getCidPidInfo, initDevicesFunction } from '../../cloud/HttpUtil/catalogue';
import { AppGlobals } from '../../core/AppGlobals';
import { getAllDevices } from '../../mesh/control/askLists';
import { retryMissed } from '../../mesh/devices/products';

const LOOK_AGAIN_MS = 60_000;
let nextLook = 0;
let look = Promise.resolve();

/**
 * Loads the product catalogue again if a product is missing, as it may have been added since. One download covers all
 * missing products. Limited to one a minute, as anyone can advertise unknown product numbers.
 */
export function completeCatalogue(): Promise<void> {
  if (Date.now() >= nextLook) {
    nextLook = Date.now() + LOOK_AGAIN_MS;
    look = load();
  }
  return look;
}

/** The mesh may have devices of such a product: they are listed again. */
async function load(): Promise<void> {
  if (await getCidPidInfo()) return getAllDevices('completeCatalogue');
  nextLook = 0;
  retryMissed(LOOK_AGAIN_MS);
}

/** Over a slow network, devices may be listed before the features of their firmware are known. Resolves with whether they are known now. */
export async function loadFeatures(): Promise<boolean> {
  const isKnown = await initDevicesFunction();
  if (isKnown && AppGlobals.ALL_DEVICES.length) getAllDevices('loadFeatures');
  return isKnown;
}
