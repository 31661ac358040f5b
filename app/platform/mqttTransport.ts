import { NativeModules } from 'react-native';
import type TcpSockets from 'react-native-tcp-socket';

interface MqttTransport {
  url: string;
  createWebsocket?: () => TcpWebSocket;
}

/** "*.lumeno.example" stands for one name before the dot. */
export const isNameOf = (host: string, name = ''): boolean =>
  name.toLowerCase() === host.toLowerCase() || (name.startsWith('*.') && name.slice(1).toLowerCase() === host.slice(host.indexOf('.')).toLowerCase());

/**
 * A TCP or TLS connection that looks like a WebSocket, the only kind that the MQTT library knows outside Node.
 * Both carry the same MQTT bytes.
 */
class TcpWebSocket {
  readonly OPEN = 1;
  readyState = 0;
  readonly bufferedAmount = 0;
  binaryType = 'arraybuffer';
  onopen?: () => void;
  onclose?: () => void;
  onerror?: (error: unknown) => void;
  onmessage?: (event: { data: unknown }) => void;

  private readonly socket: ReturnType<typeof TcpSockets.createConnection>;

  constructor(sockets: typeof TcpSockets, host: string, port: number, isSecure: boolean) {
    const opened = () => {
      if (!isSecure) return this.opened();
      // The module accepts any valid certificate, so the host name must be checked here.
      this.nameOfPeer().then(name => (isNameOf(host, name) ? this.opened() : this.refuse(`certificate of ${name}`)), error => this.refuse(error));
    };
    this.socket = isSecure ? sockets.connectTLS({ host, port }, opened) : sockets.createConnection({ host, port }, opened);
    this.socket.on('data', data => this.onmessage?.({ data }));
    this.socket.on('error', error => this.onerror?.(error));
    this.socket.on('close', () => {
      this.readyState = 3;
      this.onclose?.();
    });
  }

  private opened(): void {
    this.readyState = this.OPEN;
    this.onopen?.();
  }

  private refuse(error: unknown): void {
    this.onerror?.(error);
    this.socket.destroy();
  }

  private async nameOfPeer(): Promise<string | undefined> {
    const certificate = await (this.socket as unknown as { getPeerCertificate(): Promise<{ subject?: { CN?: string } }> }).getPeerCertificate();
    return certificate?.subject?.CN;
  }

  send(bytes: Uint8Array): void {
    this.socket.write(bytes);
  }

  close(): void {
    this.socket.destroy();
  }
}

/** Gateways speak MQTT over plain TCP. Without a TCP module on the phone, the library uses its own transport. */
export function transportFor(address: string): MqttTransport {
  const [, scheme, host, port] = /^(mqtts?):\/\/([^:/]+):(\d+)/.exec(address) ?? [];
  if (!scheme || !NativeModules.TcpSockets) return { url: address };
  // The module fails to load where its native half is missing.
  const sockets = (require('react-native-tcp-socket') as { default: typeof TcpSockets }).default;
  return { url: `ws://${host}:${port}`, createWebsocket: () => new TcpWebSocket(sockets, host, Number(port), scheme === 'mqtts') };
}
