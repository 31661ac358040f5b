import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey, isUnset } from '../../core/ConfigStore';
import { position, type Position } from '../../platform/position';

/** Where the phone is, or where it last was in this home. */
export async function findPosition(): Promise<Position | undefined> {
  const homeUid = AppGlobals.UUID;
  const keys = [homeKey(homeUid, 'longitude'), homeKey(homeUid, 'latitude')];
  const found = await position.read();
  if (found) {
    ConfigStore.putValue(keys[0], String(found.longitude));
    ConfigStore.putValue(keys[1], String(found.latitude));
    return found;
  }
  // The answer can take seconds, and meanwhile the person may have gone to another home.
  if (AppGlobals.UUID !== homeUid) return undefined;
  const [longitude, latitude] = keys.map(ConfigStore.getValue);
  return isUnset(longitude) || isUnset(latitude) ? undefined : { longitude: Number(longitude), latitude: Number(latitude) };
}
