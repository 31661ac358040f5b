import { serveCloud, type Cloud } from '../../sim/cloud/rest';
import type { CloudHome } from '../../sim/cloud/rest/data';
import { Installation } from '../../sim/installation';
import { encrypt } from '../cloud/tokenCipher';
import { AppGlobals } from '../core/AppGlobals';
import { ConfigStore, homeKey } from '../core/ConfigStore';
import { type AppEvents, type EventName, events } from '../core/events';
import type { HomeDocuments } from '../core/homeDocuments';
import { settings } from '../core/settings';

/** For tests: the simulated cloud, with the phone logged in and in the home "lakeside". */
export interface CloudHomeFixture {
  installation: Installation;
  cloud: Cloud;
  /** The server's own records of the home. */
  home: CloudHome;
  /** What has arrived since the last time, reads included. */
  arrived(): string[];
  /** Like `arrived`, without reads. */
  written(): string[];
  close(): Promise<void>;
}

const SESSION = 'session';

export async function openCloudHome(): Promise<CloudHomeFixture> {
  const installation = new Installation();
  const { cloud } = serveCloud(installation);
  await installation.listen(0);
  cloud.data.sessions[SESSION] = 'demo@lumeno.example';
  settings.baseUrlNew = settings.baseUrlNewV5 = installation.url;
  moveAddresses(`${installation.url}/cloud/`);
  Object.assign(AppGlobals, {
    PID_CID_URL: `${installation.url}/catalogue/v3/productInfos`,
    SKYFERN_ID: encrypt(SESSION), UUID: 'lakeside', MESH_ID: '1001', MESH_DEMO: 0, AUTHORITY: 'owner',
  });
  const arrived = () => installation.log.splice(0).map(({ what }) => what);
  return {
    installation, cloud, home: cloud.home('lakeside')!,
    arrived, written: () => arrived().filter(what => !what.startsWith('GET')),
    close: () => settled().then(() => installation.stop()),
  };
}

/** The URLs of the older service all start with the same base. */
function moveAddresses(to: string): void {
  const from = AppGlobals.BASE_URL;
  for (const [name, value] of Object.entries(AppGlobals)) {
    if (typeof value === 'string' && value.startsWith(from)) Object.assign(AppGlobals, { [name]: to + value.slice(from.length) });
  }
}

/** Collects the payloads of an event from now on. */
export function hear<Name extends EventName>(name: Name): AppEvents[Name][] {
  const heard: AppEvents[Name][] = [];
  events.on(name, payload => void heard.push(payload));
  return heard;
}

export function store<Name extends keyof HomeDocuments>(suffix: Name, document: HomeDocuments[Name] | undefined, uid = AppGlobals.UUID): void {
  ConfigStore.putValue(homeKey(uid, suffix), document ? JSON.stringify(document) : '0');
}

let underWay = 0;
const send = globalThis.fetch;
globalThis.fetch = (...request) => {
  underWay++;
  return send(...request).finally(() => void underWay--);
};

/** Resolves when everything that was started without being awaited has finished. */
export async function settled(): Promise<void> {
  for (let calm = 0; calm < 3; calm = underWay ? 0 : calm + 1) await new Promise(resolve => setTimeout(resolve, 5));
}
