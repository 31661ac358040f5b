/** A browser reaches a broker only by WebSocket, which it expects at the usual path. */
export function transportFor(address: string): { url: string } {
  return { url: address.replace(/^mqtt(s?):\/\/([^/]+).*$/, 'ws$1://$2/mqtt') };
}
