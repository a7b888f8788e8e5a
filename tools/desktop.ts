/**
 * `npm run desktop` builds the desktop program and starts it; `npm run desktop -- --package` makes its installers.
 * It signs in at VITE_API_BASE, or at the local server. Electron fetches its binary at the first start.
 */
import { spawnSync } from 'node:child_process';
import { copyFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { build } from 'vite';

const root = resolve(import.meta.dirname, '..');
/** All that is installed: the program, the page, the bridge between them, and the icons. */
const target = join(root, 'dist/desktop');

const isToPackage = process.argv.includes('--package');
if (isToPackage && !process.env.VITE_API_BASE) {
  console.error('Installers need VITE_API_BASE: the server that everybody who installs them signs in at.');
  process.exit(1);
}
process.env.VITE_API_BASE ||= `http://localhost:${process.env.PORT ?? 4400}`;

/** Everything but Electron becomes part of one script: the program brings no packages along. */
const script = (source: string, name: string) =>
  build({
    root,
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    ssr: { noExternal: true },
    build: {
      ssr: join(root, source),
      outDir: target,
      emptyOutDir: false,
      target: 'node22',
      rollupOptions: { external: ['electron'], output: { format: 'cjs', entryFileNames: name } },
    },
  });

async function buildProgram(): Promise<void> {
  await build({
    root: join(root, 'client'),
    configFile: join(root, 'vite.config.ts'),
    logLevel: 'warn',
    build: { outDir: join(target, 'client') },
  });
  await script('desktop/main/main.ts', 'main.cjs');
  await script('desktop/bridge/preload.ts', 'bridge.cjs');
  mkdirSync(target, { recursive: true });
  for (const icon of ['icon.png', 'icon.ico'])
    copyFileSync(join(root, 'desktop/icons', icon), join(target, icon));
  const { name, version, description } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'));
  writeFileSync(
    join(target, 'package.json'),
    JSON.stringify({ name, version, description, main: 'main.cjs' }),
  );
}

await buildProgram();
const command = isToPackage
  ? ['electron-builder', '--config', 'desktop/installers.json']
  : ['electron', target];
const { status } = spawnSync('npx', ['--no-install', ...command], { cwd: root, stdio: 'inherit' });
process.exit(status ?? 1);
