import { AirUtil, ALL_INDOOR_UNITS, MODE_OFF } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import type { AirUnit } from '../../core/types/air';
import type { DeviceUnit } from '../../core/types/cloud';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { getDeviceCid, getDevicePid } from '../../mesh/devices/products';
import type { CloudUnits } from '../data/cloudUnits';

const { AIR_HVAC_TYPE, CURTAIN_GROUP_NUM, SENSOR_GROUP_NUM } = AppGlobals;

/** Panels are in the room's own group, or in that of its sensors. */
function roomOf(groups: readonly number[] = []): number {
  const room = groups.find(id => id !== CURTAIN_GROUP_NUM) ?? CURTAIN_GROUP_NUM;
  return room > CURTAIN_GROUP_NUM && room < SENSOR_GROUP_NUM ? room - CURTAIN_GROUP_NUM : room;
}

/** State of a unit until its panel has reported it. */
const silentUnit = {
  systemType: 'HVAC', type: 'HVAC', versionType: 'HVAC', airTypeData: [], roomName: '', bind: false,
  onOff: false, mode: MODE_OFF, initMode: MODE_OFF, windSpeed: 1, settingTemperature: 16, environmentTemperature: 26,
} as const;

interface Mesh {
  isOnline(btAddr: string): boolean;
  /** The units as shown before. */
  known: readonly AirUnit[];
}

const isAirPanel = ([{ appearanceType }]: readonly DeviceUnit[]): boolean => appearanceType === AIR_HVAC_TYPE;

export const airPanels = ({ ofDevice }: CloudUnits): string[] => [...ofDevice].flatMap(([btAddr, records]) => (isAirPanel(records) ? btAddr : []));

/**
 * Units of one air type that panels drive: a plain panel has one unit per type, a gateway panel up to 64 air conditioners
 * and a unit that stands for all. Which of those exist is reported by the panel itself.
 */
export function panelUnits({ ofDevice }: CloudUnits, airType: number, { isOnline, known }: Mesh): AirUnit[] {
  const before = new Map(known.map(unit => [`${unit.id} ${unit.airIndex}`, unit]));
  const units: AirUnit[] = [];
  for (const [btAddr, records] of ofDevice) {
    if (!isAirPanel(records)) continue;
    const isLine = isOnline(btAddr);
    const nameOf = indoorUnitNames(records);
    for (const record of records) {
      const isIndoor = DeviceFunctionByPidCidUtil.isAirIracc(record.pid, record.cid);
      const isWhole = isIndoor && record.unit === ALL_INDOOR_UNITS;
      if (isIndoor ? airType !== AirUtil.TYPE_AC || !(isLine || isWhole) : !record.visible || record.unit !== airType - 1) continue;
      const stood = before.get(`${btAddr} ${record.unit}`) ?? { ...silentUnit, visible: !isIndoor || isWhole };
      units.push({ ...stood, ...ownOf(record, isIndoor ? nameOf(record) : record.name), airType, isLine });
    }
    // A gateway panel may have reported units before their records arrive.
    if (isLine) units.push(...known.filter(({ id, airIndex }) => id === btAddr && !records.some(({ unit }) => unit === airIndex)));
  }
  return units;
}

/** Indoor units are initially all named like their panel. Shared names get the unit's number in front, to tell the units apart. */
export function indoorUnitNames(records: readonly Pick<DeviceUnit, 'name'>[]): (record: Pick<DeviceUnit, 'unit' | 'name'>) => string {
  const known = new Set<string>();
  const shared = new Set<string>();
  for (const { name } of records) (known.has(name) ? shared : known).add(name);
  return ({ unit, name }) => (unit !== ALL_INDOOR_UNITS && shared.has(name) ? `${unit}(${name})` : name);
}

const ownOf = ({ bdAddr, unit, name: airSystemName, group, pid, cid }: DeviceUnit, name: string) => ({
  id: bdAddr, airIndex: unit, name, airSystemName, roomId: roomOf(group), pid, cid,
});

/** A unit that its panel reports before there is a record. */
export const unitOfReport = (btAddr: string) => (reported: Pick<AirUnit, 'airIndex' | 'onOff' | 'mode' | 'windSpeed' | 'settingTemperature' | 'environmentTemperature'>): AirUnit => ({
  ...silentUnit, ...reported, id: btAddr, name: String(reported.airIndex), airType: AirUtil.TYPE_AC, airSystemName: '', roomId: CURTAIN_GROUP_NUM,
  isLine: true, visible: true, pid: getDevicePid(btAddr), cid: getDeviceCid(btAddr),
});
