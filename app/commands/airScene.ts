import { AppGlobals } from '../core/AppGlobals';
import { block, list } from '../core/frame';
import { log } from '../core/log';
import { controlAddress } from '../mesh/control/addressing';
import { airItems, indoorSetting, IS_ON, KEEPS_TEMPERATURE, POWER_COUNTS } from '../mesh/frames/airPanels';
import { MeshProfileConst } from '../mesh/profile';
import { QxBleApi } from '../mesh/QxBleApi';
import { AirUtil, MODE_OFF, panelMode } from './AirUtil';

/** Stores the air units of a panel in a scene: the panel keeps all of them as one part. */

/** The server's names for the kinds of air units, by the panel's number for them. */
export const AIR_TYPE_SERVER = ['', 'airConditioner', 'floorHeating', 'ventilationSystem'];

export interface AirSetting {
  /** 1 air conditioner, 2 floor heating, 3 fresh air. */
  airType: number;
  mode: number;
  /** Degrees. */
  settingTemperature: number;
  windSpeed: number;
  airIndex: number;
}

/** For a gateway with several air conditioners. */
const indoorSettings = list(block(indoorSetting));

const relayOf = ({ airIndex, mode, settingTemperature, windSpeed }: AirSetting) => ({
  airIndex, unused: 0,
  ...(mode === MODE_OFF
    ? { temperature: KEEPS_TEMPERATURE | POWER_COUNTS, modeAndSpeed: 0 }
    : { temperature: (Math.trunc(settingTemperature) & KEEPS_TEMPERATURE) | POWER_COUNTS | IS_ON, modeAndSpeed: panelMode(mode) + 16 * windSpeed }),
});

type Item = [type: number, value: number];

function itemsOf({ airType, mode, settingTemperature, windSpeed }: AirSetting): Item[] {
  const items = (power: number, ...settings: Item[]): Item[] => (mode === MODE_OFF ? [[power, 0]] : [[power, 1], ...settings]);
  const temperature = Math.round(10 * settingTemperature);
  switch (airType) {
    case AirUtil.TYPE_AC: return items(AirUtil.TYPE_AC_ONOFF, [AirUtil.TYPE_AC_MODE, panelMode(mode)], [AirUtil.TYPE_AC_SPEED, windSpeed], [AirUtil.TYPE_AC_TEMPERATURE, temperature]);
    case AirUtil.TYPE_FH: return items(AirUtil.TYPE_FH_ONOFF, [AirUtil.TYPE_FH_TEMPERATURE, temperature]);
    case AirUtil.TYPE_FA: return items(AirUtil.TYPE_FA_ONOFF, [AirUtil.TYPE_FA_SPEED, windSpeed]);
    default: return [];
  }
}

/** Replaces what the panel had stored for the scene. */
export function addAirScene(btAddr: string, sceneId: number, units: readonly AirSetting[]): void {
  log('AirUtiladdAirScene:', btAddr, sceneId, units);
  const parameter: number[] = [];
  if (AirUtil.isAirIraccGateway(btAddr)) indoorSettings.write(parameter, units.map(relayOf));
  else airItems.write(parameter, units.flatMap(itemsOf).map(([type, value]) => ({ type, value })));
  QxBleApi.sceneAddWithParameter(controlAddress(btAddr), AppGlobals.UNIT0, sceneId, MeshProfileConst.QX_PROFILE_FUNCTION_ID_VENDOR_START, parameter, 0, 0, AppGlobals.ACK_TYPE_NONE);
}
