import { AdvanceSceneConstants } from './AdvanceSceneConstants';

export const AirSystemConsts = {
  /** One air gateway for the home, its units known by id. */
  IRACC_SYSTEM1: 'system1',
  /** Several air gateways, each with a name and units of its own. */
  IRACC_SYSTEM2: 'system2',
  HOMEKIT_GATEWAY_VERSION_SINGLE_IRACC_SYSTEM: 0.37,
  HOMEKIT_GATEWAY_VERSION_SINGLE: 1,
  HOMEKIT_GATEWAY_VERSION_MANY_IRACC_SYSTEM: 3.8,
} as const;

/** Whether the home gateway's firmware serves several air gateways. */
export function hasManyIraccSystems(versionText = AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION): boolean {
  const version = versionText.trim() === '' ? NaN : Number(versionText);
  const { HOMEKIT_GATEWAY_VERSION_SINGLE_IRACC_SYSTEM: from, HOMEKIT_GATEWAY_VERSION_SINGLE: to, HOMEKIT_GATEWAY_VERSION_MANY_IRACC_SYSTEM: above } = AirSystemConsts;
  return (version > from && version < to) || version > above;
}
