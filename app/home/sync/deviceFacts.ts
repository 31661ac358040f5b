import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { editHome, readHome } from '../../core/homeDocuments';
import type { DeviceRecord } from '../../core/types/cloud';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { loadHome } from '../data/loadHome';
import { getDeviceMeshUid } from '../data/ServerUtil/meshes';
import { addressesAtWork } from './recordGaps';

type Facts = Pick<DeviceRecord, 'bdAddr' | 'version' | 'pid' | 'cid' | 'appId' | 'homeMeshUid'> & { meshId?: string };

/** Devices whose record tells another firmware, product or mesh than they do themselves. */
export function changedFacts(units: readonly DeviceUnitRecord[], devices: readonly DeviceRecord[]): Facts[] {
  const records = new Map(devices.map(device => [device.bdAddr, device]));
  const changed = new Map<string, Facts>();
  const atWork = addressesAtWork();
  for (const { controlId: bdAddr, version, pid, cid, appId, meshId } of units) {
    const record = records.get(bdAddr);
    if (!record || changed.has(bdAddr) || atWork.has(bdAddr)) continue;
    // The recorded mesh is kept while the home's meshes are unknown, and the firmware while a device that has just come back hasn't
    // reported it.
    const homeMeshUid = (meshId && getDeviceMeshUid(meshId)) || record.homeMeshUid;
    const facts = { version: version || record.version, pid, cid, appId: appId || record.appId, homeMeshUid };
    const isSame = Object.entries(facts).every(([name, value]) => record[name as keyof typeof facts] === value);
    if (!isSame) changed.set(bdAddr, { bdAddr, ...facts, ...(meshId && { meshId }) });
  }
  return [...changed.values()];
}

/** Resolves with true if the server has answered for every device. A refusal counts as an answer. */
export async function syncDeviceInfo(units: readonly DeviceUnitRecord[], isSameMesh: () => boolean): Promise<boolean> {
  const document = readHome('homeDevice') ?? (await loadHome('homeDevice'));
  if (!document || !isSameMesh()) return false;
  let isTold = true;
  for (const { bdAddr, homeMeshUid, ...changes } of changedFacts(units, document.devices)) {
    const reply = await DeviceUtil.updateDevice(bdAddr, changes);
    if (!isSameMesh()) return false;
    if (reply.error) isTold &&= !reply.failure;
    else editHome('homeDevice', ({ devices }) => void Object.assign(devices.find(device => device.bdAddr === bdAddr) ?? {}, changes, { homeMeshUid }));
  }
  return isTold;
}
