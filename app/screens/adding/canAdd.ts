import { isDemo } from '../../core/conditions';
import { isOnCloud, useTransport } from '../../mesh/transport/transport';

/** The phone itself must reach the new device, so not remotely, and not in the virtual experience. */
export const canAdd = (): boolean => !isDemo() && !isOnCloud();

/** For rendering: the user may come home while the page is open. */
export const useCanAdd = (): boolean => useTransport(canAdd);
