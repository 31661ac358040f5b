import { MqttClient, type IClientOptions } from 'mqtt';
import { duplexPair, type Duplex } from 'node:stream';
import type { Settings } from '../app/core/settings';
import { silence } from '../sim/mqttListener';
import type { RunningInstallation } from '../sim/start';
import { pause } from './clock';

const REFUSAL_MS = 500;
const USUAL_PORTS = ['9090', '8098', '8096', '8100', '8070', '1883'];

type Place = 'lan' | 'cloud';

/**
 * One phone's network: the cloud, and at home the gateways on the LAN. There are no real sockets, so that
 * a day runs as fast as the machine allows, and the same way each time.
 */
export class PhoneNetwork {
  isInWifi = true;
  /** Both in the Wi-Fi of the home and outside. */
  hasInternet = true;
  /** One-way delay of each request. */
  tripMs = 30;
  /** The brokers' ends of the phone's connections. */
  private readonly connections = new Map<Duplex, Place>();

  /** `number` tells the phones' requests apart. */
  constructor(private readonly running: RunningInstallation, private readonly number: number) {}

  get settings(): Partial<Settings> {
    const { installation, settings } = this.running;
    const own = JSON.parse(JSON.stringify(settings).replaceAll(new URL(installation.url).host, this.cloudHost)) as Partial<Settings>;
    return { ...own, lanPorts: Object.fromEntries(USUAL_PORTS.map(port => [port, `${this.number}${port}`])) };
  }

  private get cloudHost(): string {
    return `cloud${this.number}`;
  }

  isOf({ hostname, port }: URL): boolean {
    return hostname === this.cloudHost || port === `${this.number}${port.slice(1)}`;
  }

  private gatewayAt(host: string) {
    return [...this.running.lan.gateways.values()].find(gateway => gateway.host === host);
  }

  private leadsTo({ hostname, pathname }: URL): boolean {
    if (hostname !== this.cloudHost) return this.isInWifi && !!this.gatewayAt(hostname)?.isOnLan;
    // Gateways can only be discovered on the LAN.
    return pathname.startsWith('/sim/discovery') ? this.isInWifi : this.reachesCloud;
  }

  /** In the Wi-Fi, this also depends on the internet connection of the home. */
  get reachesCloud(): boolean {
    return this.hasInternet && (!this.isInWifi || this.running.broker.reachesGateways);
  }

  /** In place of `fetch`. */
  async request(url: URL, { method = 'GET', body, headers, signal }: RequestInit = {}): Promise<Response> {
    const isGivenUp = new Promise<never>((_, reject) => signal?.addEventListener('abort', () => reject(new Error('aborted'))));
    return Promise.race([isGivenUp, this.ask(url, { method, headers: headers as Record<string, string> ?? {}, body: body ? JSON.parse(String(body)) as unknown : undefined })]);
  }

  private async ask(url: URL, request: { method: string; headers: Record<string, string>; body: unknown }): Promise<Response> {
    await pause(this.tripMs);
    if (!this.leadsTo(url)) {
      await pause(REFUSAL_MS);
      throw new TypeError(`Nobody is at ${url.href}`);
    }
    const { services } = this.gatewayAt(url.hostname) ?? {};
    const path = services ? `${services.route}/${url.port.slice(1)}${url.pathname}` : url.pathname;
    const names = Object.entries(request.headers).map(([name, value]) => [name.toLowerCase(), value]);
    const reply = await this.running.installation.serve({ ...request, path, search: url.search, query: url.searchParams, headers: Object.fromEntries(names) as Record<string, string> });
    await pause(this.tripMs);
    if (!reply || !this.leadsTo(url)) return new Promise(() => {});
    const { status = 200, headers = {}, body = {}, isCut } = reply;
    const text = async () => {
      if (isCut) throw new TypeError('terminated');
      return typeof body === 'string' ? body : JSON.stringify(body);
    };
    const json = async () => JSON.parse(await text()) as unknown;
    return { ok: status < 300, status, headers: new Headers(headers), text, json } as Response;
  }

  /** In place of the MQTT library's `connect`. */
  readonly connect = (address: string, options: IClientOptions): MqttClient => new MqttClient(() => this.enter(new URL(address)), options);

  private enter(url: URL): Duplex {
    const [near, far] = duplexPair();
    const door = url.hostname === this.cloudHost ? this.running.broker.door : this.gatewayAt(url.hostname)?.broker.door;
    if (!this.leadsTo(url) || !door) {
      void pause(REFUSAL_MS).then(() => near.destroy(new Error(`Nobody is at ${url.href}`)));
      return near;
    }
    this.connections.set(far, url.hostname === this.cloudHost ? 'cloud' : 'lan');
    far.on('close', () => {
      this.connections.delete(far);
      near.destroy();
    });
    near.on('close', () => far.destroy());
    door.admit(far);
    return near;
  }

  /** Cuts the connections to the brokers at this place. With `isSilent`, the phone doesn't notice. */
  lose(place: Place, isSilent: boolean): void {
    for (const [connection, of] of [...this.connections]) {
      if (of !== place) continue;
      if (isSilent) silence(connection);
      else connection.destroy();
    }
  }
}
