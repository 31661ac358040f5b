import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey, isUnset } from '../../core/ConfigStore';
import { hasPosition, zonesOfYear } from '../../mesh/day/rhythmNow';
import { isAtHome } from '../../mesh/transport/transport';
import { position, type Position } from '../../platform/position';

/**
 * The phone's position if it is at home, else the last one that was stored for this home. Away from home, the phone's own
 * position is only used if none is stored. Undefined if both are unknown or the user has switched homes meanwhile.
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

/** Determines the home's position if it isn't known yet. False if it stays unknown or the user has left the home meanwhile. */
export async function knowPosition(): Promise<boolean> {
  if (hasPosition()) return true;
  const homeUid = AppGlobals.UUID;
  const found = await findPosition();
  if (AppGlobals.UUID !== homeUid) return false;
  if (found) Object.assign(AppGlobals, { LONGITUDE: found.longitude, LATITUDE: found.latitude });
  return hasPosition();
}
