/** What the logged-in account may do, as the server names it. */
export const UserAuthorities = { USER_AUTHORITIES: [] as string[] };

/** The right to create homes. */
export const HOME_CREATE = 'homeCreate';
