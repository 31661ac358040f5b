import { HomeApiV5Table } from '../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../core/AppGlobals';
import { ConfigStore, homeKey } from '../core/ConfigStore';
import type { CloudReply } from '../core/types/cloud';

type Copy = 'meshAdvanceSceneDetail' | 'meshAdvanceSceneSimple';

/** True once the server's copy is cached. Without an answer the cache keeps what it has. */
async function cache(copy: Copy, read: () => Promise<CloudReply<{ text: string }>>): Promise<boolean> {
  const homeUid = AppGlobals.UUID;
  const reply = await read();
  if (reply.error || reply.text === undefined || AppGlobals.UUID !== homeUid) return false;
  ConfigStore.putValue(homeKey(homeUid, copy), reply.text);
  return true;
}

/** The document that the home gateway runs its scenes and timers from, as the server and the phone keep it. */
export const AdvanceSceneUtil = {
  getMeshAdvanceSceneDetail() {
    return HomeApiV5Table.advanceSceneDetailGetByParam({ homeUid: AppGlobals.UUID });
  },

  /** The gateway's scenes by name, icon and room only. */
  getMeshAdvanceSceneSimple() {
    return HomeApiV5Table.advanceSceneSimpleGetByParam({ homeUid: AppGlobals.UUID });
  },

  cacheDetail: () => cache('meshAdvanceSceneDetail', AdvanceSceneUtil.getMeshAdvanceSceneDetail),
  cacheSimple: () => cache('meshAdvanceSceneSimple', AdvanceSceneUtil.getMeshAdvanceSceneSimple),

  async getOldData(): Promise<void> {
    if (await AdvanceSceneUtil.cacheDetail()) await AdvanceSceneUtil.cacheSimple();
  },
};
