import { homeApiV5 } from '../../../app/cloud/operations';
import { FIRMWARE, homes as furnishedHomes, type SimHome } from '../../data/homes';
import { models } from '../../data/models';
import { serverCatalogue } from '../../data/products';
import type { Installation, Reply, Request } from '../../installation';
import type { SaveOptions } from '../../savedFile';
import { serveAccounts } from './accounts';
import { airSystemHandlers } from './airSystems';
import { serveCatalogue, type Catalogue } from './catalogue';
import { Cloud, Refusal, required, type Subject } from './cloud';
import { deviceHandlers } from './devices';
import { serveGateways } from './gateways';
import { homeHandlers } from './homes';
import { serveMembers } from './members';
import { serveOlderHomes } from './olderHomes';
import { roomHandlers } from './rooms';
import { Router, type ApiRequest, type Handler, type Match } from './router';
import { seed } from './seed';

export type { Catalogue } from './catalogue';
export type { Change, Cloud } from './cloud';

export interface CloudOptions extends SaveOptions {
  homes?: readonly SimHome[];
}

/** Path prefix of the older service. The resources of the newer one start at the root. */
const OLDER_SERVICE = '/cloud/';
const NEWER_SERVICE = ['/api-home/', '/home-api/', '/api-cos/', '/api/', '/v3/', '/v4/', '/health'];

/** The cloud's REST services and its catalogue. `cloud.onChange` tells of every write. */
export function serveCloud(installation: Installation, { homes = furnishedHomes, ...lasting }: CloudOptions = {}): { cloud: Cloud; catalogue: Catalogue } {
  const cloud = new Cloud(() => seed(homes), lasting);
  const router = routerOf(cloud);

  const answer = (request: Request, path: string): Reply => {
    try {
      const match = router.find(request.method, path);
      if (!match) return { body: { result: false, error: 'not served here' } };
      const token = String(request.headers['skyfern-id'] ?? '');
      if (!match.isOpen && !cloud.account(cloud.data.sessions[token])) return { status: 403, body: { error: 'session expired' } };
      const asked = askedOf(cloud, request, match, token);
      const body = match.handler(asked as ApiRequest<string, never>);
      return { headers: asked.headers, body };
    } catch (error) {
      if (error instanceof Refusal) return { body: { result: false, error: error.message } };
      console.error(request.method, path, error);
      return { status: 500, body: { error: 'server error' } };
    } finally {
      cloud.saveSoon();
    }
  };
  installation.route('cloud', OLDER_SERVICE, request => answer(request, request.path.slice(OLDER_SERVICE.length - 1)));
  for (const prefix of NEWER_SERVICE) installation.route('cloud', prefix, request => answer(request, request.path));
  installation.route('page', '/sim/codes', () => ({ body: cloud.data.codes }));
  installation.onStop(() => cloud.save());

  const catalogue: Catalogue = {
    products: serverCatalogue(),
    firmwares: [
      { appId: models.whiteLamp.appId, versionMajor: FIRMWARE.major, versionMinor: FIRMWARE.minor + 2, descriptions: ['Smoother dimming'] },
      { appId: models.touchPanel.appId, versionMajor: 1, versionMinor: 5, env: 'MCU', descriptions: ['1.5.0', 'Calmer screen'] },
    ],
    appUpgrade: { exists: false },
    hiddenTabs: [],
    appIds: () => cloud.data.homes.flatMap(({ devices }) => devices.map(({ appId }) => appId)),
  };
  serveCatalogue(installation, catalogue);
  return { cloud, catalogue };
}

function routerOf(cloud: Cloud): Router {
  const router = new Router();
  const handlers = { ...homeHandlers(cloud), ...deviceHandlers, ...roomHandlers, ...airSystemHandlers(cloud) };
  for (const [name, { method, path }] of Object.entries(homeApiV5)) {
    const handler = handlers[name as keyof typeof handlers] as Handler | undefined;
    if (handler) router.on(method, path, handler, { isOpen: name === 'health' });
  }
  serveOlderHomes(router, cloud, handlers);
  serveAccounts(router, cloud);
  serveMembers(router, cloud);
  serveGateways(router, cloud);
  return router;
}

/** The device, unit or group that a request names. */
function subjectOf({ bdAddr, unit, groupId }: Record<string, unknown>): Subject {
  const number = (value: unknown) => (value === undefined ? undefined : Number(value));
  return { bdAddr: bdAddr as string | undefined, unit: number(unit), groupId: number(groupId) };
}

function askedOf(cloud: Cloud, { method, query, body }: Request, { values }: Match, token: string): ApiRequest {
  const account = cloud.account(cloud.data.sessions[token])!;
  const asked: ApiRequest = {
    values,
    input: method === 'GET' || method === 'DELETE' ? Object.fromEntries(query) : ((body ?? {}) as Record<string, unknown>),
    account,
    token,
    headers: {},
    get homes() {
      return cloud.data.homes.filter(({ members }) => members.some(({ userName }) => userName === account.name));
    },
    get home() {
      return required(asked.homes.find(({ uid }) => uid === asked.values.homeUid), 'home');
    },
    notify(resourceType, action, home = asked.home, subject = subjectOf({ ...asked.input, ...asked.values })) {
      // Changes of air systems are also reported to the client that made them.
      const writer = resourceType.startsWith('AirSystem') ? '' : token;
      cloud.changed({ resourceType, action, homeUid: home.uid, writer, ...subject });
    },
  };
  return asked;
}
