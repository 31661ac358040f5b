import type { Screen } from '../core/Screen';
import { senderAddress } from '../mesh/control/sender';

/** Tells the page when another phone has given the panel a new key, or the sensor something else to drive. */
export function onSetElsewhere(page: Pick<Screen<object>, 'on'>, btAddr: string, take: () => void): void {
  page.on('button_setting_status', reply => {
    if (reply.status === 0 && !reply.isOwn && senderAddress(reply) === btAddr) take();
  });
}
