import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Installation } from '../installation';
import { commandFrame } from '../mesh/relayFrames';
import type { GatewayMesh } from '../relay';
import { SavedFile, type SaveOptions } from '../savedFile';
import { HomeGateway, type GatewayMemory } from './HomeGateway';
import { startLanBroker, type LanBroker } from './LanBroker';

/** What the app expects behind a gateway's address: its HTTP services, and the broker. */
const HTTP_PORTS = ['9090', '8098', '8096', '8100', '8070'];
const BROKER_PORT = '1883';
const EVERYONE = [255, 255, 255, 255];

interface LanGateway {
  readonly host: string;
  services: HomeGateway;
  broker: LanBroker;
  /** Whether the gateway is announced over DNS-SD. */
  isAnnounced: boolean;
  /** If false, the gateway is only reachable through the cloud. `/sim/lan` changes it. */
  isOnLan: boolean;
  /** Runs the timers that are due in the minute of `now`. The gateway's clock calls it every minute. */
  runTimers(now: Date): void;
}

export interface Lan {
  /** By the home that they serve. */
  gateways: Map<string, LanGateway>;
  /** Ports that are really open, by the port number that the app uses. For `settings.lanPorts`. */
  ports: Record<string, string>;
}

/** Homes can be added while the installation runs. */
interface Home {
  uid: string;
  meshes: readonly { meshId: string }[];
}

/** One gateway for each home that has one in its mesh. All use the same ports, each at an address of its own. */
export async function startLan(
  installation: Installation, mesh: GatewayMesh, homes: readonly Home[], begun: (homeUid: string, gateway: LanGateway) => void, lasting: SaveOptions,
): Promise<Lan> {
  const lan: Lan = { gateways: new Map(), ports: {} };
  const file = new SavedFile(() => Object.fromEntries([...lan.gateways].map(([uid, { services }]) => [uid, services.memory])), lasting);
  const remembered: Record<string, GatewayMemory | undefined> = file.read() ?? {};
  installation.onStop(() => file.save());

  installation.route('page', '/sim/discovery', () => ({
    body: [...lan.gateways].filter(([, { isAnnounced, isOnLan }]) => isAnnounced && isOnLan).map(([name, { host, broker }]) => ({ name, hostName: host, port: broker.door.port })),
  }));
  installation.route('page', '/sim/lan', ({ method, body }) => {
    if (method === 'PUT') for (const [home, isOnLan] of Object.entries(body as Record<string, boolean>)) Object.assign(lan.gateways.get(home) ?? {}, { isOnLan });
    return { body: Object.fromEntries([...lan.gateways].map(([home, { isOnLan }]) => [home, isOnLan])) };
  });

  /** Uids of the homes in the order of their loopback addresses, from 127.0.0.1. Each address simulates the LAN of one home. */
  const lanOwners: string[] = [];
  const hostOf = (uid: string) => `127.0.0.${(lanOwners.lastIndexOf(uid) + 1) || lanOwners.push(uid)}`;
  const homeOf = (meshId: string) => homes.find(({ meshes }) => meshes.some(own => own.meshId === meshId));
  mesh.lanHostOf = meshId => hostOf(homeOf(meshId)?.uid ?? '');
  mesh.sceneRunnerOf = meshId => lan.gateways.get(homeOf(meshId)?.uid ?? '')?.services.scenes;

  async function serve(home: Home): Promise<void> {
    const { uid } = home;
    const meshIds = () => home.meshes.map(({ meshId }) => meshId);
    const services = new HomeGateway(installation, uid, () => meshIds().map(meshId => {
      const numberS = mesh.deviceCount(meshId);
      return { meshId, online: numberS > 0, numberS };
    }), remembered[uid]);
    services.changed = () => file.saveSoon();
    const { scenes, firmware, airSystems } = services;
    scenes.sendToMesh = commands => {
      for (const command of commands) for (const meshId of meshIds()) mesh.receiveFrame(commandFrame(command), meshId);
    };
    scenes.tell = () => meshIds().forEach(meshId => mesh.tellOfScenes(meshId));
    airSystems.tell = () => meshIds().forEach(meshId => mesh.tellOfAir(meshId));
    scenes.wait = ms => new Promise(resolve => void mesh.clock.after(ms / 1000, resolve));
    firmware.after = (seconds, step) => void mesh.clock.after(seconds, step);
    firmware.onUpgradeStart = () => meshIds().forEach(meshId => mesh.tellOfUpgrade(meshId));
    firmware.onDelivered = image => meshIds().forEach(meshId => mesh.installFirmware(image, meshId));
    // After a restart, the gateway reports its address as if it had been asked for it.
    firmware.onRestart = () => meshIds().forEach(meshId => mesh.receiveFrame(commandFrame(['getIpInfo', EVERYONE]), meshId));
    const runTimers = (now: Date) => scenes.runTimers(now);
    mesh.onKey((press, meshId) => {
      if (meshIds().includes(meshId)) void installation.handle('gateway', () => scenes.runKey(press));
    });
    installation.onStop(mesh.clock.everyMinute(now => void installation.handle('gateway', () => runTimers(now))));

    const gateway: LanGateway = {
      get host() {
        return hostOf(uid);
      },
      services, broker: await startLanBroker(installation, mesh, meshIds), isAnnounced: false, isOnLan: true, runTimers,
    };
    lan.gateways.set(uid, gateway);
    begun(uid, gateway);
    // If another program uses one of the ports, the next address is tried.
    while (await open(gateway) === 'EADDRINUSE') lanOwners.push(uid);
  }

  /** Returns the error code if a port can't be opened: some systems have only one loopback address. The cloud still reaches the gateway. */
  async function open(gateway: LanGateway): Promise<string | undefined> {
    const { host, broker: { door } } = gateway;
    const servers: Server[] = [];
    const close = async () => {
      for (const server of servers) {
        server.closeAllConnections();
        await new Promise(resolve => server.close(resolve));
      }
    };
    try {
      for (const port of HTTP_PORTS) {
        const server = serverOf(installation, gateway, port);
        await new Promise<void>((resolve, reject) => server.once('error', reject).listen(Number(lan.ports[port] ?? 0), host, resolve));
        servers.push(server);
        lan.ports[port] = String((server.address() as AddressInfo).port);
      }
      await door.listen(Number(lan.ports[BROKER_PORT] ?? 0), host);
      lan.ports[BROKER_PORT] = String(door.port);
    } catch (error) {
      await close();
      return (error as NodeJS.ErrnoException).code;
    }
    installation.onStop(close);
    gateway.isAnnounced = true;
    return undefined;
  }

  for (const home of homes) if (home.meshes.some(({ meshId }) => mesh.hasHomeGateway(meshId))) await serve(home);
  let serving = Promise.resolve();
  mesh.onHomeGateway(meshId => {
    const home = homeOf(meshId);
    const serveIt = async () => {
      if (home && !lan.gateways.has(home.uid)) await serve(home);
    };
    // One after the other, as two gateways may be added at the same time.
    serving = serving.then(() => installation.handle('gateway', serveIt));
  });
  return lan;
}

const serverOf = (installation: Installation, gateway: LanGateway, port: string): Server => createServer((request, response) => {
  if (!gateway.isOnLan) return void request.destroy();
  request.url = `${gateway.services.route}/${port}${request.url}`;
  void installation.answer(request, response);
});
