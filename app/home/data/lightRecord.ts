import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { createQueue } from '../../core/createQueue';
import { readHome } from '../../core/homeDocuments';
import type { DeviceUnit, UnitAttrLightImpl } from '../../core/types/cloud';

/** The lights of these rooms and user groups, each once. */
export function lightsIn(...groupIds: number[]): DeviceUnit[] {
  const units = readHome('homeDeviceUnitGroups')?.deviceUnits ?? [];
  return units.filter(({ appearanceType, group }) => appearanceType === AppGlobals.LIGHT_TYPE && group?.some(id => groupIds.includes(id)));
}

const queues: Record<string, ReturnType<typeof createQueue>> = {};

/** One at a time for each device: two changes to the same record would each put back what the other has changed. */
export const enqueueRecord = <Result>(bdAddr: string, step: () => Promise<Result>): Promise<Result> => (queues[bdAddr] ??= createQueue())(step);

/** Changes settings in a light's record, which the server only accepts whole. Resolves with all settings; undefined if loading fails. */
export function saveLight(bdAddr: string, unit: number, changes: UnitAttrLightImpl): Promise<UnitAttrLightImpl | undefined> {
  const home = AppGlobals.UUID;
  return enqueueRecord(bdAddr, async () => {
    const { error, attr } = await DeviceUnitService.getDeviceUnit(bdAddr, unit);
    if (error || AppGlobals.UUID !== home) return undefined;
    const light = { ...attr?.light, ...changes };
    const isNews = Object.entries(changes).some(([name, value]) => attr?.light?.[name as keyof UnitAttrLightImpl] !== value);
    if (isNews) await DeviceUnitService.updateDeviceUnit(bdAddr, unit, { attr: { ...attr, light } });
    return light;
  });
}
