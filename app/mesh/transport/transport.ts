import { AppGlobals } from '../../core/AppGlobals';
import { observable, usePart } from '../../core/observable';
import { QxBleApi } from '../QxBleApi';

/** The transport between the phone and the lamps of the home. */
export type Transport =
  /** The phone's own Bluetooth: it is in the mesh itself, or trying to join. */
  | 'bluetooth'
  /** The cloud's broker forwards frames to the home's gateway. */
  | 'cloud'
  /** The LAN broker of the gateways forwards frames, for every mesh of the home. The phone itself is in none. */
  | 'lan'
  /** The LAN broker is connected, but for a while the phone sends over Bluetooth, which is the only way to add a device. */
  | 'bluetoothBesideLan';

const transport = observable<Transport>('bluetooth');

const NO_ADDRESS = [0, 0, 0, 0];

/** The only function that changes the transport. On a remote one, the bridge passes its frames to the app instead of sending them. */
export function setTransport(next: Transport): void {
  transport.set(next);
  if (isOnLan()) QxBleApi.exitNet();
  if (!isOwnLink()) QxBleApi.setPhoneVAddr(NO_ADDRESS);
  QxBleApi.setDataTransmitByBLE(isOwnLink());
}

export const isOnBluetooth = (): boolean => transport.get() === 'bluetooth';

export const isOnCloud = (): boolean => transport.get() === 'cloud';

/** The cloud already reaches the home, so a failed Bluetooth join loses nothing. */
export const isReachedByCloud = (): boolean => isOnCloud() && AppGlobals.JOIN_MESH === 1;

/** Away from home, only the cloud reaches the lamps. */
export const isAtHome = (): boolean => AppGlobals.JOIN_MESH === 1 && !isOnCloud();

export const isOnLan = (): boolean => transport.get() === 'lan';

/** Gateways on the LAN reach the home, whichever transport carries the frames at the moment. */
export const hasLanBroker = (): boolean => transport.get() === 'lan' || transport.get() === 'bluetoothBesideLan';

/** The phone sends its frames over Bluetooth. */
export const isOwnLink = (): boolean => transport.get() === 'bluetooth' || transport.get() === 'bluetoothBesideLan';

/** Re-renders when the answer changes: the transport may change while the page is open. */
export const useTransport = (question: () => boolean): boolean => usePart(transport, question);
