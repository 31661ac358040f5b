import { gateWayRequest } from '../../cloud/GatewayHttpUtil/operations';
import { newGet as httpNewGet } from '../../cloud/HttpUtil/retrying';
import type { HomeListReqParamsImpl, HomeUpdateReqImpl, MeshListByParamReqParamsImpl, MeshUpdateReqImpl } from '../../cloud/operations';
import { reply } from '../../cloud/replies';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { LinkUpgrade } from '../../commands/firmware/LinkUpgrade';
import { MeshUpgrade } from '../../commands/firmware/MeshUpgrade';
import { AppGlobals } from '../../core/AppGlobals';
import { key, list, number, record } from '../../core/shape';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { hasLanBroker, isOnBluetooth } from '../../mesh/transport/transport';
import { mqttStart } from './MultiMqttClientUtil/operations';

/** How a gateway reports the meshes that it serves. */
interface ServedMesh {
  meshId: string;
  online: boolean;
  /** How many devices it counts there. */
  numberS?: number;
}

const meshNumbers = reply({ meshNumberS: list(record<ServedMesh>({ meshId: key, numberS: number })) });
const numbersAt = (address: string) => `http://${address}:8098/api-gateway-mqtt/v1/meshS/numberS`;

/** The account's homes and their meshes (areas). */
export const HomeMeshService = {
  createHome(name: string) {
    return HomeApiV5Table.homeCreate({ name });
  },

  getHome(homeUid: string) {
    return HomeApiV5Table.homeGet({ homeUid });
  },

  updateHome(homeUid: string, changes: HomeUpdateReqImpl) {
    return HomeApiV5Table.homeUpdate({ homeUid }, changes);
  },

  /** The id comes from `HomeApiTable.meshIdCreate`, as decimal text. */
  createMesh(meshId: string, name: string, pwd: string, homeUid = AppGlobals.UUID) {
    return HomeApiV5Table.meshCreate({ homeUid }, { meshId, name, pwd });
  },

  updateMeshName(meshUid: string, name: string) {
    return HomeApiV5Table.meshUpdate({ meshUid }, { name });
  },

  updateMesh(meshUid: string, changes: MeshUpdateReqImpl) {
    return HomeApiV5Table.meshUpdate({ meshUid }, changes);
  },

  getHomeMeshList(homeUid: string) {
    return HomeApiV5Table.homeMeshList({ homeUid });
  },

  /** The meshes of any home that carry an id found by a scan. */
  getMeshList(query: MeshListByParamReqParamsImpl, meshId: string) {
    return HomeApiV5Table.meshListByParam({ meshId }, query);
  },

  /** Moves the LAN broker client to a gateway that has two or more of the current home's meshes online. */
  async getMeshNum(address: string, port: string): Promise<void> {
    const home = AppGlobals.UUID;
    const outcome = await httpNewGet(numbersAt(address), meshNumbers);
    if (!outcome.ok || AppGlobals.UUID !== home) return;
    const own = new Set(AppGlobals.HOME_MESH_LIST.map(({ meshId }) => String(meshId)));
    const served = (outcome.reply.meshNumberS ?? []).filter(({ meshId, online }) => online && own.has(meshId));
    if (served.length < 2) return;
    // The phone has joined a mesh over Bluetooth that no gateway serves.
    if (isOnBluetooth() && AppGlobals.JOIN_MESH === 1 && !served.some(({ meshId }) => meshId === String(AppGlobals.MESH_ID))) return;
    // A firmware upgrade is running over the phone's own link. The gateway will be found again.
    if (!hasLanBroker() && (MeshUpgrade.current || LinkUpgrade.current)) return;
    mqttStart(`mqtt://${address}:${port}`);
  },

  /** The number of devices in a mesh, as counted by the gateway that serves all meshes of the home; undefined if none answers. */
  async countDevices(meshId: string): Promise<number | undefined> {
    const announced = GatewayAppProtocol.SCAN_GATEWAY_IPS.find(({ name }) => name === AppGlobals.UUID)?.hostName;
    const address = announced ?? (hasLanBroker() && AppGlobals.HOMEKIT_IP);
    if (!address) return undefined;
    const outcome = await gateWayRequest<{ meshNumberS?: ServedMesh[] }>('get', numbersAt(address));
    return outcome.ok ? outcome.reply.meshNumberS?.find(mesh => String(mesh.meshId) === meshId && mesh.online)?.numberS : undefined;
  },

  deleteMesh(homeUid: string, meshId: string) {
    return HomeApiV5Table.meshDelete({ homeUid, meshId });
  },

  /** The home's service provider; every field may be absent. */
  getHomeCustomer(homeUid: string) {
    return HomeApiV5Table.homeCustomerGet({ homeUid });
  },

  getHomeList(query: HomeListReqParamsImpl) {
    return HomeApiV5Table.homeList(query);
  },
};
