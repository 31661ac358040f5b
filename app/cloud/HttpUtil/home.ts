import { AppGlobals } from '../../core/AppGlobals';
import { isProvider } from '../../core/conditions';
import { ConfigStore, readJson, writeJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { forEachLimited, MAX_PARALLEL } from '../../core/forEachLimited';
import { key, list, record, text } from '../../core/shape';
import type { GroupType, GroupVersion, HomeSummary } from '../../core/types/cloud';
import { accountRequests } from '../account/accountRequests';
import { reply } from '../replies';
import { GroupService } from '../services/GroupService';
import { GroupVersionService } from '../services/GroupVersionService';
import { get, delete as remove } from './plain';

/** Reads the account's homes; undefined when they could not be read. If the cloud is away, screens use the cached list at once. */
export async function getHomeList(): Promise<HomeSummary[] | undefined> {
  if (AppGlobals.NETWORK_ERROR === 1) events.emit('home_list', 0);
  const homes = await accountRequests.homeList();
  if (!homes.ok) return undefined;
  noteHomes(homes.reply);
  events.emit('home_list', 0);
  return homes.reply;
}

/** Stores the account's homes as the server has sent them. A start without the cloud uses the stored ones. */
export function noteHomes(homes: HomeSummary[]): void {
  AppGlobals.HOME_LIST = homes;
  writeJson('homeList', homes);
}

interface Membership {
  homeUid: string;
  authorities: string[];
}

const members = reply({ body: list(record<Membership>({ homeUid: key, authorities: list(text) })) });

/** Reads the user's role in each home. A provider keeps the role of the account. */
export async function getLoginAuthority(): Promise<void> {
  if (isProvider()) return;
  const outcome = await get(AppGlobals.GET_USER_HOME_AUTHORITY, members);
  if (outcome.ok && !isProvider()) noteRoles(outcome.reply.body ?? []);
}

/** Stores the user's roles. The one in the current home applies at once, the others when the user switches to those homes. */
export function noteRoles(memberships: readonly Membership[]): void {
  const { PROVIDER, OWNER, ADMIN, USER, UUID } = AppGlobals;
  const roles: [string, string][] = [['server', PROVIDER[0]], ['owner', OWNER], ['manage', ADMIN], ['user', USER]];
  const known = Object.fromEntries(memberships.flatMap(({ homeUid, authorities }) => {
    const role = roles.find(([authority]) => authorities.includes(authority));
    return role ? [[homeUid, role[1]]] : [];
  }));
  writeJson('homeRoles', known);
  AppGlobals.AUTHORITY = known[UUID] ?? AppGlobals.AUTHORITY;
}

/** The user's role as last reported by the server; `OTHER`, with the fewest rights, while unknown. Providers keep their account's. */
export function knownRole(homeUid: string): string {
  const account = ConfigStore.getValue('customer');
  return isProvider(account) ? String(account) : readJson('homeRoles')?.[homeUid] ?? AppGlobals.OTHER;
}

/** Takes a device out of the older service's records. */
export function deleteDevice(address: string) {
  return remove(AppGlobals.DELETE_DEVICE + encodeURIComponent(address).replace(/%3A/g, ':'));
}

export function groupTypeOf(groupId: number): GroupType | undefined {
  const { LIGHT_GROUP_NUM, CURTAIN_GROUP_NUM, SENSOR_GROUP_NUM, GROUP_TYPE_LIGHT, GROUP_TYPE_CURTAIN, GROUP_TYPE_SENSOR } = AppGlobals;
  if (groupId > SENSOR_GROUP_NUM) return undefined;
  if (groupId >= CURTAIN_GROUP_NUM) return GROUP_TYPE_SENSOR;
  return groupId >= LIGHT_GROUP_NUM ? GROUP_TYPE_CURTAIN : GROUP_TYPE_LIGHT;
}

/** Creates the cloud's record of a room that the mesh has. */
export async function postGroupInfo(id: number | string, name: string): Promise<void> {
  const groupType = groupTypeOf(Number(id));
  if (!groupType) return;
  const home = AppGlobals.UUID;
  const created = await GroupService.createGroup({ groupType, name, groupId: Number(id) });
  if (created.error || created.groupId === undefined || AppGlobals.UUID !== home) return;
  await GroupService.updateGroup(created.groupId, {
    sort: 258,
    transitionTime: AppGlobals.SAVE_TRANSITION_TIME,
    quick: false,
    rhythmEffective: false,
  });
}

/** Creates the versions that the home lacks, one for each possible group id. Goes on if the user leaves the home meanwhile. */
export async function createGroupVersion(known: readonly GroupVersion[] = []): Promise<void> {
  const home = AppGlobals.UUID;
  // In a list without ids, versions are known by index. The last ones were created in parallel, so any of them may be missing.
  const ids = new Set(known.map(({ groupId }, index) => groupId ?? (index < known.length - MAX_PARALLEL ? index : undefined)));
  await forEachLimited([...Array(256).keys()].filter(id => !ids.has(id)), groupId => GroupVersionService.createGroupVersion(groupId, 0, home));
}
