import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { readHome } from '../../../core/homeDocuments';
import type { DeviceUnit, GroupRecord } from '../../../core/types/cloud';
import type { QuickAirTile, QuickGroupTile, QuickOperationItem, QuickUnitTile } from '../../../core/types/home';
import type { UnitView } from '../../../core/types/mesh';
import { withTimeout } from '../../../core/withTimeout';
import { BleUtil } from '../../../mesh/BleUtil';
import { initAllDevices } from '../../../mesh/devices/allDevices';
import { loadMissing } from '../../data/loadHome';
import { changePins, GROUP, notePins, tellPin } from '../quickPins';
import { addTile, airTile, groupTiles, unitTiles } from './tiles';

/** Status reports come in bursts; only the last list of a burst is shown. */
const ANNOUNCE_DELAY_MS = 20;
const GROUPS_MS = 2000;

let announcement: ReturnType<typeof setTimeout> | undefined;

function announce(tiles: QuickOperationItem[]): void {
  const homeUid = AppGlobals.UUID;
  clearTimeout(announcement);
  announcement = setTimeout(() => {
    if (AppGlobals.UUID === homeUid) events.emit('quick_data', tiles);
  }, ANNOUNCE_DELAY_MS);
}

const inOrder = (tiles: (QuickAirTile | QuickGroupTile | QuickUnitTile)[]): QuickOperationItem[] => [...tiles.sort(BleUtil.dataSort), addTile];

/** The list as the phone remembers it, at once. */
export function rememberedQuick(): QuickOperationItem[] {
  const groups = readHome('homeGroup')?.groups;
  const records = readHome('homeDeviceUnit')?.deviceUnits;
  if (!groups || !records) return [addTile];
  const units = initAllDevices();
  return inOrder([{ ...airTile(), sort: 0 }, ...groupTiles(groups, units), ...unitTiles(records, units)]);
}

async function build(tiles: QuickAirTile[], units: UnitView[]): Promise<void> {
  const known = readHome('homeGroup');
  if (known) return showWithGroups(tiles, units, known.groups);
  const home = AppGlobals.UUID;
  const isSameHome = () => AppGlobals.UUID === home;
  const loading = loadMissing('homeGroup');
  const list = (await withTimeout(GROUPS_MS, loading)) ?? readHome('homeGroup');
  if (!isSameHome()) return;
  // The lamps do not wait for groups that come late or not at all.
  if (!list) void loading.then(late => (late && isSameHome() ? build(tiles, initAllDevices()) : undefined));
  // The mesh may have reported more devices meanwhile.
  await showWithGroups(tiles, initAllDevices(), list?.groups ?? []);
}

export function showShortcuts(units = initAllDevices()): Promise<void> {
  return build([{ ...airTile(), sort: 0 }], units);
}

export async function showWithGroups(tiles: QuickAirTile[], units: UnitView[], groups: GroupRecord[]): Promise<void> {
  const known = readHome('homeDeviceUnit');
  if (known) return showWithUnits([...tiles, ...groupTiles(groups, units)], units, known.deviceUnits);
  const list = await loadMissing('homeDeviceUnit');
  if (!list) return;
  // Units and groups may have arrived meanwhile.
  const present = initAllDevices();
  showWithUnits([...tiles, ...groupTiles(readHome('homeGroup')?.groups ?? groups, present)], present, list.deviceUnits);
}

export function showWithUnits(tiles: (QuickAirTile | QuickGroupTile)[], units: UnitView[], records: DeviceUnit[]): void {
  announce(inOrder([...tiles, ...unitTiles(records, units)]));
}

/** Unpins a group or unit. Resolves with the server's error message, if any; the tile then stays. */
export async function deleteQuick(quickId: number | string, index: number, isGroup: boolean): Promise<string | undefined> {
  const homeUid = AppGlobals.UUID;
  const pin = { controlId: quickId, index, type: isGroup ? GROUP : '' };
  const reply = await changePins(() => tellPin(pin, false, homeUid));
  if (AppGlobals.UUID !== homeUid) return undefined;
  // The server's own notice takes seconds.
  if (!reply.error) notePins([pin], false);
  await showShortcuts();
  return reply.error || undefined;
}
