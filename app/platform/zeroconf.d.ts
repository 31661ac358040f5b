declare module 'react-native-zeroconf' {
  interface Service {
    name: string;
    host: string;
    port: number;
    addresses?: string[];
  }

  export default class Zeroconf {
    on(event: 'resolved', listener: (service: Service) => void): this;
    on(event: 'error', listener: (error: Error) => void): this;
    scan(type: string, protocol: string, domain: string): void;
    stop(): void;
    removeDeviceListeners(): void;
  }
}
