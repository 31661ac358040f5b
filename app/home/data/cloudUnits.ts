import { AppGlobals } from '../../core/AppGlobals';
import { fromStored, homeKey } from '../../core/ConfigStore';
import { grouped } from '../../core/grouped';
import { readHome } from '../../core/homeDocuments';
import type { DeviceUnit } from '../../core/types/cloud';

/** What the home's people have made of its units, for passes over the whole mesh. */
export interface CloudUnits {
  records: readonly DeviceUnit[];
  ofDevice: ReadonlyMap<string, readonly DeviceUnit[]>;
  /** Where the last record stands; undefined without any. */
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

/** They change far less often than the state of a unit. */
const cached = fromStored(() => {
  const document = readHome('homeDeviceUnitGroups');
  return document && indexCloudUnits(document.deviceUnits);
});

/** The home's records; undefined while they are not there. */
export const cachedCloudUnits = (): CloudUnits | undefined => cached(homeKey(AppGlobals.UUID, 'homeDeviceUnitGroups'));
