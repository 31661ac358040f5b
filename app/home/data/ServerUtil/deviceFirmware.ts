import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { editHome, readHome, type HomeDocuments } from '../../../core/homeDocuments';
import type { DeviceRecord } from '../../../core/types/cloud';
import { loadHomeDevices } from './lists';

/** Updates a device's record with the firmware that the device itself reports. */

type DeviceList = HomeDocuments['homeDevice'];

async function update(document: DeviceList, address: string, changes: Partial<Pick<DeviceRecord, 'version' | 'appId'>>): Promise<void> {
  const isIt = ({ bdAddr }: DeviceRecord) => bdAddr === address;
  const device = document.devices.find(isIt);
  if (!device || Object.entries(changes).every(([name, value]) => device[name as keyof DeviceRecord] === value)) return;
  const homeUid = AppGlobals.UUID;
  const reply = await DeviceUtil.updateDevice(address, changes);
  if (reply.error || AppGlobals.UUID !== homeUid) return;
  editHome('homeDevice', ({ devices }) => void Object.assign(devices.find(isIt) ?? {}, changes));
}

export function updateDeviceVersion(document: DeviceList, address: string, version: string): Promise<void> {
  return update(document, address, { version });
}

export function updateDeviceAppId(document: DeviceList, address: string, appId: number): Promise<void> {
  return update(document, address, { appId });
}

export async function getDeviceVersion(address: string, version: string): Promise<void> {
  const document = readHome('homeDevice') ?? (await loadHomeDevices());
  if (document) await updateDeviceVersion(document, address, version);
}

export async function getDeviceAppId(address: string, appId: number): Promise<void> {
  const document = readHome('homeDevice') ?? (await loadHomeDevices());
  if (document) await updateDeviceAppId(document, address, appId);
}
