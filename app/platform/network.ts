import { NativeModules } from 'react-native';
import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';

export interface NetworkInfo {
  /** "WIFI", "CELLULAR", "NONE", … as the platform names it. */
  type: string;
  /** On a network, whether or not the internet answers: a home on a LAN works without it. */
  isConnected: boolean;
}

const infoOf = ({ type, isConnected }: NetworkState): NetworkInfo => ({ type: type ?? 'UNKNOWN', isConnected: isConnected ?? true });

/** Part of the phone's build, as the mesh bridge is. */
interface WifiName {
  read(): Promise<string | null>;
}

export const network = {
  /** Name of the Wi-Fi that the phone is in; empty if the platform doesn't reveal it. */
  async wifiName(): Promise<string> {
    const wifi = NativeModules.WifiName as WifiName | undefined;
    return (await wifi?.read().catch(() => null)) ?? '';
  },

  /** A platform that cannot tell counts as connected. */
  async state(): Promise<NetworkInfo> {
    try {
      return infoOf(await getNetworkStateAsync());
    } catch {
      return infoOf({});
    }
  },

  /** Returns a function that ends the subscription. */
  onChange(handler: (info: NetworkInfo) => void): () => void {
    const subscription = addNetworkStateListener(state => handler(infoOf(state)));
    return () => subscription.remove();
  },
};
