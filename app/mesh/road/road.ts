import { AppGlobals } from '../../core/AppGlobals';
import { observable, usePart } from '../../core/observable';
import { QxBleApi } from '../QxBleApi';

/** By which road the phone reaches the lamps of the home. */
export type Road =
  /** The phone's own: it is in the mesh itself, or tries to be. */
  | 'bluetooth'
  /** The cloud's broker takes the frames to the gateway of the home. */
  | 'cloud'
  /** The broker of the gateways on the LAN takes them, for every mesh of the home. The phone is in none. */
  | 'lan'
  /** That broker is connected, but for a while the phone sends by itself: only so it can add a device. */
  | 'bluetoothBesideLan';

const road = observable<Road>('bluetooth');

const NO_ADDRESS = [0, 0, 0, 0];

/** Nothing else changes the road. On the remote ones the bridge hands its frames to the app instead of sending them. */
export function takeRoad(next: Road): void {
  road.set(next);
  if (isOnLan()) QxBleApi.exitNet();
  if (!isOwnLink()) QxBleApi.setPhoneVAddr(NO_ADDRESS);
  QxBleApi.setDataTransmitByBLE(isOwnLink());
}

export const isOnBluetooth = (): boolean => road.get() === 'bluetooth';

export const isOnCloud = (): boolean => road.get() === 'cloud';

/** The cloud leads to the home already: a join that fails takes nothing away. */
export const isReachedByCloud = (): boolean => isOnCloud() && AppGlobals.JOIN_MESH === 1;

/** From afar only the cloud leads to the lamps. */
export const isAtHome = (): boolean => AppGlobals.JOIN_MESH === 1 && !isOnCloud();

export const isOnLan = (): boolean => road.get() === 'lan';

/** Gateways on the LAN lead to the home, whoever carries the frames just now. */
export const hasLanBroker = (): boolean => road.get() === 'lan' || road.get() === 'bluetoothBesideLan';

/** The phone sends its frames itself. */
export const isOwnLink = (): boolean => road.get() === 'bluetooth' || road.get() === 'bluetoothBesideLan';

/** Asks one of these questions for what is drawn, and again on the next road: the person may come home with the page open. */
export const useRoad = (question: () => boolean): boolean => usePart(road, question);
