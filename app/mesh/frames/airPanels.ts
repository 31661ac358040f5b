import { block, frame, list, u16be, u8 } from '../../core/frame';
import { btAddress } from './fields';

/** Air panels, and gateways of air systems, tell on an operation of their own what stands behind them. */

export const indoorUnitsGet = (): number[] => [144];
/** Temperatures in tenths of a degree. */
export const indoorUnits = frame([163], {
  units: list(block({ index: u8, onOff: u8, mode: u8, windSpeed: u8, settingTemperature: u16be, environmentTemperature: u16be })),
});

export const panelBindingsGet = (): number[] => [149];
export const BOUND_TO_UNIT = 1;
/** What each panel controls. The address counts only with `BOUND_TO_UNIT`. */
export const panelBindings = frame([151, 254], { bindings: list(block({ type: u8, btAddr: btAddress, index: u8 })) });
