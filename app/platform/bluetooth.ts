import { TurboModuleRegistry } from 'react-native';
import type BleManager from 'react-native-ble-manager';
import { logError } from '../core/log';

/** The phone's Bluetooth adapter. */
export const bluetooth = {
  /** Tells its state, "on", "off" or another name of the platform's: now, and at every change until the returned function is called. */
  watch(changed: (state: string) => void): () => void {
    if (!TurboModuleRegistry.get('BleManager')) return () => {};
    const { default: manager } = require('react-native-ble-manager') as { default: typeof BleManager };
    const subscription = manager.onDidUpdateState(({ state }) => changed(state));
    // Whether to ask the person to switch it on is the app's own decision.
    manager.start({ showAlert: false }).then(() => manager.checkState()).catch(error => logError('bluetooth', error));
    return () => subscription.remove();
  },
};
