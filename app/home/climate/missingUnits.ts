import { AirSystemConsts } from '../../cloud/AirSystemConsts';
import { AirSystemService } from '../../cloud/services/AirSystemService';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../core/AppGlobals';
import { withProgress } from '../../core/feedback';
import type { AirUnit } from '../../core/types/air';
import { isSameAirUnit } from './airUnits';
import { unitsOfSameGeneration } from './changeAirUnit';

/** Indoor units that the server has and the home gateway doesn't report. They have no power or were removed; only the user knows which. */

const isFirst = ({ versionType }: AirUnit): boolean => versionType === AirSystemConsts.IRACC_SYSTEM1;

/** False also if the home gateway doesn't answer, or reports no unit of this air gateway at all: then the air gateway itself is off. */
export async function isMissing(unit: AirUnit): Promise<boolean> {
  const told = await unitsOfSameGeneration(unit) ?? [];
  const isBeside = ({ type, airSystemName }: AirUnit) => type === unit.type && airSystemName === unit.airSystemName;
  return told.some(isBeside) && !told.some(other => isSameAirUnit(other, unit));
}

/** Resolves with the server's error message, if any. The server's notification updates the lists of all phones. */
export async function deleteRecord(unit: AirUnit): Promise<string | undefined> {
  const index = Number(unit.id);
  const { error } = await withProgress(isFirst(unit)
    ? AirSystemService.deleteDeviceById(index, unit.systemType)
    : HomeApiV5Table.airSystem2DeviceDelete({ homeUid: AppGlobals.UUID, name: unit.airSystemName, index }));
  return error ?? undefined;
}
