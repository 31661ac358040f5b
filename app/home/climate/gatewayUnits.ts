import { AirSystemConsts } from '../../cloud/AirSystemConsts';
import type { GatewayAirUnit } from '../../cloud/services/AirSystemService';
import { AirUtil, MODE_OFF } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { editHome, readHome } from '../../core/homeDocuments';
import type { AirUnit } from '../../core/types/air';
import type { AirUnitName } from '../../core/types/gateway';
import type { HomeAirDevice } from '../../core/types/home';
import { isSameAirUnit } from './airUnits';

/** Air units behind the home gateway. The gateway reports their state; the server stores their names and rooms. */

/** A second-generation air gateway as the home gateway reports it. Its units are missing until it has reported them. */
export interface ReportingGateway {
  name: string;
  iraccDeviceStatus?: readonly (Omit<GatewayAirUnit, 'type'> & { bind?: boolean })[];
}

const { IRACC_SYSTEM1, IRACC_SYSTEM2 } = AirSystemConsts;
const GATEWAY_INDEX = -1;
const NOWHERE = -1;

const common = {
  airIndex: 0, airType: AirUtil.TYPE_AC, airTypeData: [], airSystemName: '', roomId: NOWHERE, roomName: '', isLine: true, bind: false, visible: true, pid: 0, cid: 0,
} as const;

/** Values are missing until the unit has reported them. */
const climate = ({ onoff = false, mode = MODE_OFF, windSpeed = 1, settingTemperature = 16, environmentTemperature = 26 }: Partial<GatewayAirUnit>) => ({
  onOff: onoff, initMode: Number(mode), mode: onoff ? Number(mode) : MODE_OFF,
  windSpeed: Number(windSpeed), settingTemperature: Number(settingTemperature), environmentTemperature: Number(environmentTemperature),
});

/** Units without a name are called by their number, plus their gateway's name where there are several. */
export const nameOf = (name: string, id: string | number, airSystemName = ''): string => name || (airSystemName ? `${id}(${airSystemName})` : String(id));

const family = (isIracc: boolean) => (isIracc ? { type: 'iracc', systemType: 'air' } as const : { type: 'ovd8', systemType: 'orvane' } as const);

const named = (names: readonly AirUnitName[], id: string | number) => names.find(known => String(known.id) === String(id));

/** `names` are those of the IRACC gateway, the other has numbers of its own. */
export const firstGeneration = (units: readonly GatewayAirUnit[], names: readonly AirUnitName[] = []): AirUnit[] => units.map(unit => {
  const isIracc = unit.type === 'iracc';
  const given = isIracc ? named(names, unit.id) : undefined;
  return {
    ...common, ...climate(unit), ...family(isIracc), versionType: IRACC_SYSTEM1,
    id: unit.id, name: nameOf(given?.name || unit.name, unit.id), roomId: given?.roomId || common.roomId,
  };
});

export const secondGeneration = (gateways: readonly ReportingGateway[], names: readonly { name: string; subDevices: readonly AirUnitName[] }[] = []): AirUnit[] =>
  gateways.flatMap(({ name: airSystemName, iraccDeviceStatus = [] }) => {
    const own = names.find(({ name }) => name === airSystemName)?.subDevices ?? [];
    return iraccDeviceStatus.map((unit): AirUnit => ({
      ...common, ...climate(unit), ...family(true), versionType: IRACC_SYSTEM2, airSystemName, bind: unit.bind === true,
      id: unit.id, name: nameOf(named(own, unit.id)?.name || unit.name, unit.id, airSystemName), roomId: named(own, unit.id)?.roomId ?? common.roomId,
    }));
  });

function recordedUnit(record: HomeAirDevice): AirUnit {
  const { index: id, uid, systemType, onOff: onoff } = record;
  const airSystemName = 'airSystemName' in record ? record.airSystemName : '';
  const isFirst = record.versionType === IRACC_SYSTEM1;
  return {
    ...common, ...climate({ ...record, onoff }), ...family(!isFirst || systemType !== AppGlobals.SYSTEM_ORVANE),
    versionType: isFirst ? IRACC_SYSTEM1 : IRACC_SYSTEM2, airSystemName, id, name: nameOf(record.name, id, airSystemName), roomId: record.groupId ?? common.roomId, ...(isFirst && { uid }),
  };
}

/** Units are registered on the server without a room. Until the user chooses one, the gateway's room applies. */
export const recordedRoom = (groupId: number | undefined, { roomId }: Pick<AirUnit, 'roomId'>): number => (groupId === undefined || groupId === NOWHERE ? roomId : groupId);

/** Excludes the records of gateways and those of fresh air. */
const isOfUnit = ({ index, systemType }: HomeAirDevice): boolean => index !== GATEWAY_INDEX && systemType !== AppGlobals.SYSTEM_NEW_AIR;

/** Whether the server has a record of the unit, according to the phone's copy. */
export const isRecorded = (unit: AirUnit): boolean =>
  !!readHome('homeAirSystemDevices')?.airSystems?.some(record => isOfUnit(record) && isSameAirUnit(unit, recordedUnit(record)));

/** Changes the phone's copy, as the server's notification of this change arrives later. */
export function keepNamed(unit: AirUnit, { name, roomId: groupId }: Pick<AirUnit, 'name' | 'roomId'>): void {
  editHome('homeAirSystemDevices', ({ airSystems = [] }) => {
    const own = airSystems.find(record => isOfUnit(record) && isSameAirUnit(unit, recordedUnit(record)));
    if (own) Object.assign(own, { name, groupId });
  });
}

/** Adds names and rooms from the server's records. Units that only the server knows are added as stored. */
export function withRecords(units: readonly AirUnit[], records: readonly HomeAirDevice[]): AirUnit[] {
  const recorded = records.filter(isOfUnit).map(recordedUnit);
  const known = units.map(unit => {
    const record = recorded.find(other => isSameAirUnit(unit, other));
    if (!record) return unit;
    const { name, uid } = record;
    const roomId = recordedRoom(record.roomId, unit);
    const isKnown = unit.name === name && unit.roomId === roomId && unit.uid === uid;
    return isKnown ? unit : { ...unit, name, roomId, uid };
  });
  return [...known, ...recorded.filter(record => !units.some(unit => isSameAirUnit(unit, record)))];
}

/** Converts a unit to the format of the gateway's list, which the server expects. */
export const asListed = ({ onOff: onoff, mode, initMode = mode, ...unit }: AirUnit): GatewayAirUnit => ({ ...unit, onoff, mode: initMode });
