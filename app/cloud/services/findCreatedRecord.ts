import { AppGlobals } from '../../core/AppGlobals';
import { readHome } from '../../core/homeDocuments';
import type { AjaxReply, FindCreated } from '../HttpUtil/ajax';
import { type CreatedIn, fillPath } from '../operations/operation';
import type { Listed } from '../replies';

type Lists = Partial<Listed<CreatedIn['list']>>;
type MadeRecord = Partial<Record<string, unknown>>;
type PathValues = Record<string, string | number | undefined>;

/** Ids that the phone already knows. For other lists it doesn't matter which of several equal records is found. */
function knownIds(list: CreatedIn['list'], homeUid?: string): unknown[] {
  if (list === 'groups') return readHome('homeGroup', homeUid)?.groups.map(({ groupId }) => groupId) ?? [];
  if (list === 'scenes') return readHome('homeScene', homeUid)?.scenes.map(({ sceneId }) => sceneId) ?? [];
  return [];
}

const idOf = ({ groupId, sceneId, uid }: MadeRecord, list: CreatedIn['list']): unknown => (list === 'groups' ? groupId : list === 'scenes' ? sceneId : uid);

const { LIGHT_GROUP_NUM, SENSOR_GROUP_NUM } = AppGlobals;

/**
 * True if the room already has groups for its other kinds of devices. Then another client has created it under the same name, got
 * the response and gone on. The server has no other sign of who created a record.
 */
function isContinued({ groupId, name }: MadeRecord, records: readonly MadeRecord[]): boolean {
  const isSameRoom = (other: MadeRecord) => Number(other.groupId) < SENSOR_GROUP_NUM && Number(other.groupId) % LIGHT_GROUP_NUM === Number(groupId) % LIGHT_GROUP_NUM;
  return Number(groupId) < SENSOR_GROUP_NUM && records.some(other => other.groupId !== groupId && other.name === name && isSameRoom(other));
}

/**
 * Finds a record that was created although the response was lost. Must be called before the first request, as all records that the
 * phone knows by then are other ones. Only the fields that were sent are compared; without a given name the record has none.
 */
export function findCreatedRecord({ list, path }: CreatedIn, { homeUid, ...values }: PathValues, given: object | undefined): FindCreated {
  const home = homeUid?.toString();
  const known = new Set(knownIds(list, home).map(Number));
  const wanted = Object.entries({ name: '', ...values, ...given }).filter(([, value]) => value !== undefined && typeof value !== 'object');
  const fits = (record: MadeRecord) => !known.has(Number(idOf(record, list))) && wanted.every(([name, value]) => String(record[name] ?? '') === String(value));
  return async read => {
    const reply = await read<Lists>(fillPath(path, { homeUid: home ?? '' })!, home === undefined ? {} : { homeUid: home });
    const records = reply[list] as MadeRecord[] | undefined;
    if (reply.error || !records) return undefined;
    const isOthers = (record: MadeRecord) => list === 'groups' && !('groupId' in { ...given }) && isContinued(record, records);
    for (const record of records.filter(one => fits(one) && !isOthers(one))) {
      // A home of this name that already has meshes is another one.
      const areas = list === 'homes' ? await read<Lists>(`${path}/${encodeURIComponent(String(record.uid))}/meshs`, {}) : undefined;
      if (areas && (areas.error || !areas.meshs)) return undefined;
      if (!areas?.meshs?.length) return record as AjaxReply;
    }
    return null;
  };
}
