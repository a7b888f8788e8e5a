import { resolve } from 'node:path';
import { build, type Plugin } from 'vite';

const SOURCE = resolve(import.meta.dirname, '../client/core/notifications/worker/sw.ts');

/** Bundles the worker as one classic script, because not every browser supports modules in service workers. */
async function bundle(): Promise<string> {
  const built = await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    build: { write: false, target: 'es2023', rollupOptions: { input: SOURCE, output: { format: 'iife' } } },
  });
  const [result] = [built].flat();
  const [script] = result && 'output' in result ? result.output : [];
  if (script?.type !== 'chunk') throw new Error('The service worker was not built.');
  return script.code;
}

/**
 * Puts the service worker next to the page. Its name never changes, because browsers look for newer
 * versions under the same address.
 */
export function serviceWorker(): Plugin {
  return {
    name: 'service-worker',
    async generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'sw.js', source: await bundle() });
    },
    configureServer(server) {
      server.middlewares.use('/sw.js', async (_request, response, next) => {
        try {
          response.setHeader('Content-Type', 'text/javascript');
          response.end(await bundle());
        } catch (error) {
          next(error);
        }
      });
    },
  };
}
