import { failure, type Outcome } from '../../cloud/HttpUtil/outcome';
import { delete as httpDelete, get, postJson, put } from '../../cloud/HttpUtil/plain';
import { reply } from '../../cloud/replies';
import { AppGlobals } from '../../core/AppGlobals';
import { key, list, record, text } from '../../core/shape';

/** Who belongs to a home, and what each may do there. */

export type HomeRole = 'owner' | 'manage' | 'user';

/** From the one with the most rights. Each may do what those after it may. */
const roles: readonly HomeRole[] = ['owner', 'manage', 'user'];

export const roleNames = { owner: 'home_owner', manage: 'home_admin', user: 'home_user' } as const;

/** A member without a known role has the fewest rights. */
export const roleOf = (authorities: readonly string[]): HomeRole => roles.find(role => authorities.includes(role)) ?? 'user';

/** Viewers without a role, such as a service provider, can't change anything. */
const isAtLeast = (viewer: HomeRole | undefined, member: HomeRole) => !!viewer && roles.indexOf(viewer) <= roles.indexOf(member);

export const mayRename = isAtLeast;

/** Whether the viewer may change the member's role, or remove the member from the home. */
export const mayManage = (viewer: HomeRole | undefined, member: HomeRole): boolean => viewer !== member && isAtLeast(viewer, member);

const authoritiesOf = (role: HomeRole) => roles.slice(roles.indexOf(role));

export interface HomeMember {
  userUid: string;
  name: string;
  /** Phone number or e-mail address. */
  phone: string;
  authority: HomeRole;
}

/** Members who were invited without a name are shown by their account. */
export const shownName = ({ name, phone }: Pick<HomeMember, 'name' | 'phone'>): string => name || phone;

interface HomeUser {
  uid: string;
  name: string;
  userName: string;
  authorities: string[];
}

const homeUsers = reply({
  body: record<{ homeUsers: HomeUser[] }>({ homeUsers: list(record({ uid: key, name: text, userName: text, authorities: list(text) })) }),
});

const readHome = (homeUid: string) => get(AppGlobals.GET_HOME_DETAILS + homeUid, homeUsers);

/** Owners first, then administrators. The service provider isn't included. Undefined if the server doesn't answer. */
export async function readMembers(homeUid: string): Promise<HomeMember[] | undefined> {
  const detail = await readHome(homeUid);
  if (!detail.ok || !detail.reply.body) return undefined;
  return detail.reply.body.homeUsers
    .filter(({ authorities }) => !authorities.includes('server'))
    .map(({ uid, name, userName, authorities }) => ({ userUid: uid, name, phone: userName, authority: roleOf(authorities) }))
    .sort((one, other) => roles.indexOf(one.authority) - roles.indexOf(other.authority));
}

interface Membership {
  homeUid: string;
  /** The user's own record as a member of that home. */
  homeUserUid: string;
  authorities: string[];
}

const memberships = reply({ body: list(record<Membership>({ homeUid: key, homeUserUid: text, authorities: list(text) })) });

/** The user's own memberships, by home. */
export async function readMemberships(): Promise<Membership[] | undefined> {
  const outcome = await get(AppGlobals.GET_USER_HOME_AUTHORITY, memberships);
  return outcome.ok ? outcome.reply.body : undefined;
}

type Receiver = Pick<HomeMember, 'name' | 'phone'>;

/** Transfers a home from the installer to the resident. */
export const handOverHome = (homeUid: string, { name, phone }: Receiver) => put(AppGlobals.MOVE_HOME, { homeUid, userName: phone, name });

/** Transfers a home from the owner to another member. */
export const moveOwnership = (homeUid: string, { name, phone }: Receiver) => put(AppGlobals.OWNER_MOVE_HOME, { homeUid, userName: phone, name });

/** The code that a visitor's phone reads to enter the home. */
export async function createShareCode(homeUid: string): Promise<Outcome<string>> {
  const outcome = await postJson(`${AppGlobals.BASE_URL}api/homeShare/v1`, { homeUid });
  if (!outcome.ok) return { ...outcome, reply: undefined };
  const { body } = outcome.reply;
  return typeof body === 'string' && body ? { ok: true, reply: body } : failure('unreadable');
}

const endMembership = (homeUserUid: string) => httpDelete(`${AppGlobals.GET_USER_HOME_AUTHORITY}/${encodeURIComponent(homeUserUid)}`);

/** Also succeeds if only the response was lost. */
export async function leaveHome(homeUid: string, homeUserUid: string): Promise<Outcome<unknown>> {
  const outcome = await endMembership(homeUserUid);
  const own = outcome.ok ? undefined : await readMemberships();
  return own && !own.some(membership => membership.homeUid === homeUid) ? { ok: true, reply: own } : outcome;
}

/** The account is a member once it has accepted. */
export const inviteMember = (homeUid: string, { name, phone, authority }: Omit<HomeMember, 'userUid'>) =>
  postJson(`${AppGlobals.BASE_URL}api/homeUserInvite/v1`, { homeUid, homeUserName: name, invitedUserName: phone, authorities: authoritiesOf(authority) });

/** Loads the member's present data, as someone else may have changed it. 'gone' if the home no longer has this member. */
async function readMember(homeUid: string, userUid: string): Promise<Outcome<HomeUser | 'gone'>> {
  const detail = await readHome(homeUid);
  if (!detail.ok) return { ...detail, reply: undefined };
  const members = detail.reply.body?.homeUsers ?? [];
  // The user is always a member, so an empty list isn't a valid response.
  return members.length ? { ok: true, reply: members.find(({ uid }) => uid === userUid) ?? 'gone' } : failure('refused');
}

/** A home keeps its owner until it is handed over. */
const isOwner = ({ authorities }: HomeUser) => roleOf(authorities) === 'owner';

/** The server expects both name and role, so the unchanged one is sent as it is there. Undefined if the home no longer has this member. */
export async function changeMember(homeUid: string, userUid: string, { name, authority }: Partial<Pick<HomeMember, 'name' | 'authority'>>): Promise<Outcome<unknown> | undefined> {
  const member = await readMember(homeUid, userUid);
  if (!member.ok) return member;
  if (member.reply === 'gone') return undefined;
  if (authority && isOwner(member.reply)) return failure('refused');
  const changed = { homeUserUid: userUid, name: name ?? member.reply.name, authorities: authority ? authoritiesOf(authority) : member.reply.authorities };
  const outcome = await put(AppGlobals.GET_USER_HOME_AUTHORITY, changed);
  // The request may have succeeded, with only its response lost. Repeating it does no harm.
  return !outcome.ok && outcome.reason === 'unreachable' ? put(AppGlobals.GET_USER_HOME_AUTHORITY, changed) : outcome;
}

/** Also succeeds if someone else has already removed the member, or if only the response was lost. */
export async function removeMember(homeUid: string, userUid: string): Promise<Outcome<unknown>> {
  const member = await readMember(homeUid, userUid);
  if (!member.ok || member.reply === 'gone') return member;
  if (isOwner(member.reply)) return failure('refused');
  const outcome = await endMembership(userUid);
  if (outcome.ok) return outcome;
  const after = await readMember(homeUid, userUid);
  return after.ok && after.reply === 'gone' ? after : outcome;
}
