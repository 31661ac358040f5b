import type { AirUnit } from '../../core/types/air';

type Identity = Pick<AirUnit, 'id' | 'airIndex' | 'type' | 'versionType' | 'airSystemName'>;

/** Numbers come as texts too. Each air gateway counts its own units, and so does each family behind the first generation. */
export const isSameAirUnit = (one: Identity, other: Identity): boolean =>
  String(one.id) === String(other.id) && one.type === other.type
  && (one.type === 'HVAC' ? one.airIndex === other.airIndex : one.versionType === other.versionType && one.airSystemName === other.airSystemName);
