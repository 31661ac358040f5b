import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { lanHostOf, type SimHome } from '../data/homes';
import type { Installation } from '../installation';
import { commandFrame } from '../mesh/relayFrames';
import type { GatewayMesh } from '../relay';
import { HomeGateway } from './HomeGateway';
import { startLanBroker, type LanBroker } from './LanBroker';

/** What the app expects behind a gateway's address: its HTTP services, and the broker. */
const HTTP_PORTS = ['9090', '8098', '8096', '8100', '8070'];
const BROKER_PORT = '1883';
const EVERYONE = [255, 255, 255, 255];

interface LanGateway {
  host: string;
  services: HomeGateway;
  broker: LanBroker;
  /** Tells DNS-SD of itself. */
  isAnnounced: boolean;
  /** While it is not, only the cloud reaches it. `/sim/lan` takes it off and back. */
  isOnLan: boolean;
  /** Does what the timers of a minute ask for. The gateway's clock does so each minute. */
  runTimers(now: Date): void;
}

export interface Lan {
  /** By the home that they serve. */
  gateways: Map<string, LanGateway>;
  /** Open ports by the number that the app knows, for `settings.lanPorts`. */
  ports: Record<string, string>;
}

/** One gateway for each home. All use the same ports, each at an address of its own. */
export async function startLan(installation: Installation, homes: readonly SimHome[], mesh: GatewayMesh): Promise<Lan> {
  const lan: Lan = { gateways: new Map(), ports: {} };
  installation.route('page', '/sim/discovery', () => ({
    body: [...lan.gateways].filter(([, { isAnnounced, isOnLan }]) => isAnnounced && isOnLan).map(([name, { host, broker }]) => ({ name, hostName: host, port: broker.door.port })),
  }));
  installation.route('page', '/sim/lan', ({ method, body }) => {
    if (method === 'PUT') for (const [home, isOnLan] of Object.entries(body as Record<string, boolean>)) Object.assign(lan.gateways.get(home) ?? {}, { isOnLan });
    return { body: Object.fromEntries([...lan.gateways].map(([home, { isOnLan }]) => [home, isOnLan])) };
  });
  for (const { uid, meshes } of homes) {
    if (!meshes.some(({ devices }) => devices.some(({ model }) => model === 'gateway'))) continue;
    const meshIds = meshes.map(({ meshId }) => meshId);
    const host = lanHostOf(meshIds[0]);
    const services = new HomeGateway(installation, uid, () => meshIds.map(meshId => {
      const numberS = mesh.deviceCount(meshId);
      return { meshId, online: numberS > 0, numberS };
    }));
    const broker = await startLanBroker(installation, mesh, meshIds);
    const { scenes } = services;
    scenes.drive = commands => {
      for (const command of commands) for (const meshId of meshIds) mesh.receiveFrame(commandFrame(command), meshId);
    };
    scenes.tell = () => meshIds.forEach(meshId => mesh.tellOfScenes(meshId));
    scenes.wait = ms => new Promise(resolve => void mesh.clock.after(ms / 1000, resolve));
    const { firmware } = services;
    firmware.after = (seconds, step) => void mesh.clock.after(seconds, step);
    firmware.upgrades = () => meshIds.forEach(meshId => mesh.tellOfUpgrade(meshId));
    // As one that has been asked for its address.
    firmware.restarted = () => meshIds.forEach(meshId => mesh.receiveFrame(commandFrame(['getIpInfo', EVERYONE]), meshId));
    for (const meshId of meshIds) mesh.sceneRunners.set(meshId, scenes);
    const runTimers = (now: Date) => scenes.runTimers(now);
    mesh.onKey((press, meshId) => {
      if (meshIds.includes(meshId)) void installation.heed('gateway', () => scenes.runKey(press));
    });
    installation.onStop(mesh.clock.everyMinute(now => void installation.heed('gateway', () => runTimers(now))));
    const gateway: LanGateway = { host, services, broker, isAnnounced: true, isOnLan: true, runTimers };
    lan.gateways.set(uid, gateway);
    try {
      for (const port of HTTP_PORTS) lan.ports[port] = await listen(installation, gateway, port, lan.ports[port]);
      await broker.door.listen(Number(lan.ports[BROKER_PORT] ?? 0), host);
      lan.ports[BROKER_PORT] = String(broker.door.port);
    } catch {
      // Some systems have one loopback address only. The other homes' gateways still answer through the cloud.
      gateway.isAnnounced = false;
    }
  }
  return lan;
}

async function listen(installation: Installation, gateway: LanGateway, served: string, port = '0'): Promise<string> {
  const server: Server = createServer((request, response) => {
    if (!gateway.isOnLan) return void request.destroy();
    request.url = `${gateway.services.route}/${served}${request.url}`;
    void installation.answer(request, response);
  });
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(Number(port), gateway.host, resolve));
  installation.onStop(async () => {
    server.closeAllConnections();
    await new Promise(resolve => server.close(resolve));
  });
  return String((server.address() as AddressInfo).port);
}
