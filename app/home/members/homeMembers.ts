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

/** Whoever has no role that the app knows has the fewest rights. */
export const roleOf = (authorities: readonly string[]): HomeRole => roles.find(role => authorities.includes(role)) ?? 'user';

/** Whoever has no role, as a service provider, changes nothing. */
const isAtLeast = (viewer: HomeRole | undefined, member: HomeRole) => !!viewer && roles.indexOf(viewer) <= roles.indexOf(member);

export const mayRename = isAtLeast;

/** Give another role, or remove from the home. */
export const mayManage = (viewer: HomeRole | undefined, member: HomeRole): boolean => viewer !== member && isAtLeast(viewer, member);

const authoritiesOf = (role: HomeRole) => roles.slice(roles.indexOf(role));

export interface HomeMember {
  userUid: string;
  name: string;
  /** Phone number or e-mail address. */
  phone: string;
  authority: HomeRole;
}

/** Whoever was invited without a name goes by their account. */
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

/** Owners first, then administrators. The service provider is none of them. Undefined while the server does not tell. */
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
  /** The person's own record as a member of that home. */
  homeUserUid: string;
  authorities: string[];
}

const memberships = reply({ body: list(record<Membership>({ homeUid: key, homeUserUid: text, authorities: list(text) })) });

/** The person's own memberships, by home. */
export async function readMemberships(): Promise<Membership[] | undefined> {
  const outcome = await get(AppGlobals.GET_USER_HOME_AUTHORITY, memberships);
  return outcome.ok ? outcome.reply.body : undefined;
}

type Receiver = Pick<HomeMember, 'name' | 'phone'>;

/** From the installer to the person who lives there. */
export const handOverHome = (homeUid: string, { name, phone }: Receiver) => put(AppGlobals.MOVE_HOME, { homeUid, userName: phone, name });

/** From the owner to another member. */
export const moveOwnership = (homeUid: string, { name, phone }: Receiver) => put(AppGlobals.OWNER_MOVE_HOME, { homeUid, userName: phone, name });

/** What a visitor's phone reads to come in. */
export async function createShareCode(homeUid: string): Promise<Outcome<string>> {
  const outcome = await postJson(`${AppGlobals.BASE_URL}api/homeShare/v1`, { homeUid });
  if (!outcome.ok) return { ...outcome, reply: undefined };
  const { body } = outcome.reply;
  return typeof body === 'string' && body ? { ok: true, reply: body } : failure('unreadable');
}

const endMembership = (homeUserUid: string) => httpDelete(`${AppGlobals.GET_USER_HOME_AUTHORITY}/${encodeURIComponent(homeUserUid)}`);

/** Also done when only the answer was lost. */
export async function leaveHome(homeUid: string, homeUserUid: string): Promise<Outcome<unknown>> {
  const outcome = await endMembership(homeUserUid);
  const own = outcome.ok ? undefined : await readMemberships();
  return own && !own.some(membership => membership.homeUid === homeUid) ? { ok: true, reply: own } : outcome;
}

/** The account is a member once it has accepted. */
export const inviteMember = (homeUid: string, { name, phone, authority }: Omit<HomeMember, 'userUid'>) =>
  postJson(`${AppGlobals.BASE_URL}api/homeUserInvite/v1`, { homeUid, homeUserName: name, invitedUserName: phone, authorities: authoritiesOf(authority) });

/** As the server knows them now: somebody else may have changed them since they were shown. `gone` when the home has them no more. */
async function readMember(homeUid: string, userUid: string): Promise<Outcome<HomeUser | 'gone'>> {
  const detail = await readHome(homeUid);
  if (!detail.ok) return { ...detail, reply: undefined };
  const members = detail.reply.body?.homeUsers ?? [];
  // A home has at least the one who asks: a reply without anybody tells nothing.
  return members.length ? { ok: true, reply: members.find(({ uid }) => uid === userUid) ?? 'gone' } : failure('refused');
}

/** A home keeps its owner until it is handed over. */
const isOwner = ({ authorities }: HomeUser) => roleOf(authorities) === 'owner';

/** The server takes name and role together: the one that is not changed stays as it is there. Undefined when the home has them no more. */
export async function changeMember(homeUid: string, userUid: string, { name, authority }: Partial<Pick<HomeMember, 'name' | 'authority'>>): Promise<Outcome<unknown> | undefined> {
  const member = await readMember(homeUid, userUid);
  if (!member.ok) return member;
  if (member.reply === 'gone') return undefined;
  if (authority && isOwner(member.reply)) return failure('refused');
  const changed = { homeUserUid: userUid, name: name ?? member.reply.name, authorities: authority ? authoritiesOf(authority) : member.reply.authorities };
  const outcome = await put(AppGlobals.GET_USER_HOME_AUTHORITY, changed);
  // It may have been obeyed, and only its answer lost: a second time it changes nothing more.
  return !outcome.ok && outcome.reason === 'unreachable' ? put(AppGlobals.GET_USER_HOME_AUTHORITY, changed) : outcome;
}

/** Also done when somebody else was quicker, or only the answer was lost. */
export async function removeMember(homeUid: string, userUid: string): Promise<Outcome<unknown>> {
  const member = await readMember(homeUid, userUid);
  if (!member.ok || member.reply === 'gone') return member;
  if (isOwner(member.reply)) return failure('refused');
  const outcome = await endMembership(userUid);
  if (outcome.ok) return outcome;
  const after = await readMember(homeUid, userUid);
  return after.ok && after.reply === 'gone' ? after : outcome;
}
