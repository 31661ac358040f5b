import { settings } from '../core/settings';

const GATEWAY_PORT = '9090';

/** Resolves with true if the home gateway answers at this LAN address, on the port that the app uses. */
export async function ping(host: string, timeoutMs: number): Promise<boolean> {
  if (!host) return false;
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), timeoutMs);
  try {
    // Any answer will do, also one that a browser may not read.
    await fetch(`http://${host}:${settings.lanPorts[GATEWAY_PORT] ?? GATEWAY_PORT}/`, { mode: 'no-cors', signal: abort.signal });
    return true;
  } catch {
    return false;
  } finally {
    clearTimeout(timer);
  }
}
