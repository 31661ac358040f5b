import { settings } from '../core/settings';
import type { NetworkInfo } from './network';

const info = (): NetworkInfo => ({ type: navigator.onLine ? 'WIFI' : 'NONE', isConnected: navigator.onLine });

export const network = {
  wifiName: async (): Promise<string> => settings.wifiName,

  async state(): Promise<NetworkInfo> {
    return info();
  },

  onChange(handler: (info: NetworkInfo) => void): () => void {
    const report = () => handler(info());
    window.addEventListener('online', report);
    window.addEventListener('offline', report);
    return () => {
      window.removeEventListener('online', report);
      window.removeEventListener('offline', report);
    };
  },
};
