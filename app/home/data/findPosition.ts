import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey, isUnset } from '../../core/ConfigStore';
import { hasPosition, zonesOfYear } from '../../mesh/day/rhythmNow';
import { isAtHome } from '../../mesh/road/road';
import { position, type Position } from '../../platform/position';

/**
 * Where the phone is, or where it last was in this home. From afar the first says nothing of the home, and is only
 * taken while nobody knows better. Undefined also when the person has gone to another home meanwhile.
 */
export async function findPosition(): Promise<Position | undefined> {
  const homeUid = AppGlobals.UUID;
  const keys = [homeKey(homeUid, 'longitude'), homeKey(homeUid, 'latitude')];
  const remembered = () => {
    const [longitude, latitude] = keys.map(ConfigStore.getValue);
    return isUnset(longitude) || isUnset(latitude) ? undefined : { longitude: Number(longitude), latitude: Number(latitude) };
  };
  if (isAtHome()) ConfigStore.putValue(homeKey(homeUid, 'zone'), zonesOfYear());
  const known = !isAtHome() && remembered();
  if (known) return known;
  const found = await position.read();
  if (AppGlobals.UUID !== homeUid) return undefined;
  if (found && isAtHome()) {
    ConfigStore.putValue(keys[0], String(found.longitude));
    ConfigStore.putValue(keys[1], String(found.latitude));
  }
  return found ?? remembered();
}

/** Looks for the home's place only where it is not known yet. False when nobody knows it, or the person has left the home meanwhile. */
export async function knowPosition(): Promise<boolean> {
  if (hasPosition()) return true;
  const homeUid = AppGlobals.UUID;
  const found = await findPosition();
  if (AppGlobals.UUID !== homeUid) return false;
  if (found) Object.assign(AppGlobals, { LONGITUDE: found.longitude, LATITUDE: found.latitude });
  return hasPosition();
}
