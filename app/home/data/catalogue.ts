import { getCidPidInfo, initDevicesFunction } from '../../cloud/HttpUtil/catalogue';
import { AppGlobals } from '../../core/AppGlobals';
import { getAllDevices } from '../../mesh/control/askLists';

const LOOK_AGAIN_MS = 60_000;
let nextLook = 0;
let look = Promise.resolve();

/**
 * For a product that the catalogue does not list: it may have come to it since. It comes whole, so one download
 * answers for all that are missing. Anybody can advertise any number: one look a minute is enough.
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
  if (await getCidPidInfo()) getAllDevices('completeCatalogue');
  else nextLook = 0;
}

/** Over a slow network the devices may be listed before it is known what their firmware can do. Answers whether it is known now. */
export async function loadFeatures(): Promise<boolean> {
  const isKnown = await initDevicesFunction();
  if (isKnown && AppGlobals.ALL_DEVICES.length) getAllDevices('loadFeatures');
  return isKnown;
}
