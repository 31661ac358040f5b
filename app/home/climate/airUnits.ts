import { ALL_INDOOR_UNITS } from '../../commands/AirUtil';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { AirUnit } from '../../core/types/air';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';

type Identity = Pick<AirUnit, 'id' | 'airIndex' | 'type' | 'versionType' | 'airSystemName'>;

/** Numbers come as texts too. Each air gateway counts its own units, and so does each family behind the first generation. */
export const isSameAirUnit = (one: Identity, other: Identity): boolean =>
  String(one.id) === String(other.id) && one.type === other.type
  && (one.type === 'HVAC' ? one.airIndex === other.airIndex : one.versionType === other.versionType && one.airSystemName === other.airSystemName);

/** Whether it stands behind a panel that has an air system of its own. */
export const isIndoorUnit = ({ pid = 0, cid = 0 }: Partial<AirUnit>): boolean => DeviceFunctionByPidCidUtil.isAirIracc(pid, cid);

export const indoorUnitName = (unit: Partial<AirUnit> & Pick<AirUnit, 'name'>): string =>
  (isIndoorUnit(unit) && unit.airIndex === ALL_INDOOR_UNITS ? `${unit.name}(${MessageCatalog.t('page2_txt1')})` : unit.name);
