import { askGateway, tellGateway } from '../../cloud/askGateway';
import { gatewayDocument } from '../../cloud/gatewayDocument';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { sceneDocument, sceneNames, sceneReply } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { hasGateway, sameHomeCheck } from '../../core/conditions';
import { ConfigStore, homeKey, readJson, storedText } from '../../core/ConfigStore';
import { createQueue } from '../../core/createQueue';
import { events } from '../../core/events';
import { atEndOf } from '../../core/lifetimes';
import type { Screen } from '../../core/Screen';
import { anything, fromJson } from '../../core/shape';
import { sharedInHome } from '../../core/sharedInHome';
import type { CloudReply } from '../../core/types/cloud';
import type { GatewayScenes } from '../../core/types/gateway';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';

type Copy = 'meshAdvanceSceneDetail' | 'meshAdvanceSceneSimple';

/** What the gateway has accepted last, until the phone's copy is stored again. On a slow network, that takes seconds. */
let accepted: string | undefined;
atEndOf('home', () => {
  accepted = undefined;
});

/** Stores a text on the phone that the server has accepted or returned. False after an error, or if the user has left the home. */
function keep(copy: Copy, homeUid: string, { error }: CloudReply, text: string | undefined): boolean {
  if (error || text === undefined || AppGlobals.UUID !== homeUid) return false;
  ConfigStore.putValue(homeKey(homeUid, copy), text);
  if (copy === 'meshAdvanceSceneDetail') accepted = undefined;
  return true;
}

async function cache(copy: Copy, read: () => Promise<CloudReply<{ text: string }>>): Promise<boolean> {
  const homeUid = AppGlobals.UUID;
  const reply = await read();
  // An empty copy means that there is none. A damaged one must not replace the phone's copy.
  const isSound = !reply.text || fromJson(anything, reply.text) !== undefined;
  return isSound && keep(copy, homeUid, reply, reply.text);
}

/** One at a time, so that a delayed request can't overwrite a newer copy on the server. */
const enqueueSave = createQueue();
/** The latest copy being saved. Storing an older one on the phone would show the latest change as undone. */
let newest = '';

/** Copies of the scene document on the server and the phone, used when the gateway is unreachable. */
export const AdvanceSceneUtil = {
  getMeshAdvanceSceneDetail() {
    return HomeApiV5Table.advanceSceneDetailGetByParam({ homeUid: AppGlobals.UUID });
  },

  /** Only the name, icon and room of the gateway's scenes. */
  getMeshAdvanceSceneSimple() {
    return HomeApiV5Table.advanceSceneSimpleGetByParam({ homeUid: AppGlobals.UUID });
  },

  cacheDetail: () => cache('meshAdvanceSceneDetail', AdvanceSceneUtil.getMeshAdvanceSceneDetail),
  cacheSimple: () => cache('meshAdvanceSceneSimple', AdvanceSceneUtil.getMeshAdvanceSceneSimple),

  async getOldData(): Promise<void> {
    if (await AdvanceSceneUtil.cacheDetail()) await AdvanceSceneUtil.cacheSimple();
  },

  /** Saves what the gateway has accepted. Resolves before the list of names is saved too. */
  syncMeshAdvanceSceneDetail(text: string, homeUid = AppGlobals.UUID): Promise<void> {
    const document = fromJson(sceneDocument, text);
    if (!document) return Promise.resolve();
    const whole = (newest = JSON.stringify(document));
    ConfigStore.putValue(homeKey(homeUid, 'unsavedScenes'), '1');
    return enqueueSave(async () => {
      const reply = await HomeApiV5Table.advanceSceneDetailCreate({ homeUid }, { text: whole });
      if (!reply.error && whole === newest) ConfigStore.putValue(homeKey(homeUid, 'unsavedScenes'), '0');
      if (whole === newest && keep('meshAdvanceSceneDetail', homeUid, reply, whole)) events.emit('update_timers', 0);
      void AdvanceSceneUtil.syncMeshAdvanceSceneSimple(JSON.stringify({ advancedScene: sceneNames(document) }), homeUid);
    });
  },

  syncMeshAdvanceSceneSimple(text: string, homeUid = AppGlobals.UUID): Promise<void> {
    return enqueueSave(async () => {
      keep('meshAdvanceSceneSimple', homeUid, await HomeApiV5Table.advanceSceneSimpleCreate({ homeUid }, { text }), text);
    });
  },

  /** Uploads the gateway's scenes if the last upload has failed. Called after each device list, so also after every start. */
  finishCopy: sharedInHome(async (): Promise<void> => {
    const home = AppGlobals.UUID;
    if (!hasGateway() || !storedText(homeKey(home, 'unsavedScenes'))) return;
    // Another phone may have changed the scenes since.
    const document = await gatewayScenes.read();
    if (document) await AdvanceSceneUtil.syncMeshAdvanceSceneDetail(JSON.stringify(kept(document)), home);
  }),

  /** Restores the server's copy to a gateway that has lost all its scenes. */
  async syncServerToGateway(): Promise<void> {
    const copy = (await AdvanceSceneUtil.cacheDetail()) && storedScenes();
    if (copy) await gatewayScenes.change(({ advancedScene }) => (advancedScene.length ? undefined : copy), { isQuiet: true });
  },
};

const config = `:${AppGlobals.HOMEKIT_PORT}/scene/config`;

const kept = (document: GatewayScenes): GatewayScenes => ({ ...document, running: undefined, castrel: undefined });

/** The home's document on the gateway: dynamic scenes, timers and key rules. */
export const gatewayScenes = gatewayDocument<GatewayScenes>({
  async read() {
    const { result, running, castrel } = sceneReply.read(await askGateway(`${config}?homeUid=${encodeURIComponent(AppGlobals.UUID)}`)) ?? {};
    return result && { ...result, running, castrel };
  },
  kept,
  write: document => tellGateway(config, { config: JSON.stringify(document) }),
  written(document, homeUid) {
    const text = JSON.stringify(document);
    if (AppGlobals.UUID === homeUid) accepted = text;
    void AdvanceSceneUtil.syncMeshAdvanceSceneDetail(text, homeUid);
  },
  shown: document => events.emit('gateway_scenes', document),
});

/** For a gateway whose home was deleted. */
export const clearGatewayScenes = (): Promise<boolean> =>
  tellGateway(config, { config: JSON.stringify({ advancedScene: [], schedule: [], devices: [] } satisfies GatewayScenes) });

/** The phone's copy of the scene document. */
export function storedScenes(): GatewayScenes | undefined {
  return accepted ? fromJson(sceneDocument, accepted) : sceneDocument.read(readJson(homeKey(AppGlobals.UUID, 'meshAdvanceSceneDetail')));
}

/** For pages that show the document: from the gateway if it answers on the LAN, else the copy. */
export async function loadScenes(): Promise<GatewayScenes | undefined> {
  const document = RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY ? await gatewayScenes.read() : undefined;
  return document ?? storedScenes() ?? ((await AdvanceSceneUtil.cacheDetail()) ? storedScenes() : undefined);
}

/** Passes the gateway's document to a page whenever this phone or another one has changed it. */
export function followScenes(page: Pick<Screen<object>, 'on'>, take: (document: GatewayScenes) => void): void {
  page.on('gateway_scenes', take);
  page.on('mesh_advance_scene_detail', () => {
    const isSameHome = sameHomeCheck();
    // The server's copy may be older, and lack what the page is about.
    void gatewayScenes.read().then(document => document && isSameHome() && take(document));
  });
}

export const controlScene = (command: { id: number; control: 'start' | 'stop' } | { id: number; uuid: string; control: 'castrelScene' }): Promise<boolean> =>
  tellGateway(`:${AppGlobals.HOMEKIT_PORT}/scene/control`, command);
