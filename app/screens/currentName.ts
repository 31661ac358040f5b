import { useState, useSyncExternalStore } from 'react';
import { AppGlobals } from '../core/AppGlobals';
import { isDemo } from '../core/conditions';
import { events } from '../core/events';
import { readHome } from '../core/homeDocuments';
import { cachedCloudUnits, recordOfUnit } from '../home/data/cloudUnits';

/** A unit by its address, or a room or group by its id. */
interface Named {
  controlId: string | number;
  /** May be `UNIT_MASK_ALL`. */
  index?: number;
}

/** The name in the home's records, if any. */
export function recordedName({ controlId, index = 0 }: Named): string | undefined {
  if (isDemo()) return undefined;
  if (typeof controlId === 'number') return readHome('homeGroup')?.groups.find(({ groupId }) => Number(groupId) === controlId)?.name;
  return recordOfUnit(cachedCloudUnits()?.ofDevice.get(controlId), index === AppGlobals.UNIT_MASK_ALL ? 0 : index)?.name;
}

/** Removes the suffix in brackets from the name of a desk lamp's part. */
const plain = (name: string): string => name.split('(')[0];

/** The title of a page opened with the name `given`, after a rename from `before` to `now`. What the opener appended stays. */
export function renamed(given: string, before: string | undefined, now: string | undefined): string {
  if (!before || !now || before === now) return given;
  if (given.startsWith(before)) return now + given.slice(before.length);
  return given === plain(before) ? plain(now) : given;
}

function watchRecords(changed: () => void): () => void {
  const ends = (['home_device_unit_group', 'home_group'] as const).map(name => events.on(name, changed));
  return () => ends.forEach(end => end());
}

/** For a page's title: someone else may rename what the page is about. */
export function useCurrentName(named: Named, given: string): string {
  const [before] = useState(() => recordedName(named));
  return renamed(given, before, useSyncExternalStore(watchRecords, () => recordedName(named)));
}
