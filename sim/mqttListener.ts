import type { Aedes } from 'aedes';
import { createServer as createHttpServer, type IncomingMessage } from 'node:http';
import { createServer, type AddressInfo, type Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { createWebSocketStream, WebSocketServer } from 'ws';

const MQTT_CONNECT = 0x10;

/** As after a change of network: the connection no longer carries data in either direction, but the client doesn't notice. */
export function silence(visitor: Duplex): void {
  visitor.removeAllListeners('data').removeAllListeners('readable').pause();
  visitor.write = () => true;
}

/** Lets clients in to a broker, by plain TCP and, for browsers, by WebSocket. */
export class MqttListener {
  private readonly visitors = new Set<Duplex>();
  private readonly webSockets = new WebSocketServer({ noServer: true, handleProtocols: () => 'mqtt' });
  isShut = false;
  /** One port takes both: the first byte tells which. */
  private readonly tcp = createServer(socket => this.greet(socket));
  private readonly http = createHttpServer().on('upgrade', (request, socket, head) => this.upgrade(request, socket, head));

  constructor(private readonly broker: Aedes) {
    // The broker completes an unsubscription a turn later, and would until then ignore a new subscription to the same topic.
    const unsubscribe = broker.unsubscribe.bind(broker);
    broker.unsubscribe = (topic, deliver, done) => {
      unsubscribe(topic, deliver, () => {});
      done();
    };
  }

  get port(): number {
    return (this.tcp.address() as AddressInfo).port;
  }

  async listen(port = 0, host = '127.0.0.1'): Promise<void> {
    await new Promise<void>((resolve, reject) => this.tcp.once('error', reject).listen(port, host, resolve));
  }

  readonly upgrade = (request: IncomingMessage, socket: Duplex, head: Buffer): void => {
    if (this.isShut) return void socket.destroy();
    this.webSockets.handleUpgrade(request, socket, head, webSocket => this.admit(createWebSocketStream(webSocket), request));
  };

  /** Simulates a broker that is down until `open` is called. Clients are disconnected, or not told if `isSilent`, as after a power cut. */
  shut(isSilent = false): void {
    this.isShut = true;
    if (isSilent) this.cutOff();
    else for (const visitor of this.visitors) visitor.destroy();
  }

  open(): void {
    this.isShut = false;
  }

  cutOff(): void {
    this.visitors.forEach(silence);
  }

  async stop(): Promise<void> {
    this.shut();
    this.webSockets.close();
    await new Promise<void>(resolve => this.tcp.close(() => resolve()));
    await new Promise<void>(resolve => this.broker.close(resolve));
  }

  private greet(socket: Socket): void {
    this.watch(socket);
    if (this.isShut) return void socket.destroy();
    socket.once('data', first => {
      socket.pause();
      socket.unshift(first);
      if (first[0] === MQTT_CONNECT) this.admit(socket);
      else this.http.emit('connection', socket);
      process.nextTick(() => socket.resume());
    });
  }

  admit(stream: Duplex, request?: IncomingMessage): void {
    if (this.isShut) return void stream.destroy();
    this.watch(stream);
    // The broker calls `read()` once per event. Since Node.js 26 that returns only the first chunk, unless it is given a length.
    const read = stream.read.bind(stream);
    stream.read = size => read(size ?? (stream.readableLength || size));
    this.broker.handle(stream, request);
  }

  /** Remembers the connection so that `shut` closes it, even if it never sends anything. */
  private watch(stream: Duplex): void {
    if (this.visitors.has(stream)) return;
    this.visitors.add(stream);
    stream.on('error', () => stream.destroy());
    stream.on('close', () => this.visitors.delete(stream));
  }
}
