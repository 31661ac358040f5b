import { LoginApiTable } from '../../cloud/services/LoginApiTable';
import { sameSessionCheck } from '../../core/session';

/** What the logged-in account may do, as the server names it. */
export const UserAuthorities = { USER_AUTHORITIES: [] as string[] };

/** The right to create homes. */
export const HOME_CREATE = 'homeCreate';

/** Resolves with the server's error, if any. */
export async function readUserAuthorities(): Promise<string | undefined> {
  const isSameSession = sameSessionCheck();
  const reply = await LoginApiTable.getUserInSession();
  if (!isSameSession()) return undefined;
  if (reply.error) return reply.error;
  UserAuthorities.USER_AUTHORITIES = reply.authorities ?? [];
  return undefined;
}
