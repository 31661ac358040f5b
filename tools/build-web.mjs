import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { cpSync, existsSync, readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
/** `SIM_DIST` names another folder, as it does for the simulated installation that serves it. */
const dist = process.env.SIM_DIST ?? join(root, 'dist');
const stamp = join(dist, '.stamp');

/** Changes with any file from which the bundle is built. */
function fingerprint() {
  const hash = createHash('sha1');
  const add = path => hash.update(path).update(readFileSync(join(root, path)));
  const walk = folder => {
    for (const entry of readdirSync(join(root, folder), { withFileTypes: true }).sort((a, b) => (a.name < b.name ? -1 : 1))) {
      const path = `${folder}/${entry.name}`;
      if (entry.isDirectory()) walk(path);
      else if (!/\.test\.tsx?$/.test(entry.name)) add(path);
    }
  };
  walk('app');
  ['index.ts', 'app.config.ts', 'babel.config.js', 'metro.config.js', 'package.json', 'package-lock.json'].forEach(add);
  return hash.update(process.env.EXPO_PUBLIC_LUMENO_SETTINGS ?? '').digest('hex');
}

/** For machines without a Chinese font, which "℃" needs, too. The browser only loads the characters of a page. Latin ones stay its own. */
function addFont() {
  const font = join(root, 'node_modules/@fontsource-variable/noto-sans-sc');
  const { version } = JSON.parse(readFileSync(join(font, 'package.json'), 'utf8'));
  const at = `assets/chinese-${version}`;
  const faces = readFileSync(join(font, 'index.css'), 'utf8').match(/@font-face \{[^}]*\}/g).filter(face => !/latin|cyrillic|vietnamese/.test(face));
  cpSync(join(font, 'files'), join(dist, at, 'files'), { recursive: true });
  writeFileSync(join(dist, at, 'index.css'), faces.join(''));
  return `<link rel="stylesheet" href="/${at}/index.css" media="print" onload="this.media='all'">`;
}

/**
 * Makes the window as dark as the app, before it renders. The first screen that opens loads the code that screens share
 * (`app/platform/sharedCode.web.ts`).
 */
function finishPage() {
  const file = join(dist, 'index.html');
  const page = readFileSync(file, 'utf8');
  writeFileSync(file, page
    .replace('</head>', `<style>html { background: #2D3746 }</style>${addFont()}</head>`)
    .replace(/<script src="([^"]*__common[^"]*)" defer><\/script>/, '<script>window.LUMENO_SHARED_CODE="$1"</script>'));
}

/** Builds the web app, unless it was already built from the same files. */
export function buildWeb() {
  const current = fingerprint();
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === current) return;
  console.log('Building the web app …');
  execFileSync(process.execPath, ['node_modules/expo/bin/cli', 'export', '--platform', 'web', '--output-dir', dist], {
    cwd: root,
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
  });
  finishPage();
  writeFileSync(stamp, current);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) buildWeb();
