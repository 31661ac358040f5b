import { AppGlobals } from '../../core/AppGlobals';
import { kindOfProduct, type KnownKind } from '../../core/deviceKinds';
import { DeviceFunctionByPidCidUtil } from './DeviceFunctionByPidCidUtil';
import { getApperance, getFuncSupport } from './products';

export interface Abilities {
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
  isOnOff: boolean;
}

/** Abilities of every unit of the product. */
export const productAbilities = (pid: number, cid: number): Abilities => abilitiesOf(getFuncSupport(cid, pid));

/** What the app needs to know about a product, looked up once for all its devices. */
export interface UnitRules {
  appearance: number;
  kind: KnownKind;
  abilities: Abilities;
  /** Abilities of the lamp's units after the first, if they differ. */
  unitAbilities: Abilities[];
  /** The device can be a switch or a sensor, and is shown as both. */
  isConvertible: boolean;
  /** The second unit controls the slats. */
  hasAngle: boolean;
  /** The second unit is the sensor's own load. */
  hasSensorLoad: boolean;
  showsOneUnit: boolean;
}

function abilitiesOf(functions: readonly number[]): Abilities {
  return {
    isHsl: functions.includes(AppGlobals.QX_PROFILE_FUNCTION_ID_HSL) || functions.includes(AppGlobals.QX_PROFILE_FUNCTION_ID_HSL1),
    isCtl: functions.includes(AppGlobals.QX_PROFILE_FUNCTION_ID_CTL),
    isLevel: functions.includes(AppGlobals.QX_PROFILE_FUNCTION_ID_LEVEL),
    isOnOff: functions.includes(AppGlobals.QX_PROFILE_FUNCTION_ID_ONOFF),
  };
}

function kindOf(appearance: number, isOnOff: boolean, pid: number, cid: number): KnownKind {
  switch (appearance) {
    case AppGlobals.APPEARANCE_AIR_PANEL: return AppGlobals.AIR_HVAC_TYPE;
    // A switch with a load is shown as the light that it switches.
    case AppGlobals.APPEARANCE_MOTORIZED_SWITCH: return isOnOff ? AppGlobals.LIGHT_TYPE : AppGlobals.SWITCH_TYPE;
    case AppGlobals.APPEARANCE_NETWORK_DEVICE:
      if (DeviceFunctionByPidCidUtil.isModule485(pid, cid)) return AppGlobals.MODULE485;
      return DeviceFunctionByPidCidUtil.isPaldrix(pid, cid) ? AppGlobals.GATE_WAY_PALDRIX : AppGlobals.GATE_WAY;
    default: return kindOfProduct(appearance) ?? AppGlobals.LIGHT_TYPE;
  }
}

/** Undefined for an unlisted product, whose devices don't appear in any list. */
export function unitRules(pid: number, cid: number): UnitRules | undefined {
  const appearance = getApperance(cid, pid);
  if (!appearance) return undefined;
  const is = DeviceFunctionByPidCidUtil;
  const isNetworkDevice = appearance === AppGlobals.APPEARANCE_NETWORK_DEVICE;
  const isConvertible = is.isSwitchSensorChangePid(pid, cid);
  const hasAngle = is.isDreamCurtain(pid, cid) || is.isRollerShutterWithAngleCurtain(pid, cid);
  const abilities = productAbilities(pid, cid);
  if (isNetworkDevice) abilities.isLevel = true;
  return {
    appearance,
    kind: isConvertible ? AppGlobals.LIGHT_TYPE : kindOf(appearance, abilities.isOnOff, pid, cid),
    abilities,
    unitAbilities: appearance === AppGlobals.APPEARANCE_GENERIC_LIGHT_SOURCE ? is.getLightLayoutUnit(pid, cid).map(abilitiesOf) : [],
    isConvertible,
    hasAngle,
    hasSensorLoad: is.isMultipleLoadsSensor(pid, cid),
    showsOneUnit: hasAngle || is.isMultipleLoadsShowOne(pid, cid) || is.isWelmora(pid, cid),
  };
}
