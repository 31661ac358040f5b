import type { Screen } from '../core/Screen';
import { senderAddress } from '../mesh/control/sender';

/** Calls `take` when another phone has reassigned a key of the panel, or changed what the sensor controls. */
export function onChangedByOtherPhone(page: Pick<Screen<object>, 'on'>, btAddr: string, take: () => void): void {
  page.on('button_setting_status', reply => {
    if (reply.status === 0 && !reply.isOwn && senderAddress(reply) === btAddr) take();
  });
}
