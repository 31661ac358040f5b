import type { Aedes } from 'aedes';
import { withTimeout } from '../../app/core/withTimeout';
import type { GatewayHttpReply, GatewayHttpRequest } from '../../app/core/types/remote';
import { parse, type Installation, type Reply, type Request } from '../installation';
import { GatewayAirSystems } from './airSystems';
import { GatewayFirmware } from './firmware';
import { GatewayLogFiles } from './logFiles';
import { GatewayMusic } from './music';
import { GatewayScenes } from './scenes';
import type { Services } from './services';

const OWN_SERVER_TIMEOUT_MS = 5000;

const pick = <Whole extends object, Name extends keyof Whole>(whole: Whole, ...names: Name[]) =>
  Object.fromEntries(names.map(name => [name, whole[name]])) as Pick<Whole, Name>;

/** What outlives a restart. */
export type GatewayMemory = HomeGateway['memory'];

interface GatewayMesh {
  meshId: string;
  online: boolean;
  numberS: number;
}

/**
 * The HTTP services of a home's gateway, registered as routes of the installation under
 * "/lan/HOME/PORT/path", where tests can make them fail. Requests from the LAN and the cloud end there.
 */
export class HomeGateway {
  readonly scenes = new GatewayScenes();
  readonly airSystems = new GatewayAirSystems();
  readonly music = new GatewayMusic();
  readonly firmware = new GatewayFirmware();
  readonly logFiles = new GatewayLogFiles();

  /** Called after every request that may have written. */
  changed = () => {};

  private readonly services: Services;

  constructor(private readonly installation: Installation, readonly homeUid: string, meshes: () => GatewayMesh[], remembered?: GatewayMemory) {
    for (const [name, kept] of Object.entries(remembered ?? {})) Object.assign(this[name as keyof GatewayMemory], kept);
    this.scenes.driveAir = action => this.airSystems.follow(action);
    this.services = {
      ...this.scenes.services,
      ...this.airSystems.services,
      ...this.music.services,
      ...this.firmware.services,
      ...this.logFiles.services,
      '8098 GET /api-gateway-mqtt/v1/meshS/numberS': () => ({ meshNumberS: meshes() }),
      '8070 GET /uart/v2/HomeUid': () => ({ homeUid }),
      // For clients that only check whether the gateway is reachable.
      '9090 GET /': () => ({}),
    };
    installation.route('gateway', `${this.route}/`, request => this.serve(request));
  }

  get memory() {
    return {
      scenes: pick(this.scenes, 'document', 'homekit'),
      airSystems: pick(this.airSystems, 'addresses', 'units', 'iraccDevices', 'ovd8Devices', 'bind', 'gateways2', 'units2', 'names2', 'bind2'),
      music: pick(this.music, 'systems'),
      firmware: pick(this.firmware, 'info', 'update', 'automatic'),
    };
  }

  get route(): string {
    return `/lan/${this.homeUid}`;
  }

  /** Answers requests that arrive through the cloud's broker, from the same services as on the LAN. */
  attachTo(broker: Aedes): void {
    broker.subscribe(`server/${this.homeUid}/RX`, ({ payload }, done) => {
      done();
      void this.installation.handle('gateway', () => this.answerTunnel(broker, JSON.parse(payload.toString()) as GatewayHttpRequest));
    }, () => {});
  }

  private async answerTunnel(broker: Aedes, { header, payload }: GatewayHttpRequest): Promise<void> {
    const answer: GatewayHttpReply = { header: { ...header, messageType: 'response' }, payload: await this.perform(header, payload) };
    broker.publish({
      cmd: 'publish', topic: `server/${this.homeUid}/TX`, payload: JSON.stringify(answer), qos: 0, retain: false, dup: false,
    }, () => {});
  }

  private async perform(
    { resourceType }: GatewayHttpRequest['header'],
    asked: GatewayHttpRequest['payload'] & { path?: string },
  ): Promise<GatewayHttpReply['payload']> {
    if (resourceType === 'filePath') return { filePaths: this.logFiles.entriesOf(asked.path ?? '') };
    if (resourceType === 'log') return this.logFiles.upload(asked.path ?? '');
    const { port, pathname, search, searchParams: query } = new URL(asked.url);
    const request = { method: asked.method.toUpperCase(), path: `${this.route}/${port}${pathname}`, search, query, headers: {}, body: asked.method === 'get' ? undefined : parse(asked.body ?? '') };
    // A request that gets no reply has to run into the timeout.
    const answer = this.installation.serve(request).then(reply => reply ?? new Promise<never>(() => {}));
    const reply = await withTimeout(OWN_SERVER_TIMEOUT_MS, answer);
    if (!reply || reply.isCut) return { status: 'outTime' };
    const { status = 200, body = {} } = reply;
    return { status, body: typeof body === 'string' ? body : JSON.stringify(body) };
  }

  private serve({ method, path, query, body }: Request): Reply {
    const [port, ...segments] = path.slice(this.route.length + 1).split('/');
    const service = this.services[`${port} ${method} /${segments.join('/')}`];
    if (!service) return { status: 404 };
    this.changed();
    return { body: service((body && typeof body === 'object' ? body : {}) as Record<string, unknown>, query) };
  }
}
