import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Aedes } from 'aedes';
import type { GatewayHttpReply, GatewayHttpRequest } from '../../app/core/types/remote';
import type { Installation, Reply, Request } from '../installation';
import { GatewayAirSystems } from './airSystems';
import { GatewayFirmware } from './firmware';
import { GatewayLogFiles } from './logFiles';
import { GatewayMusic } from './music';
import { GatewayScenes } from './scenes';
import type { Services } from './services';

/** The gateway's HTTP ports, as the app knows them. */
const HTTP_PORTS = ['9090', '8098', '8096', '8100', '8070'];
const OWN_SERVER_TIMEOUT_MS = 5000;

export interface GatewayMesh {
  meshId: string;
  online: boolean;
  numberS: number;
}

/**
 * The home gateway's HTTP side. Its services stand in the installation's routes under
 * "/lan/PORT/path", where tests let them fail; clients reach them through ports of its own.
 */
export class HomeGateway {
  readonly scenes = new GatewayScenes();
  readonly airSystems = new GatewayAirSystems();
  readonly music = new GatewayMusic();
  readonly firmware = new GatewayFirmware();
  readonly logFiles = new GatewayLogFiles();
  /** Open ports by the number that the app knows, for `settings.lanPorts`. */
  readonly ports: Record<string, string> = {};

  private readonly servers: Server[] = [];
  private readonly services: Services;

  constructor(
    private readonly installation: Installation,
    public homeUid: string,
    private readonly meshes: () => GatewayMesh[],
  ) {
    this.services = {
      ...this.scenes.services,
      ...this.airSystems.services,
      ...this.music.services,
      ...this.firmware.services,
      ...this.logFiles.services,
      '8098 GET /api-gateway-mqtt/v1/meshS/numberS': () => ({ meshNumberS: this.meshes() }),
      '8070 GET /uart/v2/HomeUid': () => ({ homeUid: this.homeUid }),
    };
    installation.route('gateway', '/lan/', request => this.serve(request));
    installation.onStop(() => this.stop());
  }

  async listen(): Promise<void> {
    for (const port of HTTP_PORTS) {
      const server = createServer((request, response) => {
        request.url = `/lan/${port}${request.url}`;
        void this.installation.answer(request, response);
      });
      await new Promise<void>((resolve, reject) => server.once('error', reject).listen(0, resolve));
      this.servers.push(server);
      this.ports[port] = String((server.address() as AddressInfo).port);
    }
  }

  /** Answers requests that travel through the cloud broker, by asking its own server. */
  attachTo(broker: Aedes): void {
    broker.subscribe('server/+/RX', ({ topic, payload }, done) => {
      done();
      if (topic === `server/${this.homeUid}/RX`) void this.answerTunnel(broker, JSON.parse(payload.toString()) as GatewayHttpRequest);
    }, () => {});
  }

  private async answerTunnel(broker: Aedes, { header, payload }: GatewayHttpRequest): Promise<void> {
    const answer: GatewayHttpReply = { header: { ...header, messageType: 'response' }, payload: await this.perform(header, payload) };
    broker.publish({
      cmd: 'publish', topic: `server/${this.homeUid}/TX`, payload: JSON.stringify(answer), qos: 0, retain: false, dup: false,
    }, () => {});
  }

  private async perform({ resourceType }: GatewayHttpRequest['header'], asked: GatewayHttpRequest['payload'] & { path?: string }): Promise<GatewayHttpReply['payload']> {
    if (resourceType === 'filePath') return { filePaths: this.logFiles.entriesOf(asked.path ?? '') };
    if (resourceType === 'log') return this.logFiles.upload(asked.path ?? '');
    const url = new URL(asked.url);
    url.port = this.ports[url.port] ?? url.port;
    try {
      const reply = await fetch(url, {
        method: asked.method.toUpperCase(),
        headers: { 'content-type': 'application/json' },
        body: asked.method === 'get' ? undefined : asked.body,
        signal: AbortSignal.timeout(OWN_SERVER_TIMEOUT_MS),
      });
      return { status: reply.status, body: await reply.text() };
    } catch {
      return { status: 'outTime' };
    }
  }

  private serve({ method, path, query, body }: Request): Reply {
    const [, , port, ...segments] = path.split('/');
    const service = this.services[`${port} ${method} /${segments.join('/')}`];
    if (!service) return { status: 404 };
    return { body: service((body && typeof body === 'object' ? body : {}) as Record<string, unknown>, query) };
  }

  private async stop(): Promise<void> {
    for (const server of this.servers) {
      server.closeAllConnections();
      await new Promise(resolve => server.close(resolve));
    }
  }
}
