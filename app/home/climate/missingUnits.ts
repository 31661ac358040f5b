import { AirSystemConsts } from '../../cloud/AirSystemConsts';
import { AirSystemService } from '../../cloud/services/AirSystemService';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../core/AppGlobals';
import { awaited } from '../../core/feedback';
import type { AirUnit } from '../../core/types/air';
import { isSameAirUnit } from './airUnits';
import { unitsBeside } from './changeAirUnit';

/** Indoor units that the server has and the home gateway does not report. They have no power or were taken out for good, and only a person knows which. */

const isFirst = ({ versionType }: AirUnit): boolean => versionType === AirSystemConsts.IRACC_SYSTEM1;

/** False also while the gateway does not tell. An air gateway of which it reports no unit at all is off itself. */
export async function isMissing(unit: AirUnit): Promise<boolean> {
  const told = await unitsBeside(unit) ?? [];
  const isBeside = ({ type, airSystemName }: AirUnit) => type === unit.type && airSystemName === unit.airSystemName;
  return told.some(isBeside) && !told.some(other => isSameAirUnit(other, unit));
}

/** Answers the server's refusal, if any. Its notice brings the lists of all phones in step. */
export async function deleteRecord(unit: AirUnit): Promise<string | undefined> {
  const index = Number(unit.id);
  const { error } = await awaited(isFirst(unit)
    ? AirSystemService.deleteDeviceById(index, unit.systemType)
    : HomeApiV5Table.airSystem2DeviceDelete({ homeUid: AppGlobals.UUID, name: unit.airSystemName, index }));
  return error ?? undefined;
}
