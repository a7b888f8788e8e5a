import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';
import { firstPaint } from './tools/firstPaint.ts';
import { serviceWorker } from './tools/serviceWorker.ts';

/** Where `npm run dev` finds the local server. */
const localServer = { target: `http://localhost:${process.env.PORT ?? 4400}`, ws: true };

/** The journeys through 3D rooms. */
const IN_3D = ['journeys/{room,gameTable,den}*.test.ts'];

export default defineConfig({
  root: 'client',
  publicDir: '../assets',
  plugins: [react(), firstPaint(), serviceWorker()],
  server: {
    proxy: {
      '/api': localServer,
      '/hubs': localServer,
      '/dev': localServer,
      // Beside these pages of the server's, the client's own models lie there.
      '/lounge/embed': localServer,
      '/lounge/player': localServer,
      '/v1': localServer,
      '/steam': localServer,
      '/wiki': localServer,
      // The pages' own code lies there too, and its names have a dot.
      '^/events/[^.]+$': localServer,
    },
  },
  build: {
    outDir: '../dist/client',
    emptyOutDir: true,
    target: 'es2023',
    // Browsers of that age know the preload of modules.
    modulePreload: { polyfill: false },
    rolldownOptions: {
      output: {
        codeSplitting: {
          // What every evening begins with comes in three files, each with all it needs: the page, the workspace with
          // Home in it, and what one opens from there. Home's 3D figure waits for that, so that its models hold up nobody.
          groups: [
            { name: 'page', test: /\/client\/main\.tsx$/, priority: 3 },
            // The tour shows its progress and a camera, and must not wait for what follows later.
            { name: 'workspace', test: /\/(Workspace\.tsx|Progress\.tsx|icons\/video\.mjs)$/, priority: 2 },
            {
              name: 'next',
              test: /\/(DmChat|Sidebar|MainColumn|MembersPanel|FollowUp|LiveFigure)\.tsx$/,
              priority: 1,
            },
            // An icon that only later screens use would be a file of its own, and named wherever one of them is opened.
            { name: 'icons', test: /\/lucide-react\// },
          ],
        },
      },
    },
    // Everything 3D stands on one large library, which is fetched when the first figure is to be seen.
    chunkSizeWarningLimit: 900,
  },
  test: {
    root: import.meta.dirname,
    // What a passing test prints is of no use to anybody.
    silent: 'passed-only',
    projects: [
      {
        test: {
          name: 'unit',
          root: import.meta.dirname,
          include: ['{contract,rules,client,localserver,desktop,tools}/**/*.test.{ts,tsx}'],
          setupFiles: ['client/core/testing/endOfFile.ts'],
          // A busy machine is no fault.
          testTimeout: 30_000,
          hookTimeout: 60_000,
        },
      },
      {
        test: {
          name: 'journeys',
          root: import.meta.dirname,
          include: ['journeys/**/*.test.ts'],
          exclude: IN_3D,
          testTimeout: 60_000,
          hookTimeout: 60_000,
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
          // Without a graphics card, two people in a room keep every processor busy.
          maxWorkers: 1,
        },
      },
    ],
  },
});
