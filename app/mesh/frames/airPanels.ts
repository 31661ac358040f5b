import { block, frame, list, u16be, u8 } from '../../core/frame';
import { btAddress } from './fields';

/** An air panel says that its state has changed, on the maker's own operation. */
export const AIRCONDITION_CHANGE = 57;
/** Tells every device that scenes or rooms have changed. */
export const meshConfigChanged = (): number[] => [58];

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
