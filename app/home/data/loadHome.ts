import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { GroupService } from '../../cloud/services/GroupService';
import { RhythmService } from '../../cloud/services/RhythmService';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey, isUnset } from '../../core/ConfigStore';
import { hasList, readHome, writeHome, type DocumentName, type HomeDocuments } from '../../core/homeDocuments';
import { sharedInHome } from '../../core/sharedInHome';
import type { CloudReply } from '../../core/types/cloud';
import { removeDeletedDevices } from './removeDeletedDevices';

const requests = {
  homeDevice: () => DeviceUtil.getDevices(),
  homeDeviceUnit: (homeUid: string) => DeviceUnitService.getDeviceUnitList({ homeUid }),
  homeGroup: (homeUid: string) => GroupService.getGroupList({ homeUid }),
  homeScene: () => SceneService.getSceneList(),
  homeRhythm: (homeUid: string) => RhythmService.getRhythmList({ homeUid }),
} satisfies { [Name in DocumentName]?: (homeUid: string) => Promise<CloudReply<HomeDocuments[Name]>> };

/** Limits the attempts, as someone may be changing the home all the time. */
const MOST_READS = 3;

/**
 * Reads a list of the current home from the server into the cache. Undefined when it could not be
 * read, or when the user has gone to another home meanwhile: the cache then keeps what it has.
 */
export async function loadHome<Name extends keyof typeof requests>(suffix: Name): Promise<HomeDocuments[Name] | undefined> {
  const uid = AppGlobals.UUID;
  if (isUnset(uid)) return undefined;
  const key = homeKey(uid, suffix);
  for (let left = MOST_READS; ; left--) {
    const before = ConfigStore.getValue(key);
    const reply = (await requests[suffix](uid)) as CloudReply<HomeDocuments[Name]>;
    if (reply.error || AppGlobals.UUID !== uid || !hasList(suffix, reply)) return undefined;
    const document = reply as HomeDocuments[Name];
    const now = ConfigStore.getValue(key);
    // The cache has changed since the request, perhaps by a new room or scene that this response lacks.
    const isOlder = now !== before && now !== JSON.stringify(document);
    if (isOlder && left > 1) continue;
    const known = suffix === 'homeDevice' && !isOlder && readHome('homeDevice', uid)?.devices;
    writeHome(suffix, document, uid);
    if (known) removeDeletedDevices(known, (document as HomeDocuments['homeDevice']).devices);
    return document;
  }
}

/** For callers that ask again with each report of the lamps. While the cloud doesn't answer, each call would start further attempts. */
export const loadMissing = sharedInHome(loadHome);
