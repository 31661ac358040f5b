import type { Screen } from '../../core/Screen';
import { onSetElsewhere } from '../onSetElsewhere';

/** After the link its lamps and the sensor hear of the rest, which nobody answers. */
const ALL_SET_MS = 2000;

/** Tells the page once another phone has set the sensor to something else. */
export const onSensorSet = (page: Pick<Screen<object>, 'on' | 'after'>, btAddr: string, take: () => void): void =>
  onSetElsewhere(page, btAddr, () => page.after('set elsewhere', ALL_SET_MS, take));
