const label = /^[a-z\d]([a-z\d-]{0,61}[a-z\d])?$/i;

/** An IPv4 address or the name of a host. */
export function isHost(text: string): boolean {
  const parts = text.split('.');
  // Numbers alone can only be an address.
  if (parts.every(part => /^\d*$/.test(part))) return parts.length === 4 && parts.every(part => /^\d{1,3}$/.test(part) && Number(part) < 256);
  return text.length < 254 && parts.every(part => label.test(part));
}
