import { TurboModuleRegistry } from 'react-native';
import type BleManager from 'react-native-ble-manager';
import { logError } from '../core/log';

/** The phone's Bluetooth adapter. */
export const bluetooth = {
  /** Reports the adapter's state, such as "on" or "off", now and at every change, until the returned function is called. */
  watch(changed: (state: string) => void): () => void {
    if (!TurboModuleRegistry.get('BleManager')) return () => {};
    const { default: manager } = require('react-native-ble-manager') as { default: typeof BleManager };
    const subscription = manager.onDidUpdateState(({ state }) => changed(state));
    // The app itself decides when to ask the user to turn Bluetooth on.
    manager.start({ showAlert: false }).then(() => manager.checkState()).catch(error => logError('bluetooth', error));
    return () => subscription.remove();
  },
};
