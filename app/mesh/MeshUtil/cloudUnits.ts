import { readHome } from '../../cloud/sync/homeCache';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import type { DeviceUnit } from '../../core/types/cloud';

/** What the home's people have made of its units, for passes over the whole mesh. */
export interface CloudUnits {
  ofDevice: ReadonlyMap<string, readonly DeviceUnit[]>;
  /** Where the last record stands; undefined without any. */
  lastSort?: number;
}

export function indexCloudUnits(records: readonly DeviceUnit[]): CloudUnits {
  const ofDevice = new Map<string, DeviceUnit[]>();
  for (const record of records) {
    const known = ofDevice.get(record.bdAddr);
    if (known) known.push(record);
    else ofDevice.set(record.bdAddr, [record]);
  }
  return { ofDevice, lastSort: records[records.length - 1]?.sort };
}

/** Of several records for one unit, the first that is visible counts. */
export function recordOfUnit(device: readonly DeviceUnit[] | undefined, unit: number): DeviceUnit | undefined {
  const own = device?.filter(record => record.unit === unit);
  return own?.find(({ visible }) => visible) ?? own?.[0];
}

/** The home's records as they were last read: they change far less often than the state of a unit. */
let known: { text: string | 0; units?: CloudUnits } = { text: 0 };

/** Undefined while the cloud's records are not there. */
export function cachedCloudUnits(): CloudUnits | undefined {
  const text = ConfigStore.getValue(homeKey(AppGlobals.UUID, 'homeDeviceUnitGroups'));
  if (text !== known.text) {
    const document = readHome('homeDeviceUnitGroups');
    known = { text, units: document && indexCloudUnits(document.deviceUnits) };
  }
  return known.units;
}
