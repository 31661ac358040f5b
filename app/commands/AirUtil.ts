import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { controlAddress, isAddressText } from '../mesh/control/addressing';
import { DeviceFunctionByPidCidUtil } from '../mesh/devices/DeviceFunctionByPidCidUtil';
import { getDeviceCid, getDevicePid } from '../mesh/devices/products';
import {
  airItemSet, airItemTypes, airStatusGet, EVERY_INDOOR_UNIT, indoorUnitSet, indoorUnitsGet, indoorUnitsSet, IS_ON, KEEPS_HALF, KEEPS_TEMPERATURE,
  meshConfigChanged, panelBindings, POWER_COUNTS,
} from '../mesh/frames/airPanels';
import { VENDOR_OP_LUMENO, VENDOROP_TC } from '../mesh/frames/operations';
import { QxBleApi } from '../mesh/QxBleApi';

/** Maps the panel's mode codes to the app's, where they differ. */
export const panelModes: Partial<Record<number, number>> = { 0: 2, 2: 7, 3: 0 };
/** Returns the panel's code for a mode of the app. */
export const panelMode = (mode: number): number => Number(Object.entries(panelModes).find(([, shown]) => shown === mode)?.[0] ?? mode);
export const MODE_OFF = 8;

/** The number of the unit that stands for all indoor units of a gateway. */
export const ALL_INDOOR_UNITS = 255;

const { TYPE_AC_ONOFF, TYPE_AC_MODE, TYPE_AC_SPEED, TYPE_AC_TEMPERATURE, TYPE_FH_ONOFF, TYPE_FH_TEMPERATURE, TYPE_FA_ONOFF, TYPE_FA_SPEED } = airItemTypes;
const TYPE_AC = 1;

const half = (mode: number, windSpeed: number): number => mode + 16 * windSpeed;

function tell(btAddr: string, data: number[]): void {
  if (isAddressText(btAddr)) QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, VENDOROP_TC, data);
}

const tellItem = (btAddr: string, type: number, value: number): void => tell(btAddr, airItemSet.make({ type, value }));

const tellPanels = (data: number[]): void => QxBleApi.vendorSendGroupsWithMac([AppGlobals.CURTAIN_GROUP_NUM], VENDOROP_TC, data);

/** A gateway gets the number of the unit. All units at once have a frame of their own, which leaves values unchanged that `whole` lacks. */
function tellUnit(btAddr: string, type: number, value: number, airIndex: number, whole: { temperature?: number; modeAndSpeed?: number }): void {
  if (!AirUtil.isAirIraccGateway(btAddr)) tellItem(btAddr, type, value);
  else if (airIndex !== ALL_INDOOR_UNITS) tell(btAddr, indoorUnitSet.make({ index: airIndex, type, value }));
  else tell(btAddr, indoorUnitsSet.make({ airIndex: EVERY_INDOOR_UNIT, unused: 0, temperature: KEEPS_TEMPERATURE, modeAndSpeed: half(KEEPS_HALF, KEEPS_HALF), ...whole }));
}

/** Adds a log line to each operation. */
function logged<Operations extends Record<string, (...values: never[]) => void>>(operations: Operations): Operations {
  return Object.fromEntries(Object.entries(operations).map(([name, say]) => [name, (...values: never[]) => {
    log(`AirUtil${name}:`, ...values);
    say(...values);
  }])) as Operations;
}

export const AirUtil = {
  ...airItemTypes,

  TYPE_AC, TYPE_FH: 2, TYPE_FA: 3,

  /** True for a panel that is the gateway to the indoor units of an air system. */
  isAirIraccGateway: (btAddr: string): boolean => DeviceFunctionByPidCidUtil.isAirIracc(getDevicePid(btAddr), getDeviceCid(btAddr)),

  ...logged({
    // air conditioners: `airIndex` only matters behind a gateway

    acOnOff: (btAddr: string, onOff: number, airIndex: number): void =>
      tellUnit(btAddr, TYPE_AC_ONOFF, onOff, airIndex, { temperature: KEEPS_TEMPERATURE | POWER_COUNTS | (onOff ? IS_ON : 0) }),
    /** `mode` is the panel's code. Sent to all units at once, it also switches them on. */
    acMode: (btAddr: string, mode: number, airIndex: number): void =>
      tellUnit(btAddr, TYPE_AC_MODE, mode, airIndex, { temperature: KEEPS_TEMPERATURE | POWER_COUNTS | IS_ON, modeAndSpeed: half(mode, KEEPS_HALF) }),
    acWindSpeed: (btAddr: string, windSpeed: number, airIndex: number): void =>
      tellUnit(btAddr, TYPE_AC_SPEED, windSpeed, airIndex, { modeAndSpeed: half(KEEPS_HALF, windSpeed) }),
    /** `tenths` of a degree, truncated to whole degrees for all units at once. */
    setAcTemperature: (btAddr: string, tenths: number, airType: number, airIndex: number): void =>
      tellUnit(btAddr, airType === TYPE_AC ? TYPE_AC_TEMPERATURE : TYPE_FH_TEMPERATURE, tenths, airIndex, { temperature: Math.trunc(tenths / 10) & KEEPS_TEMPERATURE }),

    fhOnOff: (btAddr: string, onOff: number): void => tellItem(btAddr, TYPE_FH_ONOFF, onOff),
    faOnOff: (btAddr: string, onOff: number): void => tellItem(btAddr, TYPE_FA_ONOFF, onOff),
    faWindSpeed: (btAddr: string, windSpeed: number): void => tellItem(btAddr, TYPE_FA_SPEED, windSpeed),

    /** Informs every device that scenes, rooms or names have changed; panels with a screen then request them. */
    changeSceneRoom(): void {
      QxBleApi.vendorSend(AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, VENDOR_OP_LUMENO, meshConfigChanged());
    },

    // requests: panels answer with `air_hvac_setting`

    getAirsSetting: (): void => tellPanels(airStatusGet()),
    /** Requests the indoor units behind all panels. */
    getAirsIraccSetting: (): void => tellPanels(indoorUnitsGet()),
    getAirIraccSetting: (btAddr: string): void => tell(btAddr, indoorUnitsGet()),
    /** Requests from every panel which units it controls. */
    getAllTCBindControl(): void {
      QxBleApi.vendorSend(AppGlobals.BROADCAST_BTADDR, AppGlobals.UNIT_MASK_ALL, VENDOROP_TC, panelBindings.get());
    },
  }),
};
