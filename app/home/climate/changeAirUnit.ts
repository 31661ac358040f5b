import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AirSystemService } from '../../cloud/services/AirSystemService';
import { MODE_OFF } from '../../commands/AirUtil';
import { changePanelUnit, type AirValue } from '../../commands/changePanelUnit';
import { climateGateway } from '../../commands/climateGateway';
import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { toastShort, withProgress } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { pause } from '../../core/pause';
import type { AirUnit } from '../../core/types/air';
import { requireReachable } from '../../mesh/devices/lookups';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { isSameAirUnit } from './airUnits';
import { firstGeneration, secondGeneration } from './gatewayUnits';

const { MESH_AIR_SYSTEM2_CONTROL_TYPE_ON_OFF, MESH_AIR_SYSTEM2_CONTROL_TYPE_WIND_SPEED, MESH_AIR_SYSTEM2_CONTROL_TYPE_MODE, MESH_AIR_SYSTEM2_CONTROL_TYPE_SETTING_TEMPERATURE } = AirSystemService;

function tellGateway({ id, type, versionType, airSystemName }: AirUnit, name: AirValue, value: number): Promise<boolean> {
  const command = name === 'mode' && value === MODE_OFF ? { id, action: 'onoff', value: 0 } as const
    : { id, action: name === 'settingTemperature' ? 'temperature' : name, value } as const;
  return versionType === 'system1' ? climateGateway.control({ ...command, type }) : climateGateway.control2({ ...command, name: airSystemName });
}

const ASK_BACK_MS = 1000;
const MOST_QUESTIONS = 3;

/** The units that the gateway reports in the same list; undefined if it doesn't answer over any transport. */
export async function unitsOfSameGeneration({ versionType }: AirUnit): Promise<AirUnit[] | undefined> {
  if (versionType === 'system1') {
    const reported = await climateGateway.units();
    return reported && firstGeneration(reported);
  }
  const reported = await climateGateway.units2();
  return reported && secondGeneration(reported);
}

/** Asks whether a slow gateway has applied the value after its timeout. If it still answers on the LAN, it has rejected the value. */
async function wasAppliedAfterTimeout(unit: AirUnit, name: AirValue, value: number): Promise<boolean> {
  if (RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY) return false;
  const isSameMesh = sameMeshCheck();
  for (let question = 0; question < MOST_QUESTIONS; question++) {
    await pause(ASK_BACK_MS);
    if (!isSameMesh()) return false;
    const units = await unitsOfSameGeneration(unit);
    if (!units) return false;
    if (units.find(other => isSameAirUnit(other, unit))?.[name] === value) return true;
  }
  return false;
}

/** The server's id of the unit: the record's id in the first generation, the unit's number in the second. */
async function serverIdOf({ id, uid, versionType, systemType }: AirUnit): Promise<{ id?: string | number; error?: string | null }> {
  if (versionType !== 'system1') return { id };
  if (uid) return { id: uid };
  const { uid: found, error } = await HomeApiV5Table.airSystemGetByParam({ homeUid: AppGlobals.UUID, index: id, systemType });
  return { id: found, error };
}

/** Resolves with the server's error message, if any. */
async function tellServer(unit: AirUnit, name: AirValue, value: number): Promise<string | null | undefined> {
  const { id, error } = await serverIdOf(unit);
  if (error) return error;
  const { versionType, airSystemName } = unit;
  const tell = (number: number, onOff: boolean, windSpeed: number, mode: number, temperature: number, text: string) =>
    AirSystemService.controlSystem(id!, number, onOff, windSpeed, mode, temperature, versionType, airSystemName, text);
  const reply = await (name === 'settingTemperature' ? tell(MESH_AIR_SYSTEM2_CONTROL_TYPE_SETTING_TEMPERATURE, true, 0, 0, value, name)
    : name === 'windSpeed' ? tell(MESH_AIR_SYSTEM2_CONTROL_TYPE_WIND_SPEED, true, value, value, 0, name)
    : value === MODE_OFF ? tell(MESH_AIR_SYSTEM2_CONTROL_TYPE_ON_OFF, false, value, 0, 0, 'onOff')
    : tell(MESH_AIR_SYSTEM2_CONTROL_TYPE_MODE, true, value, value, 0, name));
  return reply.error;
}

/** Panels are told over the mesh. Units behind an air gateway are told by the home gateway if it answers on the LAN, else by the server. */
async function sendChange(unit: AirUnit, name: AirValue, value: number): Promise<string | null | undefined> {
  if (unit.type !== 'HVAC' && !RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY) return tellServer(unit, name, value);
  const isTaken = unit.type === 'HVAC' ? await changePanelUnit(unit, name, value)
    : await tellGateway(unit, name, value) || await wasAppliedAfterTimeout(unit, name, value);
  return isTaken ? undefined : MessageCatalog.t('toast29');
}

/** True if the unit has accepted the value. The user is shown the result. */
export async function changeAirUnit(unit: AirUnit, name: AirValue, value: number): Promise<boolean> {
  if (unit.type === 'HVAC' && !requireReachable(String(unit.id))) return false;
  const refusal = await withProgress(sendChange(unit, name, value));
  toastShort(refusal || MessageCatalog.t('toast28'));
  return !refusal;
}
