import { AppGlobals } from '../core/AppGlobals';

/** Groups devices by their firmware's application id. */
export const AppIdUtil = {
  /** Devices whose load faults cause no alert; 0 is a device that is not on the mesh. */
  HARD_FAULT_NOT_TIP: [0, 61751] as readonly number[],

  isGateway: (appId: number): boolean => AppGlobals.GATE_WAY_APPID.includes(appId),
  isBridge: (appId: number): boolean => AppGlobals.BRIDGE_APPID.includes(appId),

  // devices with a default name of their own
  SHE_LIGHT: [61748, 61721, 61768, 61706] as readonly number[],
  CIXI_LIGHT: [61957] as readonly number[],
  TONG_LIGHT: [61738] as readonly number[],
  GUIDAOSHE_LIGHT: [61747] as readonly number[],
  DAI_LIGHT: [61757, 61751] as readonly number[],
  QIUPAO_LIGHT: [61698, 61788] as readonly number[],
  KAIHE_CURTAIN: [61700] as readonly number[],
  JUAN_CURTAIN: [61718] as readonly number[],
  EXIST_SENSOR: [61722] as readonly number[],
};
