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

/** What the home has on record, if anything. */
export function recordedName({ controlId, index = 0 }: Named): string | undefined {
  if (isDemo()) return undefined;
  if (typeof controlId === 'number') return readHome('homeGroup')?.groups.find(({ groupId }) => Number(groupId) === controlId)?.name;
  return recordOfUnit(cachedCloudUnits()?.ofDevice.get(controlId), index === AppGlobals.UNIT_MASK_ALL ? 0 : index)?.name;
}

/** Without what stands behind the name of a desk lamp's part. */
const plain = (name: string): string => name.split('(')[0];

/** The name that a page was opened with, once its record is called `now` in place of `before`. What the opener has added to it stays. */
export function renamed(given: string, before: string | undefined, now: string | undefined): string {
  if (!before || !now || before === now) return given;
  if (given.startsWith(before)) return now + given.slice(before.length);
  return given === plain(before) ? plain(now) : given;
}

function watchRecords(changed: () => void): () => void {
  const ends = (['home_device_unit_group', 'home_group'] as const).map(name => events.on(name, changed));
  return () => ends.forEach(end => end());
}

/** For a page's title: somebody else may rename what the page is about. */
export function useCurrentName(named: Named, given: string): string {
  const [before] = useState(() => recordedName(named));
  return renamed(given, before, useSyncExternalStore(watchRecords, () => recordedName(named)));
}
