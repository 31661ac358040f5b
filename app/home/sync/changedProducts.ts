import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { PingUtil, type ChangedProduct } from '../../mesh/road/PingUtil';
import { addDeviceGroups } from '../configuration/configurationGroups';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { deviceUnitName } from '../lists/RoomDataUtil/unitNames';
import { createUnit, defaultAttributes, newUnit } from './newUnits';

/** A light that was made another product: the cloud only takes its records anew, and they keep name and groups. */

const BEHIND_OTHERS = 10_000;

type Remaking = NonNullable<ChangedProduct['remaking']>;

interface Reply {
  error?: string | null;
  failure?: string;
}

/** Does a step that has not been done yet. A refusal after silence means that the first request had arrived. */
async function once({ done, unsure }: Remaking, step: string, request: () => Promise<Reply>): Promise<boolean> {
  if (done.includes(step)) return true;
  const { error, failure } = await request();
  if (error && failure) unsure.push(step);
  const isDone = !error || (!failure && unsure.includes(step));
  if (isDone) done.push(step);
  return isDone;
}

/** Without the label of the unit that stood behind it. */
const plainName = (name: string): string => name.split('(')[0];

/** Answers whether every record is there. What is missing is made the next time. */
async function syncServerDeviceUnits(own: readonly DeviceUnitRecord[], pid: number, remaking: Remaking, isHere: () => boolean): Promise<boolean> {
  const { controlId: bdAddr, appId, cid, unitCount, version, meshId, group } = own[0];
  const { name } = remaking;
  const steps: [step: string, request: () => Promise<Reply>][] = [
    ['delete', () => DeviceUtil.deleteDevice(bdAddr)],
    ['device', () => DeviceUtil.createDevice(bdAddr, name, appId, pid, cid, unitCount, version, meshId || String(AppGlobals.MESH_ID))],
  ];
  for (const { index: unit, apperanceType: appearanceType } of own) {
    const label = DeviceFunctionByPidCidUtil.isLumenoRuveriz159(pid, cid) ? `(${deviceUnitName(pid, cid, unit)})` : '';
    const record = {
      ...newUnit({ bdAddr, unit, name: name + label, appearanceType, sort: BEHIND_OTHERS, pid, cid, appId }),
      attr: defaultAttributes(AppGlobals.LIGHT_TYPE),
    };
    steps.push([`unit ${unit}`, () => createUnit(record)], [`groups ${unit}`, () => {
      SaveLocalUtil.saveDevice(bdAddr, unit, { ...record, group });
      addDeviceGroups(bdAddr, unit, group);
      return DeviceUnitService.updateDeviceUnitGroups(bdAddr, unit, group);
    }]);
  }
  for (const [step, request] of steps) if (!isHere() || !(await once(remaking, step, request))) return false;
  return isHere();
}

const forget = (change: ChangedProduct): void => {
  PingUtil.CHANGE_PID_MAC = PingUtil.CHANGE_PID_MAC.filter(other => other !== change);
};

/** To be called with every list of the mesh's devices, one call after the other. */
export async function initChangePidName(units: readonly DeviceUnitRecord[], isHere: () => boolean): Promise<void> {
  for (const change of PingUtil.CHANGE_PID_MAC.filter(({ isFlag }) => isFlag)) {
    const { btAddr, pid } = change;
    const own = units.filter(({ controlId }) => controlId === btAddr);
    if (own[0]?.pid !== pid) continue;
    if (!DeviceFunctionByPidCidUtil.isLightChangePid(pid, own[0].cid)) {
      forget(change);
      continue;
    }
    if (!change.remaking) {
      const { error, deviceUnits } = await DeviceUnitService.getDeviceUnitList({ homeUid: AppGlobals.UUID, bdAddr: btAddr });
      if (!isHere()) return;
      if (error) continue;
      const known = deviceUnits?.find(({ unit }) => unit === 0)?.name;
      change.remaking = { name: known ? plainName(known) : own[0].name, done: [], unsure: [] };
    }
    const isMade = await syncServerDeviceUnits(own, pid, change.remaking, isHere);
    if (!isHere()) return;
    if (isMade) forget(change);
  }
}
