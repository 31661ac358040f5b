import { existsSync, readFileSync, statSync } from 'node:fs';
import { extname, join, normalize } from 'node:path';
import type { Settings } from '../app/core/settings';
import type { Installation } from './installation';

const DIST = process.env.SIM_DIST ?? join(__dirname, '..', 'dist');

const types: Record<string, string> = {
  '.html': 'text/html;charset=UTF-8',
  '.js': 'text/javascript;charset=UTF-8',
  '.css': 'text/css',
  '.json': 'application/json',
  '.png': 'image/png',
  '.ico': 'image/x-icon',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
};

/** Serves the built web app with this installation's addresses, which depend on the request: another phone needs another host name. */
export function servePage(installation: Installation, settingsAt: (url: string) => Partial<Settings>): void {
  installation.route('page', '/', ({ method, path, query, headers }) => {
    if (method !== 'GET') return undefined;
    const file = join(DIST, normalize(path));
    if (!file.startsWith(DIST)) return undefined;
    if (path !== '/' && existsSync(file) && statSync(file).isFile()) {
      const isHashed = path.startsWith('/_expo/') || path.startsWith('/assets/');
      return {
        headers: { 'content-type': types[extname(file)] ?? 'application/octet-stream', 'cache-control': isHashed ? 'max-age=31536000, immutable' : 'no-cache' },
        body: readFileSync(file),
      };
    }
    if (path !== '/') return undefined;
    const page = readFileSync(join(DIST, 'index.html'), 'utf8');
    const given = {
      ...settingsAt(headers.host ? `http://${headers.host}` : installation.url),
      ...(query.get('platform') ? { platform: query.get('platform') } : {}),
      hasHomekit: query.has('homekit'),
      hasNfc: query.has('nfc'),
    };
    const script = `<script>window.LUMENO_SETTINGS=${JSON.stringify(given).replace(/</g, '\\u003c')}</script>`;
    return { headers: { 'content-type': types['.html'], 'cache-control': 'no-cache' }, body: page.replace('<head>', `<head>${script}`) };
  });
}
