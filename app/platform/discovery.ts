import { NativeModules } from 'react-native';
import type Zeroconf from 'react-native-zeroconf';
import { logError } from '../core/log';
import { discovery as announced, type Discovery } from './discovery.web';

export type { LanService } from './discovery.web';

const isIpv4 = (address: string) => /^\d+(\.\d+){3}$/.test(address);

const dnsSd: Discovery = {
  search(found) {
    const { default: Search } = require('react-native-zeroconf') as { default: typeof Zeroconf };
    const search = new Search();
    search.on('error', error => logError('discovery', error));
    search.on('resolved', ({ name, host, port, addresses = [] }) => {
      found({ name, hostName: addresses.find(isIpv4) ?? addresses[0] ?? host, port });
    });
    search.scan('mqtt', 'tcp', 'local.');
    return () => {
      search.stop();
      search.removeDeviceListeners();
    };
  },
};

export const discovery: Discovery = NativeModules.RNZeroconf ? dnsSd : announced;
