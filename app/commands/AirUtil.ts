import { AppGlobals } from '../core/AppGlobals';
import { perMesh } from '../core/lifetimes';
import type { AirUnitView } from '../core/types/mesh';
import { indoorUnits, indoorUnitsGet, meshConfigChanged, panelBindingsGet } from '../mesh/frames/airPanels';
import { VENDOR_OP_LUMENO, VENDOROP_TC } from '../mesh/frames/operations';
import { QxBleApi } from '../mesh/QxBleApi';

/** The app's code of a mode by the panel's; the others are alike. */
export const panelModes: Partial<Record<number, number>> = { 0: 2, 2: 7, 3: 0 };
export const MODE_OFF = 8;
const RECORD_BYTES = 8;

export const AirUtil = perMesh(() => ({
  /** The home's climate is driven by a panel on the mesh. */
  IS_AIR_HVAC: false,
}), {
  // what a climate panel is told, each with a value: air conditioner, floor heating, fresh air
  TYPE_AC_ONOFF: 1, TYPE_AC_MODE: 2, TYPE_AC_SPEED: 3, TYPE_AC_TEMPERATURE: 4,
  TYPE_FH_ONOFF: 7, TYPE_FH_TEMPERATURE: 8,
  TYPE_FA_ONOFF: 12, TYPE_FA_SPEED: 13,

  TYPE_AC: 1, TYPE_FH: 2, TYPE_FA: 3,

  /** Tells every device that scenes, rooms or names have changed; panels with a screen then ask for them. */
  changeSceneRoom(): void {
    QxBleApi.vendorSend(AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, VENDOR_OP_LUMENO, meshConfigChanged());
  },

  /** Every panel answers with the indoor units behind it, as `air_hvac_setting`. */
  getAirsIraccSetting(): void {
    QxBleApi.vendorSendGroup(AppGlobals.CURTAIN_GROUP_NUM, VENDOROP_TC, indoorUnitsGet());
  },

  /** Every panel answers with what it controls, as `air_hvac_setting`. */
  getAllTCBindControl(): void {
    QxBleApi.vendorSend(AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, VENDOROP_TC, panelBindingsGet());
  },

  /** What a panel tells of its indoor units; a last one that was cut short is left out. */
  readIndoorUnits(data: readonly number[]): Pick<AirUnitView, 'airIndex' | 'onOff' | 'mode' | 'windSpeed' | 'settingTemperature' | 'environmentTemperature'>[] {
    const whole = data.slice(0, data.length - ((data.length - 1) % RECORD_BYTES));
    return (indoorUnits.read(whole)?.units ?? []).map(unit => {
      const onOff = (unit.onOff & 15) === 1;
      const mode = unit.mode & 15;
      return {
        airIndex: unit.index, onOff, mode: onOff ? (panelModes[mode] ?? mode) : MODE_OFF, windSpeed: unit.windSpeed & 15,
        settingTemperature: unit.settingTemperature / 10, environmentTemperature: unit.environmentTemperature / 10,
      };
    });
  },
});
