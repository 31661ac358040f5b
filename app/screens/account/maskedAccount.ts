/** Hides the middle of an account of 11 characters, which is a mobile number. */
export const maskedAccount = (account: string): string => (account.length === 11 ? `${account.slice(0, 3)}****${account.slice(7)}` : account);
