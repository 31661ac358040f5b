import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { createQueue } from '../../core/createQueue';
import { events } from '../../core/events';
import { toastShort, withProgress } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import { editHome, editUnits, readHome, unitKey } from '../../core/homeDocuments';
import type { LocalQuick } from '../../core/types/localHome';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { loadHome } from '../data/loadHome';

/** A room, group or unit that is pinned to the home tab. Rooms and groups have the type "group". */
type Pin = Pick<LocalQuick, 'controlId' | 'index' | 'type'>;

export const GROUP = 'group';

/** What is pinned now; undefined if it can't be loaded. */
export async function readPins(): Promise<readonly Pin[] | undefined> {
  if (isDemo()) return openLocalMesh()?.mesh.quick;
  const [groups, units] = await Promise.all([readHome('homeGroup') ?? loadHome('homeGroup'), readHome('homeDeviceUnit') ?? loadHome('homeDeviceUnit')]);
  return groups && units && [
    ...groups.groups.filter(({ quick }) => quick).map(({ groupId }) => ({ controlId: Number(groupId), index: 0, type: GROUP })),
    ...units.deviceUnits.filter(({ quick }) => quick).map(({ bdAddr, unit }) => ({ controlId: bdAddr, index: unit, type: '' })),
  ];
}

/** Marks rooms, groups and units as pinned, or not, in this phone's lists. */
export function notePins(pins: readonly Pin[], quick: boolean, homeUid = AppGlobals.UUID): void {
  const groups = new Set(pins.filter(({ type }) => type === GROUP).map(({ controlId }) => Number(controlId)));
  const units = new Set(pins.filter(({ type }) => type !== GROUP).map(({ controlId, index }) => unitKey({ bdAddr: String(controlId), unit: index })));
  if (groups.size) editHome('homeGroup', document => document.groups.filter(({ groupId }) => groups.has(Number(groupId))).forEach(group => (group.quick = quick)), homeUid);
  if (units.size) editUnits(document => document.deviceUnits.filter(unit => units.has(unitKey(unit))).forEach(unit => (unit.quick = quick)), homeUid);
}

export const tellPin = ({ type, controlId, index }: Pin, quick: boolean, homeUid = AppGlobals.UUID) => withProgress(type === GROUP
  ? HomeApiV5Table.groupUpdate({ homeUid, groupId: Number(controlId) }, { quick })
  : HomeApiV5Table.deviceUnitUpdate({ homeUid, bdAddr: String(controlId), unit: index }, { quick }));

/** One at a time, so that the user's last change wins even if the server is slow. */
export const changePins = createQueue();

type Place = Pick<Pin, 'controlId' | 'index'>;

export function saveDemoQuick(added: readonly LocalQuick[], removed: readonly Place[]): void {
  const home = openLocalMesh();
  if (!home) return;
  const keyOf = ({ controlId, index }: Place) => `${controlId} ${index}`;
  const gone = new Set([...added, ...removed].map(keyOf));
  home.mesh.quick = [...home.mesh.quick.filter(pin => !gone.has(keyOf(pin))), ...added];
  home.save();
  events.emit('create', HomeChange.QUICK);
}

/**
 * The tiles change at once. Changes that the server refuses are undone, and the user is told why. Continues after
 * the user has left the home.
 */
export async function saveQuick(added: readonly LocalQuick[], removed: readonly Pin[]): Promise<void> {
  if (isDemo()) return saveDemoQuick(added, removed);
  const homeUid = AppGlobals.UUID;
  const show = (pins: readonly Pin[], quick: boolean) => {
    notePins(pins, quick, homeUid);
    if (AppGlobals.UUID === homeUid) events.emit('create', HomeChange.QUICK);
  };
  const tellAll = async (pins: readonly Pin[], quick: boolean) => {
    for (const pin of pins) {
      const { error } = await tellPin(pin, quick, homeUid);
      if (!error) continue;
      show([pin], !quick);
      toastShort(error);
    }
  };
  notePins(added, true);
  show(removed, false);
  await changePins(() => Promise.all([tellAll(added, true), tellAll(removed, false)]));
}
