import { AirSystemConsts } from '../../../cloud/AirSystemConsts';
import { AirSystemService } from '../../../cloud/services/AirSystemService';
import { AppGlobals } from '../../../core/AppGlobals';
import { writeHome } from '../../../core/homeDocuments';
import type { HomeAirDevice, HomeAirSystem } from '../../../core/types/home';
import { showShortcuts } from '../../lists/QuickSceneUtil/quickList';

const { IRACC_SYSTEM1, IRACC_SYSTEM2 } = AirSystemConsts;

/** Index of an air gateway's own record, in place of a unit's number. */
const GATEWAY_INDEX = -1;

interface AirSystems {
  gateways?: HomeAirSystem[];
  units?: HomeAirDevice[];
}

/**
 * Loads both generations into one list of gateways and one list of units, and marks each entry with its generation.
 * Resolves with the lists that could be loaded; the others stay cached as they were.
 */
export async function loadHomeAirSystems(): Promise<AirSystems> {
  const homeUid = AppGlobals.UUID;
  const isCurrent = () => AppGlobals.UUID === homeUid;
  const first = await AirSystemService.getAllDevices();
  if (first.error || !first.airSystems || !isCurrent()) return {};
  const records = first.airSystems.map(record => ({ ...record, type: IRACC_SYSTEM1, versionType: IRACC_SYSTEM1 }));

  const loadGateways = async () => {
    const second = await AirSystemService.getAllSystem2();
    if (second.error || !second.airSystems || !isCurrent()) return undefined;
    const newer = second.airSystems.map(system => ({ ...system, index: GATEWAY_INDEX, type: IRACC_SYSTEM2, systemType: AppGlobals.SYSTEM_AIR }));
    const gateways = [...newer, ...records.filter(({ index }) => index === GATEWAY_INDEX)];
    writeHome('homeAirSystem', { ...second, airSystems: gateways });
    void showShortcuts();
    return gateways;
  };
  const loadUnits = async () => {
    const views = await AirSystemService.getAllDevicesNew();
    if (views.error || !views.airSystemDevices || !isCurrent()) return undefined;
    const units = [...records, ...views.airSystemDevices.map(view => ({ ...view, versionType: IRACC_SYSTEM2 }))];
    writeHome('homeAirSystemDevices', { ...first, airSystems: units });
    return units;
  };
  const [gateways, units] = await Promise.all([loadGateways(), loadUnits()]);
  return { gateways, units };
}
