import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { AppGlobals } from '../../core/AppGlobals';
import { sharedInHome } from '../../core/sharedInHome';
import type { DeviceButtonRecord } from '../../core/types/cloud';
import type { UnfinishedRecord } from '../../core/types/home';
import { pendingList } from '../data/pendingList';

/**
 * Settings that keys and sensors already have, but perhaps not the server. Each is noted before the first request,
 * and sent again until the server has answered.
 */

const nameOf = (record: UnfinishedRecord): string => ['index' in record ? `key ${record.index}` : `sensor ${record.unit}`, record.bdAddr].join(' ');

const { read, settle, note } = pendingList('unfinishedRecords', nameOf);
const find = (home: string, name: string) => read(home).find(record => nameOf(record) === name);

interface Answer {
  error?: string | null;
  /** The reason, if there was no answer at all. */
  failure?: string;
}

/** Saves the record of a key, or replaces all records of a sensor unit. */
async function write(home: string, record: UnfinishedRecord): Promise<Answer | undefined> {
  const { bdAddr } = record;
  if ('index' in record) return DeviceButtonService.updateDeviceButton({ homeUid: home, bdAddr, index: record.index, action: 'normal' }, record.button);
  const { unit, sensorMode, actions } = record;
  const listed = await DeviceSensorService.getDeviceSensorList(bdAddr, unit, home);
  if (listed.error) return listed;
  const steps = [
    ...(listed.sensors ?? []).map(({ uid }) => () => DeviceSensorService.deleteDeviceSensor(uid)),
    ...actions.map(action => () => DeviceSensorService.createDeviceSensor(bdAddr, { ...action, unit, sensorMode })),
  ];
  for (const step of steps) {
    if (AppGlobals.UUID !== home) return undefined;
    const reply = await step();
    if (reply.error) return reply;
  }
  return {};
}

/** Also sends changes made meanwhile. Undefined if the user has left the home; the rest is sent later. */
const finish = sharedInHome(async (home: string, name: string): Promise<Answer | undefined> => {
  for (let record = find(home, name); record && AppGlobals.UUID === home; record = find(home, name)) {
    const answer = await write(home, record);
    if (!answer || answer.failure) return answer;
    if (!isOpen(home, record)) continue;
    settle(home, record);
    return answer;
  }
  return undefined;
});

/** Resolves with the server's error message, if any, unless the user has left the home. Without an answer, the record is sent later. */
export async function keepRecord(record: UnfinishedRecord): Promise<string | undefined> {
  const home = AppGlobals.UUID;
  const name = nameOf(record);
  const before = find(home, name);
  // A key's name and its function may be saved one after the other.
  note(home, 'index' in record && before && 'index' in before ? { ...record, button: { ...before.button, ...record.button } } : record);
  const answer = await finish(home, name);
  return answer?.failure || AppGlobals.UUID !== home ? undefined : answer?.error ?? undefined;
}

/** A key's commands that the server has not confirmed yet. */
export function unfinishedCommands(home: string, bdAddr: string, index: number): DeviceButtonRecord['cmds'] | undefined {
  const record = find(home, nameOf({ bdAddr, index, button: {} }));
  return record && 'index' in record ? record.button.cmds : undefined;
}

export const openRecords = read;

/** True if the record is still to be sent, and has not changed meanwhile. */
export const isOpen = (home: string, record: UnfinishedRecord): boolean => JSON.stringify(find(home, nameOf(record))) === JSON.stringify(record);

export const finishRecord = (home: string, record: UnfinishedRecord): Promise<unknown> => finish(home, nameOf(record));

export const giveUp = (home: string, record: UnfinishedRecord): void => settle(home, record);
