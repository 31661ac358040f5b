import type { Screen } from '../../core/Screen';
import { onChangedByOtherPhone } from '../onChangedByOtherPhone';

/** After the link, the other phone still sends settings to the lamps and the sensor that are not acknowledged. */
const ALL_SET_MS = 2000;

/** Calls `take` once another phone has changed the sensor's setup. */
export const onSensorSet = (page: Pick<Screen<object>, 'on' | 'after'>, btAddr: string, take: () => void): void =>
  onChangedByOtherPhone(page, btAddr, () => page.after('set elsewhere', ALL_SET_MS, take));
