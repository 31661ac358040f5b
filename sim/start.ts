import type { Settings } from '../app/core/settings';
import { startCloudBroker, type CloudBroker } from './cloud/broker';
import { serveCloud, type Catalogue, type Cloud } from './cloud/rest';
import { serveStorage } from './cloud/storage';
import { homes as furnishedHomes, type SimHome } from './data/homes';
import { startLan, type Lan } from './gateway/lan';
import { Installation } from './installation';
import type { MeshWorld } from './mesh/MeshWorld';
import { serveMesh } from './mesh/serveMesh';
import { serveHelp } from './help';
import { servePage } from './page';
import { serveRooms } from './rooms';

export interface InstallationOptions {
  /** 0 takes a free one. */
  port?: number;
  /** Folder where cloud and devices survive a restart; without it they live as long as the process. */
  folder?: string;
  /** Deletes the saved data first. */
  fresh?: boolean;
  homes?: readonly SimHome[];
  /** How long a phone takes to join a mesh, to ping it and to add a device. */
  paceMs?: number;
  /** Real duration of one second of the sensors. */
  secondMs?: number;
}

export interface RunningInstallation {
  installation: Installation;
  /** Settings with which the app finds this installation. */
  settings: Partial<Settings>;
  world: MeshWorld;
  cloud: Cloud;
  catalogue: Catalogue;
  broker: CloudBroker;
  lan: Lan;
}

const GATEWAY_VERSION = '3.9';

/** Lamps, cloud, broker, gateways and the built web app, in this process. */
export async function startInstallation({ port = 0, folder, fresh, homes, paceMs, secondMs }: InstallationOptions = {}): Promise<RunningInstallation> {
  const installation = new Installation();
  const { cloud, catalogue } = serveCloud(installation, { file: folder && `${folder}/.sim-data.json`, fresh, homes });
  const world = serveMesh(installation, { file: folder && `${folder}/.sim-mesh.json`, fresh, homes, paceMs, secondMs });
  serveRooms(installation, world, homes ?? furnishedHomes);
  serveStorage(installation);
  serveHelp(installation);
  const broker = await startCloudBroker(installation, cloud, world);
  const lan = await startLan(installation, world, cloud.data.homes, (homeUid, { services }) => {
    const { airSystems } = services;
    services.attachTo(broker.broker);
    airSystems.tellCloud = bindings => cloud.updateAirBindings(homeUid, bindings);
    airSystems.tellCloudOfUnits = () => cloud.updateAirUnits(homeUid, unit => airSystems.stateOf(unit));
  }, { file: folder && `${folder}/.sim-gateways.json`, fresh });
  cloud.driveAir = (homeUid, ...command) => lan.gateways.get(homeUid)?.services.airSystems.drive(...command);
  /** A gateway reports its LAN address to the cloud as soon as it belongs to a home there. */
  const report = (uid: string) => {
    const ip = lan.gateways.get(uid)?.host;
    const inHome = (cloud.home(uid)?.gateways ?? []).filter(({ bdAddr }) => world.inReach(bdAddr)?.isHomeGateway);
    for (const { bdAddr } of inHome) cloud.updateGateway(bdAddr, { ip, version: GATEWAY_VERSION, online: true });
  };
  for (const { uid } of cloud.data.homes) report(uid);
  cloud.onChange(({ resourceType, action, homeUid }) => resourceType === 'Gateway' && action === 'update' && report(homeUid));

  const settingsAt = (url: string): Partial<Settings> => ({
    baseUrl: `${url}/cloud/`,
    baseUrlNewV5: url,
    baseUrlNew: url,
    catalogueUrl: `${url}/catalogue`,
    storageUrl: `${url}/storage`,
    helpUrl: `${url}/help/`,
    homekitHelpUrl: `${url}/help/homekit`,
    mqttUrl: `${url.replace('http', 'ws')}/mqtt`,
    bridgeUrl: `${url.replace('http', 'ws')}/bridge`,
    discoveryUrl: `${url}/sim/discovery`,
    lanPorts: lan.ports,
    wifiName: 'Lakeside',
  });
  servePage(installation, settingsAt);
  await installation.listen(port, process.env.HOST);
  return { installation, settings: settingsAt(installation.url), world, cloud, catalogue, broker, lan };
}
