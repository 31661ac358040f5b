import { list, u32 } from '../../core/frame';
import { plainTelling } from './setting';

/** Usage statistics of a battery device, on the maker's own vendor operation 5. */

export const LOW_POWER_OPERATING_STATUS_GET = 134;
export const LOW_POWER_OPERATING_STATUS_RET = 135;
export const LOW_POWER_OPERATING_STATUS_CLEAR = 136;

/** Both times in seconds; panels also report how often each key was pressed. */
export const operatingStatus = plainTelling([LOW_POWER_OPERATING_STATUS_GET, LOW_POWER_OPERATING_STATUS_RET], {
  wakeDuration: u32, totalWorkingHours: u32, presses: list(u32),
});
