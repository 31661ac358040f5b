import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceButtonRecord } from '../../core/types/cloud';
import type { UnfinishedRecord } from '../../core/types/home';
import { openWork } from '../data/openWork';

/** What keys and sensors do already, and the server may not have on record yet. It is noted before the first request, and tried again until the server has answered. */

const nameOf = (record: UnfinishedRecord): string => ['index' in record ? `key ${record.index}` : `sensor ${record.unit}`, record.bdAddr].join(' ');

const { read, settle, note } = openWork('unfinishedRecords', nameOf);
const find = (home: string, name: string) => read(home).find(record => nameOf(record) === name);

interface Answer {
  error?: string | null;
  /** Why nobody has answered. */
  failure?: string;
}

/** The records of a sensor unit are replaced whole. */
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

const underWay = new Map<string, Promise<Answer | undefined>>();

/** Whatever has been changed meanwhile goes out, too. Undefined when the person has left the home: the rest waits there. */
async function deliver(home: string, name: string): Promise<Answer | undefined> {
  for (let record = find(home, name); record && AppGlobals.UUID === home; record = find(home, name)) {
    const answer = await write(home, record);
    if (!answer || answer.failure) return answer;
    if (!isOpen(home, record)) continue;
    settle(home, record);
    return answer;
  }
  return undefined;
}

function finish(home: string, name: string): Promise<Answer | undefined> {
  const key = `${home} ${name}`;
  const begun = underWay.get(key) ?? deliver(home, name).finally(() => underWay.delete(key));
  underWay.set(key, begun);
  return begun;
}

/** Answers the server's refusal, if any, while the person is in that home. While it stays silent the record is kept for later. */
export async function keepRecord(record: UnfinishedRecord): Promise<string | undefined> {
  const home = AppGlobals.UUID;
  const name = nameOf(record);
  const before = find(home, name);
  // Its name and what it does may come one after the other.
  note(home, 'index' in record && before && 'index' in before ? { ...record, button: { ...before.button, ...record.button } } : record);
  const answer = await finish(home, name);
  return answer?.failure || AppGlobals.UUID !== home ? undefined : answer?.error ?? undefined;
}

/** What a key does that the server has not answered for yet. */
export function unfinishedCommands(home: string, bdAddr: string, index: number): DeviceButtonRecord['cmds'] | undefined {
  const record = find(home, nameOf({ bdAddr, index, button: {} }));
  return record && 'index' in record ? record.button.cmds : undefined;
}

export const openRecords = read;

/** As it is, and not changed or written meanwhile. */
export const isOpen = (home: string, record: UnfinishedRecord): boolean => JSON.stringify(find(home, nameOf(record))) === JSON.stringify(record);

export const finishRecord = (home: string, record: UnfinishedRecord): Promise<unknown> => finish(home, nameOf(record));

export const giveUp = (home: string, record: UnfinishedRecord): void => settle(home, record);
