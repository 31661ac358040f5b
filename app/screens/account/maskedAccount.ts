/** A mobile number of 11 digits hides its middle; any other account shows whole. */
export const maskedAccount = (account: string): string =>
  account.length === 11 && !account.includes('@') ? `${account.slice(0, 3)}****${account.slice(7)}` : account;
