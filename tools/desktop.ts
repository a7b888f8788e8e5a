/**
 * `npm run desktop` builds the desktop program and starts it; `npm run desktop -- --package` creates its installers. It
 * connects to VITE_API_BASE or to the local server. Electron downloads its binary at the first start.
 */
import { spawnSync } from 'node:child_process';
import { copyFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { build } from 'vite';

const root = resolve(import.meta.dirname, '..');
/** Everything that gets installed: the program, the page, the bridge between them and the icons. */
const target = join(root, 'dist/desktop');

const isToPackage = process.argv.includes('--package');
if (isToPackage && !process.env.VITE_API_BASE) {
  console.error('Installers need VITE_API_BASE: the address of the server that the installed program uses.');
  process.exit(1);
}
process.env.VITE_API_BASE ||= `http://localhost:${process.env.PORT ?? 4400}`;
// The installers contain the address of their updates, and `desktop/installers.json` can't have a default for it.
process.env.VITE_DOWNLOAD_ORIGIN ||= process.env.VITE_API_BASE;

/** Bundles everything except Electron into one script, so the program ships without packages. */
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
