import type { MessageKey } from '../core/MessageCatalog';
import { AdvanceSceneConstants } from './AdvanceSceneConstants';

/** Names by code. Some codes have none. */
export type Codes = Partial<Record<number, MessageKey>>;

export const AirSystemConsts = {
  // actions of the scene document
  ACTION_TCMESH: 'tcMesh',
  /** A unit behind an IRACC panel. */
  ACTION_TCMESHS: 'tcMeshs',
  ACTION_AIR_CONDITION: 'airCondition',
  ACTION_AIR_CONDITION_SYSTEM2: 'iraccs',

  /** One air gateway for the home, its units known by id. */
  IRACC_SYSTEM1: 'system1',
  /** Several air gateways, each with a name and units of its own. */
  IRACC_SYSTEM2: 'system2',
  HOMEKIT_GATEWAY_VERSION_SINGLE_IRACC_SYSTEM: 0.37,
  HOMEKIT_GATEWAY_VERSION_SINGLE: 1,
  HOMEKIT_GATEWAY_VERSION_MANY_IRACC_SYSTEM: 3.8,

  // texts by an air unit's own codes
  /** Of a unit behind a panel on the mesh. */
  AIR_MODE_TXT: { 1: 'air_conditioning_mode', 2: 'floor_heating_mode', 3: 'fresh_air_mode' } as Codes,
  MODE: { 0: 'ventilation', 1: 'heating', 2: 'cooling', 3: 'auto', 7: 'dehumidification', 8: 'off' } as Codes,
  /** IRACC units. */
  WIND_SPEED: { 1: 'ultra_low', 2: 'low', 3: 'medium', 4: 'high', 5: 'ultra_high', 10: 'auto' } as Codes,
  /** Orvane units. */
  WIND_SPEED_OVD8: { 1: 'low', 3: 'medium', 5: 'high' } as Codes,
  /** Units behind a panel on the mesh. */
  WIND_SPEED_HVAC: { 0: 'auto', 1: 'low', 2: 'medium', 3: 'high' } as Codes,
} as const;

/** Names of a unit's wind speeds. `airType` is a number for a unit behind a panel on the mesh. */
export function windSpeeds(airType: string | number | undefined): Codes {
  const { WIND_SPEED, WIND_SPEED_HVAC, WIND_SPEED_OVD8 } = AirSystemConsts;
  return typeof airType === 'number' ? WIND_SPEED_HVAC : airType === 'iracc' ? WIND_SPEED : WIND_SPEED_OVD8;
}

/** Whether the home gateway's firmware serves several air gateways. */
export function hasManyIraccSystems(versionText = AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION): boolean {
  const version = versionText.trim() === '' ? NaN : Number(versionText);
  const { HOMEKIT_GATEWAY_VERSION_SINGLE_IRACC_SYSTEM: from, HOMEKIT_GATEWAY_VERSION_SINGLE: to, HOMEKIT_GATEWAY_VERSION_MANY_IRACC_SYSTEM: above } = AirSystemConsts;
  return (version > from && version < to) || version > above;
}
