import { askGateway } from '../cloud/askGateway';
import { AppGlobals } from '../core/AppGlobals';
import { maybe, number, record, text } from '../core/shape';

const service = `:${AppGlobals.HOMEKIT_UPDATE_PORT}/api`;
const installs = `${service}/upgrade/v1/auto/OTA`;

/** A gateway for one mesh, and one for several. */
export const SINGLE_GATEWAY = 65534;
export const MULTI_GATEWAY = 65535;

interface SystemVersion {
  majorVersion?: number;
  minorVersion?: number;
  sysVersion: string;
  appId?: number;
}

/** When the gateway may install new firmware automatically, in hours of the phone's clock. */
export interface AutomaticUpdates {
  isOn: boolean;
  startHour: number;
  endHour: number;
}

const system = record<{ body?: SystemVersion }>({ body: maybe(record<SystemVersion>({ majorVersion: number, minorVersion: number, sysVersion: text, appId: number })) });

interface InstallWindow {
  auto_ota?: boolean;
  ota_begin_hour?: number;
  ota_end_hour?: number;
}
const installWindow = record<{ body?: InstallWindow }>({ body: maybe(record<InstallWindow>({ ota_begin_hour: number, ota_end_hour: number })) });

/** The gateway uses UTC and whole hours. In time zones with half hours both conversions round alike, so the hours stay as they were set. */
const hoursBehind = (): number => Math.floor(new Date().getTimezoneOffset() / 60);
const ownHour = (hour: number): number => (hour - hoursBehind() + 24) % 24;
const gatewayHour = (hour: number): number => (hour + hoursBehind() + 24) % 24;

/** The home gateway's own system. All results are undefined, or false, if the gateway doesn't answer. */
export const gatewaySystem = {
  async info(): Promise<{ version: string; system: string; appId?: number } | undefined> {
    const body = system.read(await askGateway(`${service}/info/v1/currentVersion`))?.body;
    if (body?.majorVersion === undefined) return undefined;
    const { majorVersion, minorVersion = 0, sysVersion, appId } = body;
    return { version: `${majorVersion}.${minorVersion}`, system: /Ubuntu(.*?)LTS/.exec(sysVersion)?.[1].trim() ?? '', appId };
  },

  async setAppId(appId: number): Promise<boolean> {
    return !!(await askGateway(`${service}/info/v1/appId`, { appId }, 'put'));
  },

  async isInstalling(): Promise<boolean | undefined> {
    const reply = await askGateway<{ body?: unknown }>(`${service}/upgrade/v1/mqtt/status`);
    return reply && reply.body === 'installing';
  },

  async automaticUpdates(): Promise<AutomaticUpdates | undefined> {
    const { auto_ota: isOn, ota_begin_hour: start, ota_end_hour: end } = installWindow.read(await askGateway(installs))?.body ?? {};
    return start === undefined || end === undefined ? undefined : { isOn: isOn === true, startHour: ownHour(start), endHour: ownHour(end) };
  },

  async setAutomaticUpdates({ isOn, startHour, endHour }: AutomaticUpdates): Promise<boolean> {
    return !!(await askGateway(installs, { auto_ota: isOn, ota_begin_hour: gatewayHour(startHour), ota_end_hour: gatewayHour(endHour) }, 'put'));
  },
};
