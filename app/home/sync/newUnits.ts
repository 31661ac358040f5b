import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceUnit, DeviceUnitAttrImpl } from '../../core/types/cloud';

/** What the cloud's records of a new device begin with. */

/** Sort position after everything that the user has put in order: panels come last. */
export const LAST_PLACE = 2 ** 31 - 1;
export const SENSOR_PLACE = 400;

const attributes: Readonly<Record<string, () => DeviceUnitAttrImpl>> = {
  [AppGlobals.LIGHT_TYPE]: () => ({
    light: { maxBrightness: 100, minBrightness: 0, transitionTime: AppGlobals.SAVE_TRANSITION_TIME, current: 0, maxPower: 0, rhythmEffective: false },
  }),
  [AppGlobals.SWITCH_TYPE]: () => ({ panel: { bgLevel: 0, bgStartHour: 0, bgStartMinute: 0, bgEndHour: 0, bgEndMinute: 0 } }),
  [AppGlobals.SENSOR_TYPE]: () => ({ sensor: { sensitivity: 0 } }),
  [AppGlobals.GATE_WAY]: () => ({ gateWay: { publicKey: false } }),
};

/** By the kind of the unit; a new object each time. */
export const defaultAttributes = (appearanceType: string): DeviceUnitAttrImpl => attributes[appearanceType]?.() ?? {};

type Known = Pick<DeviceUnit, 'bdAddr' | 'unit' | 'name' | 'appearanceType' | 'sort' | 'pid' | 'cid' | 'appId'>;

/** The record of a new unit, as stored in the cloud and in the cache. */
export const newUnit = (known: Known): DeviceUnit => ({ ...known, attr: defaultAttributes(known.appearanceType), visible: true, quick: false });

/** An error without `failure`: the server has this unit already. */
export function createUnit({ bdAddr, unit, appearanceType, sort, visible, quick, attr, name }: DeviceUnit) {
  return DeviceUnitService.createDeviceUnit(bdAddr, { unit, appearanceType, sort, visible, quick, attr, name });
}

/** "1", "2" and so on. */
export const buttonNumbers = (count: number): string[] => Array.from({ length: Math.max(0, count) }, (_, index) => String(index + 1));

/** Creates one record for each name. Each resolves like `createUnit`. */
export function createButtons(bdAddr: string, names: readonly string[]) {
  return Promise.all(names.map((name, index) => DeviceButtonService.createDeviceButton(bdAddr, { action: 'normal', index, name })));
}
