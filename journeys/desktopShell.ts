/*
 * Bundles the page half of a bridge, injects it into a Playwright page, and gives the program a
 * `Shell` built from plain functions. Requests from the page travel through `toProgram` to the
 * handlers that the program registers with `answer`, and values return through `send` and
 * `receiveFromApp`. What the program does to its window, tray and notifications is recorded in
 * `seen`, while the callbacks it hands over are kept in `system`, where a test can fire them. The
 * page must already show the app when the shell is created, and the program must open its window
 * before the bridge exists there.
 */
import { execFile } from 'node:child_process';
import { resolve } from 'node:path';
import { promisify } from 'node:util';
import type { Page } from 'playwright-core';
import { build } from 'vite';
import { type Handlers, isValidMessage } from '../desktop/bridge/messages.ts';
import type { Shell, ShellEvents } from '../desktop/main/program.ts';
import type { SystemSource } from '../desktop/main/screenSources.ts';

/** Builds the page's side of the bridge. In the installed app, this script runs before the page's own scripts. */
async function bridgeScript(): Promise<string> {
  // With `write: false` the bundle stays in memory. The `iife` format assigns the exports of the
  // entry to a global called `bridge`, which the code appended below relies on.
  const built = await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    build: {
      write: false,
      minify: false,
      lib: {
        entry: resolve(import.meta.dirname, '../desktop/bridge/makeBridge.ts'),
        formats: ['iife'],
        name: 'bridge',
      },
    },
  });
  // Vite returns either one result or an array of them, and `flat` turns both into an array. A
  // watcher has no `output`, so it ends in the error below, just like an empty result.
  const [result] = [built].flat();
  const [script] = result && 'output' in result ? result.output : [];
  if (script?.type !== 'chunk') throw new Error('The bridge was not built.');
  // `receiveFromApp` calls a copy of each set, so a callback can unsubscribe while the others are
  // being called. A name without listeners falls back to an empty list, and its message is
  // dropped.
  return `${script.code}
    const listeners = {};
    window.receiveFromApp = (name, values) => [...(listeners[name] ?? [])].forEach(callback => callback(...values));
    window.quorvel = bridge.makeBridge({
      request: (name, args) => window.toProgram(name, args),
      send: (name, args) => void window.toProgram(name, args),
      subscribe(name, callback) {
        (listeners[name] ??= new Set()).add(callback);
        return () => listeners[name].delete(callback);
      },
    }, 'win32');`;
}

type Notice = Parameters<Shell<SystemSource>['notices']['show']>[0];
type UpdaterEvents = Parameters<Shell<SystemSource>['autoUpdater']['start']>[0];

/**
 * Simulates the desktop shell around this page. Only windows, notifications and other parts of the system are simulated:
 * the app's own code runs unchanged, with real files and this computer's real processes.
 */
export async function createDesktopShell(page: Page, userData: string) {
  const seen = {
    isShown: false,
    isMaximized: false,
    overlay: '',
    tooltip: '',
    notices: [] as Notice[],
    hasQuit: false,
    hasInstalled: false,
  };
  // Each field stays empty until the program hands over that callback, which is why callers use
  // `?.`.
  const system: {
    handlers?: Handlers;
    events?: ShellEvents;
    updater?: UpdaterEvents;
    openFromTray?: () => void;
    requestScreen?: () => Promise<SystemSource | null>;
  } = {};
  const run = promisify(execFile);
  const { origin } = new URL(page.url());

  // Playwright keeps an exposed function across navigations, so it is still there after the reload
  // in `openWindow`.
  await page.exposeFunction('toProgram', (name: string, args: readonly unknown[]) => {
    // `undefined` arrives here as `null`.
    const restored = args.map(value => value ?? undefined);
    // A `null` may be a real value or a former `undefined`, so a message passes if either reading
    // is valid. The handler then gets the restored arguments: `['a', null]` becomes `['a',
    // undefined]`. Before `answer` has been called, every request throws.
    if (!system.handlers || !(isValidMessage(name, args) || isValidMessage(name, restored)))
      throw new Error(name);
    return (system.handlers[name] as (...args: readonly unknown[]) => unknown)(...restored);
  });
  // An init script runs on later page loads, not on the document that is already open.
  await page.addInitScript({ content: await bridgeScript() });

  const shell: Shell<SystemSource> = {
    platform: process.platform,
    version: '1.0.0',
    isInstalled: true,
    userData,
    processId: process.pid,
    downloadOrigin: origin,
    disableHardwareAcceleration: () => undefined,
    isOnlyInstance: () => true,
    registerDeepLinks: () => undefined,
    subscribe: events => void Object.assign(system, { events }),
    answer: handlers => void Object.assign(system, { handlers }),
    whenReady: async () => undefined,
    openWindow(events, requestScreen) {
      Object.assign(system, { requestScreen });
      seen.isShown = true;
      // This load is the first one that runs the bridge script. It isn't awaited, because the
      // window has to be returned synchronously.
      void page.reload();
      const maximize = (isMaximized: boolean) => () => {
        seen.isMaximized = isMaximized;
        events.maximized(isMaximized);
      };
      const show = (isShown: boolean) => () => {
        seen.isShown = isShown;
      };
      return {
        show: show(true),
        hide: show(false),
        focus: events.focus,
        minimize: show(false),
        restore: show(true),
        maximize: maximize(true),
        unmaximize: maximize(false),
        isMinimized: () => false,
        isMaximized: () => seen.isMaximized,
        isFocused: () => false,
        reload: () => void page.reload(),
        flashFrame: () => undefined,
        setOverlayIcon(picture, description) {
          seen.overlay = picture ? description : '';
        },
        setBackgroundThrottling: () => undefined,
        // Messages get lost while the page is loading, as in the real window.
        send: (name, ...values) =>
          void page
            .evaluate(([name, values]) => (window as unknown as PageWindow).receiveFromApp(name, values), [
              name,
              values,
            ] as const)
            .catch(() => undefined),
      };
    },
    openTray({ open }) {
      Object.assign(system, { openFromTray: open });
      return {
        setImage: () => undefined,
        setTooltip(text) {
          seen.tooltip = text;
        },
      };
    },
    quit() {
      seen.hasQuit = true;
    },
    relaunch: () => undefined,
    listSources: async () => [
      { id: 'screen:0:0', name: 'Whole screen', thumbnail: '' },
      { id: 'window:42:0', name: 'Holiday pictures', thumbnail: '' },
    ],
    notices: {
      isSupported: () => true,
      show(notice) {
        seen.notices.push(notice);
        // Closing removes the notice from the list, so the list shows what is still on the screen.
        return { close: () => seen.notices.splice(seen.notices.indexOf(notice), 1) };
      },
    },
    encryption: {
      isAvailable: () => true,
      // The bytes are reversed, so "a" (61 00) is stored as 00 61 and a test can tell the stored
      // value from the text.
      encrypt: text => Buffer.from(text, 'utf16le').reverse(),
      // `reverse` works in place, so it gets a copy. Otherwise, decrypting would change the
      // caller's buffer.
      decrypt: data => Buffer.from(data).reverse().toString('utf16le'),
    },
    setOpensAtLogin: () => undefined,
    autoUpdater: {
      start: updater => void Object.assign(system, { updater }),
      // Reports only that a check has begun. The test decides the outcome by calling `notFound`,
      // `found` or `downloaded` itself.
      check: async () => system.updater?.checking(),
      quitAndInstall() {
        seen.hasInstalled = true;
      },
    },
    appAudioAddon: () => null,
    // Runs the real command. The promise rejects if the command fails or prints more than
    // `maxBuffer` allows.
    run: async (command, args, maxBuffer) => (await run(command, [...args], { maxBuffer })).stdout,
    processMemory: () => [{ type: 'Browser', kilobytes: 100 }],
    clearCache: async () => 0,
  };
  return { shell, seen, system };
}

type PageWindow = { receiveFromApp(name: string, values: readonly unknown[]): void };
