import { getCidPidInfo } from '../../cloud/HttpUtil/catalogue';
import { getAllDevices } from '../../mesh/control/askLists';

let isUnderWay = false;

/**
 * A product that was missing may have devices on the mesh: they are listed again when the catalogue has
 * come. It comes whole, so one download answers for all that are missing.
 */
export async function completeCatalogue(): Promise<void> {
  if (isUnderWay) return;
  isUnderWay = true;
  const hasCome = await getCidPidInfo();
  isUnderWay = false;
  if (hasCome) getAllDevices('completeCatalogue');
}
