import { isDemo } from '../../core/conditions';
import { isOnCloud, useRoad } from '../../mesh/road/road';

/** The phone adds a device by itself: not from afar, and not in the virtual experience. */
export const canAdd = (): boolean => !isDemo() && !isOnCloud();

/** For what is drawn: the person may come home with the page open. */
export const useCanAdd = (): boolean => useRoad(canAdd);
