import type { Settings } from '../app/core/settings';
import { startCloudBroker, type CloudBroker } from './cloud/broker';
import { serveCloud, type Catalogue, type Cloud } from './cloud/rest';
import { lakeside, type SimHome } from './data/homes';
import { HomeGateway } from './gateway/HomeGateway';
import { Installation } from './installation';
import type { MeshWorld } from './mesh/MeshWorld';
import { serveMesh } from './mesh/serveMesh';
import { servePage } from './page';

export interface InstallationOptions {
  /** 0 takes a free one. */
  port?: number;
  /** Folder where cloud and devices survive a restart; without it they live as long as the process. */
  folder?: string;
  /** Begins anew. */
  fresh?: boolean;
  homes?: readonly SimHome[];
  /** How long a phone takes to join a mesh, to ping it and to add a device. */
  paceMs?: number;
}

export interface RunningInstallation {
  installation: Installation;
  /** Where the app finds everything. */
  settings: Partial<Settings>;
  world: MeshWorld;
  cloud: Cloud;
  catalogue: Catalogue;
  broker: CloudBroker;
  gateway: HomeGateway;
}

/** Lamps, cloud, broker, gateway and the built web app, in this process. */
export async function startInstallation({ port = 0, folder, fresh, homes, paceMs }: InstallationOptions = {}): Promise<RunningInstallation> {
  const installation = new Installation();
  const { cloud, catalogue } = serveCloud(installation, { file: folder && `${folder}/.sim-data.json`, fresh });
  const world = serveMesh(installation, { file: folder && `${folder}/.sim-mesh.json`, fresh, homes, paceMs });
  const broker = await startCloudBroker(installation, cloud, world);
  const gateway = new HomeGateway(installation, lakeside.uid, () => lakeside.meshes.map(({ meshId }) => ({
    meshId, online: world.deviceCount(meshId) > 0, numberS: world.deviceCount(meshId),
  })));
  await gateway.listen();
  gateway.attachTo(broker.broker);

  const settings: Partial<Settings> = {};
  servePage(installation, () => settings);
  await installation.listen(port);
  const { url } = installation;
  const webSocketUrl = url.replace('http', 'ws');
  Object.assign(settings, {
    baseUrl: `${url}/cloud/`,
    baseUrlNewV5: url,
    baseUrlNew: url,
    catalogueUrl: `${url}/catalogue`,
    mqttUrl: `${webSocketUrl}/mqtt`,
    bridgeUrl: `${webSocketUrl}/bridge`,
    lanPorts: gateway.ports,
  } satisfies Partial<Settings>);
  return { installation, settings, world, cloud, catalogue, broker, gateway };
}
