import { AirSystemConsts } from '../../../commands/AirSystemConsts';
import { AppGlobals } from '../../../core/AppGlobals';
import { MeshUtil } from '../../../mesh/MeshUtil';
import { AirSystemService } from '../../services/AirSystemService';
import { writeHome } from '../homeCache';
import { QuickSceneUtil } from '../QuickSceneUtil';

const { IRACC_SYSTEM1, IRACC_SYSTEM2 } = AirSystemConsts;

/** An air gateway, in place of a unit's number. */
const GATEWAY_INDEX = -1;

/** Both generations in one list of gateways and one list of units, each entry marked with its own. */
export async function initHomeAirSystem(): Promise<void> {
  const homeUid = AppGlobals.UUID;
  const isCurrent = () => AppGlobals.UUID === homeUid;
  const first = await AirSystemService.getAllDevices();
  if (first.error || !first.airSystems || !isCurrent()) return;
  const records = first.airSystems.map(record => ({ ...record, type: IRACC_SYSTEM1, versionType: IRACC_SYSTEM1 }));

  const loadGateways = async () => {
    const second = await AirSystemService.getAllSystem2();
    if (second.error || !second.airSystems || !isCurrent()) return;
    const gateways = second.airSystems.map(system => ({ ...system, index: GATEWAY_INDEX, type: IRACC_SYSTEM2, systemType: AppGlobals.SYSTEM_AIR }));
    writeHome('homeAirSystem', { ...second, airSystems: [...gateways, ...records.filter(({ index }) => index === GATEWAY_INDEX)] });
    void QuickSceneUtil.initQuick(MeshUtil.initAllDevices());
  };
  const loadUnits = async () => {
    const views = await AirSystemService.getAllDevicesNew();
    if (views.error || !views.airSystemDevices || !isCurrent()) return;
    const units = views.airSystemDevices.map(view => ({ ...view, versionType: IRACC_SYSTEM2 }));
    writeHome('homeAirSystemDevices', { ...first, airSystems: [...records, ...units] });
  };
  await Promise.all([loadGateways(), loadUnits()]);
}
