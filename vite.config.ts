import { realpathSync } from 'node:fs';
import react from '@vitejs/plugin-react';
import { normalizePath } from 'vite';
import { defineConfig } from 'vitest/config';
import { firstPaint } from './tools/firstPaint.ts';
import { serviceWorker } from './tools/serviceWorker.ts';

/** The local server that `npm run dev` starts. */
const localServer = { target: `http://localhost:${process.env.PORT ?? 4400}`, ws: true };

const IN_3D = ['journeys/{room,gameTable,den}*.test.ts'];

/** Returns a function that selects these modules for a chunk of the build. Throws if one of them no longer exists. */
function modules(...paths: readonly string[]) {
  const ids = paths.map(path => normalizePath(realpathSync(path)));
  return (id: string) => ids.includes(id);
}

const ICONS = 'node_modules/lucide-react/dist/esm/icons';

export default defineConfig({
  root: 'client',
  publicDir: '../assets',
  plugins: [react(), firstPaint(), serviceWorker()],
  server: {
    proxy: {
      '/api': localServer,
      '/hubs': localServer,
      '/dev': localServer,
      // Only these pages in `/lounge` come from the server. The client's 3D models are in the same folder.
      '/lounge/embed': localServer,
      '/lounge/player': localServer,
      '/v1': localServer,
      '/steam': localServer,
      '/wiki': localServer,
      // The client's own scripts in this folder have a dot in their names.
      '^/events/[^.]+$': localServer,
    },
  },
  build: {
    outDir: '../dist/client',
    emptyOutDir: true,
    target: 'es2023',
    // All browsers that support this target preload modules themselves.
    modulePreload: { polyfill: false },
    rolldownOptions: {
      output: {
        codeSplitting: {
          // Startup needs three files: the page, the workspace with Home, and the screens that users open from there. The
          // 3D character on Home is in the third, so that nothing waits for its models. People who aren't signed in only
          // need the first one and the sign-in card.
          groups: [
            // Includes the little that the sign-in card shares with the workspace, so that the card doesn't
            // wait for the whole workspace.
            {
              name: 'page',
              test: modules(
                'client/main.tsx',
                'client/signin/gates/lazyGates.ts',
                'client/ui/controls/Field.tsx',
                'client/ui/useScrollIntoView.ts',
                `${ICONS}/info.mjs`,
                `${ICONS}/unplug.mjs`,
              ),
              priority: 4,
            },
            // The tour needs the progress bar and a camera icon, and must not wait for later files.
            {
              name: 'workspace',
              test: modules(
                'client/shell/SignedIn.tsx',
                'client/ui/marks/Progress.tsx',
                `${ICONS}/video.mjs`,
              ),
              priority: 3,
            },
            { name: 'signin', test: modules('client/signin/AuthScreen.tsx'), priority: 2 },
            {
              name: 'next',
              test: modules(
                'client/chat/DmChat.tsx',
                'client/home/hero/LiveCharacter.tsx',
                'client/workspace/FollowUp.tsx',
                'client/workspace/main/MainColumn.tsx',
                'client/workspace/members/MembersPanel.tsx',
                'client/workspace/sidebar/Sidebar.tsx',
              ),
              priority: 1,
            },
            // Icons that only later screens use. Without this group, each would become a tiny file of its own.
            { name: 'icons', test: /\/lucide-react\// },
          ],
        },
      },
    },
    // All 3D code needs one large library. It only loads when the first character becomes visible.
    chunkSizeWarningLimit: 900,
  },
  test: {
    root: import.meta.dirname,
    // Hides the output of passing tests.
    silent: 'passed-only',
    projects: [
      {
        test: {
          name: 'unit',
          root: import.meta.dirname,
          include: ['{contract,rules,client,localserver,desktop,tools}/**/*.test.{ts,tsx}'],
          setupFiles: ['client/core/testing/endOfFile.ts', 'client/core/testing/waitFor.ts'],
          // Generous limits, because a busy machine isn't a fault.
          testTimeout: 30_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
      {
        test: {
          name: 'journeys',
          root: import.meta.dirname,
          include: ['journeys/**/*.test.ts'],
          exclude: IN_3D,
          testTimeout: 120_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 20_000 } },
          maxWorkers: 3,
        },
      },
      {
        test: {
          name: 'rooms',
          root: import.meta.dirname,
          include: IN_3D,
          testTimeout: 600_000,
          hookTimeout: 60_000,
          // Without a graphics card, two people in a room keep all processors busy.
          maxWorkers: 1,
        },
      },
    ],
  },
});
