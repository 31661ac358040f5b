import { AppGlobals } from '../../core/AppGlobals';
import { fromStored, homeKey } from '../../core/ConfigStore';
import { grouped } from '../../core/grouped';
import { readHome } from '../../core/homeDocuments';
import type { DeviceUnit } from '../../core/types/cloud';

/** The cloud's records of the home's units, indexed for passes over the whole mesh. */
export interface CloudUnits {
  records: readonly DeviceUnit[];
  ofDevice: ReadonlyMap<string, readonly DeviceUnit[]>;
  /** Sort position of the last record; undefined if there is none. */
  lastSort?: number;
}

export function indexCloudUnits(records: readonly DeviceUnit[]): CloudUnits {
  return { records, ofDevice: grouped(records, ({ bdAddr }) => bdAddr), lastSort: records[records.length - 1]?.sort };
}

/** Of several records for one unit, the first that is visible counts. */
export function recordOfUnit(device: readonly DeviceUnit[] | undefined, unit: number): DeviceUnit | undefined {
  const own = device?.filter(record => record.unit === unit);
  return own?.find(({ visible }) => visible) ?? own?.[0];
}

/** Cached, as the records change far less often than the state of a unit. */
const cached = fromStored(() => {
  const document = readHome('homeDeviceUnitGroups');
  return document && indexCloudUnits(document.deviceUnits);
});

/** The home's records; undefined while they are not there. */
export const cachedCloudUnits = (): CloudUnits | undefined => cached(homeKey(AppGlobals.UUID, 'homeDeviceUnitGroups'));
