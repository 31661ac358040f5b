import { askGateway } from '../cloud/askGateway';
import { gateWayRequest } from '../cloud/GatewayHttpUtil/operations';
import { AppGlobals } from '../core/AppGlobals';
import { list, maybe, number, numberKey, record, text } from '../core/shape';

const own = `:${AppGlobals.HOMEKIT_UPDATE_PORT}/api/upgrade/v1`;
const devices = `:${AppGlobals.HOMEKIT_PORT}/ota`;

interface OwnFirmware {
  /** A new version is ready to be installed. */
  update: boolean;
  majorVersion?: number;
  minorVersion?: number;
  descriptions: string[];
}

const checked = record<{ result?: boolean; body?: OwnFirmware }>({
  body: maybe(record<OwnFirmware>({ majorVersion: number, minorVersion: number, descriptions: list(text) })),
});
const underWay = record<{ status: { progress: number }[] }>({ status: list(record<{ progress: number }>({ progress: numberKey })) });

/** The gateway may accept a request without a readable response. */
async function isTaken(path: string, body?: object): Promise<boolean> {
  const outcome = await gateWayRequest('post', `http://${AppGlobals.HOMEKIT_IP}${devices}${path}`, body);
  return outcome.ok || outcome.reason === 'unreadable';
}

/** New firmware that the home gateway fetches and installs: its own, and that of the devices on the mesh. */
export const gatewayUpgrade = {
  async check(): Promise<OwnFirmware | undefined> {
    const reply = checked.read(await askGateway(`${own}/check`));
    return reply?.result === true ? reply.body : undefined;
  },

  /** Any other status means that the gateway is busy. */
  async isReady(): Promise<boolean> {
    const reply = await askGateway<{ body?: unknown }>(`${own}/status`);
    return reply?.body === 'ready';
  },

  /** True if the installation has begun. */
  async install(): Promise<boolean> {
    const reply = await askGateway<{ result?: unknown }>(own, undefined, 'put');
    return reply?.result === true;
  },

  /** Starts upgrades with the images at these addresses. Resolves with true if the gateway has answered. */
  startDevices: (urls: readonly string[]): Promise<boolean> => isTaken('/start', { urls }),

  stopDevices: (): Promise<boolean> => isTaken('/stop'),

  /** Percent of each image or device in turn; none while nothing is under way. */
  async devicesProgress(): Promise<number[] | undefined> {
    return underWay.read(await askGateway(`${devices}/status`))?.status.map(({ progress }) => progress);
  },
};
