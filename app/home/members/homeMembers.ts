import { failure, type Outcome } from '../../cloud/HttpUtil/outcome';
import { delete as httpDelete, get, postJson, put } from '../../cloud/HttpUtil/plain';
import { reply } from '../../cloud/replies';
import { AppGlobals } from '../../core/AppGlobals';
import { key, list, record, text } from '../../core/shape';

/** Who belongs to a home, and what each may do there. */

export type HomeRole = 'owner' | 'manage' | 'user';

const roles: readonly HomeRole[] = ['owner', 'manage', 'user'];

/** Whoever has no role that the app knows has the fewest rights. */
export const roleOf = (authorities: readonly string[]): HomeRole => roles.find(role => authorities.includes(role)) ?? 'user';

export interface HomeMember {
  userUid: string;
  name: string;
  /** Phone number or e-mail address. */
  phone: string;
  authority: HomeRole;
}

interface HomeUser {
  uid: string;
  name: string;
  userName: string;
  authorities: string[];
}

const homeUsers = reply({
  body: record<{ homeUsers: HomeUser[] }>({ homeUsers: list(record({ uid: key, name: text, userName: text, authorities: list(text) })) }),
});

/** Owners first, then administrators. The service provider is none of them. Undefined while the server does not tell. */
export async function readMembers(homeUid: string): Promise<HomeMember[] | undefined> {
  const detail = await get(AppGlobals.GET_HOME_DETAILS + homeUid, homeUsers);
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

export const leaveMembership = (homeUserUid: string) => httpDelete(`${AppGlobals.GET_USER_HOME_AUTHORITY}/${encodeURIComponent(homeUserUid)}`);
