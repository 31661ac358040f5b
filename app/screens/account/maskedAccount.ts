/** Hides the middle of a mobile number, which has 11 characters. An e-mail address of that length stays whole. */
export const maskedAccount = (account: string): string => (/^[^@]{11}$/.test(account) ? `${account.slice(0, 3)}****${account.slice(7)}` : account);
