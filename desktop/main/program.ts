import { join } from 'node:path';
import type { Handlers } from '../bridge/messages.ts';
import { activityScanner } from './activity/activityScanner.ts';
import { listProcesses, type RunProgram } from './activity/listProcesses.ts';
import { type AppAudioAddon, appAudio } from './appAudio.ts';
import { accelerationChoice, startupChoice } from './choices.ts';
import { isDeepLink } from './links.ts';
import { mainWindow, type ShellWindow, type WindowEvents } from './mainWindow.ts';
import { notifications } from './notifications.ts';
import { type SystemSource, screenSources } from './screenSources.ts';
import { type Encryption, secureStore } from './secureStore.ts';
import { releaseHistory } from './updates/releaseHistory.ts';
import { type AutoUpdater, updater } from './updates/updater.ts';
import { updaterLog } from './updates/updaterLog.ts';

export type ShellEvents = {
  /** The user started the program a second time, possibly with a link. */
  secondInstance(args: readonly string[]): void;
  /** macOS sends links as an event of their own. */
  openUrl(url: string): void;
  /** The user clicked the program's icon in the macOS dock. */
  activate(): void;
  beforeQuit(): void;
  allWindowsClosed(): void;
};

export type Tray = { setImage(picture: string): void; setTooltip(text: string): void };

/** Everything the program needs from the desktop shell. Tests replace it; `electronShell.ts` is the real one. */
export type Shell<Source extends SystemSource> = {
  readonly platform: string;
  readonly version: string;
  /** False when the program runs from its source. */
  readonly isInstalled: boolean;
  readonly userData: string;
  readonly processId: number;
  readonly downloadOrigin: string;

  disableHardwareAcceleration(): void;
  /** Returns false if the program is already running. The running one gets a `secondInstance` event. */
  isOnlyInstance(): boolean;
  registerDeepLinks(): void;
  subscribe(events: ShellEvents): void;
  /** Handles messages from the page. */
  answer(handlers: Handlers): void;
  /** Resolves when windows can be opened. */
  whenReady(): Promise<void>;
  openWindow(events: WindowEvents, requestScreen: () => Promise<Source | null>): ShellWindow;
  openTray(events: { open(): void; quit(): void }): Tray;
  quit(): void;
  relaunch(): void;

  listSources(size: { readonly width: number; readonly height: number }): Promise<readonly Source[]>;
  readonly notices: Parameters<typeof notifications>[0];
  readonly encryption: Encryption;
  setOpensAtLogin(opensAtLogin: boolean): void;
  readonly autoUpdater: AutoUpdater;
  readonly appAudioAddon: () => AppAudioAddon | null;
  readonly run: RunProgram;
  processMemory(): readonly { readonly type: string; readonly kilobytes: number }[];
  /** Returns the number of bytes that were freed. */
  clearCache(): Promise<number>;
};

/** Starts the program behind the window. Returns a function that stops its timers. */
export function startProgram<Source extends SystemSource>(shell: Shell<Source>): () => void {
  const own = (file: string) => join(shell.userData, file);
  let isQuitting = false;
  let isRestarting = false;
  /** False until windows can be opened. The window then opens on its own, so earlier requests to show it are ignored. */
  let isUp = false;
  let tray: Tray | null = null;

  const acceleration = accelerationChoice(own('performance.json'));
  const isAccelerated = acceleration.read();
  // Only works before the page's process starts.
  if (!isAccelerated) shell.disableHardwareAcceleration();

  const window = mainWindow(events => shell.openWindow(events, sources.request), {
    isQuitting: () => isQuitting,
    pageGone() {
      sources.cancel();
      audio.stop();
      updates.hold(false);
    },
  });
  const sources = screenSources<Source>({ list: shell.listSources }, list =>
    window.send('screen:sources', list),
  );
  const startup = startupChoice(
    own('startup-choice.json'),
    { isSupported: shell.isInstalled && shell.platform !== 'linux', set: shell.setOpensAtLogin },
    Date.now,
  );
  const audio = appAudio(shell.appAudioAddon, shell.processId, (...samples) =>
    window.send('app-audio:data', ...samples),
  );
  const scanner = activityScanner(
    { processes: () => listProcesses(shell.platform, shell.run), track: audio.track },
    window.send,
  );
  const updates = updater({
    auto: {
      ...shell.autoUpdater,
      quitAndInstall(options) {
        // Some systems close the window before they send `beforeQuit`.
        isQuitting = true;
        shell.autoUpdater.quitAndInstall(options);
        // If the installation failed, the program keeps running, and closing its window must only hide it.
        isQuitting = updates.status()?.state === 'downloaded';
      },
    },
    version: shell.version,
    attemptFile: own('update-attempt.json'),
    log: updaterLog(own('updater.log')),
    send: window.send,
  });
  const tokens = secureStore(own('secure-store.json'), shell.encryption);

  shell.answer({
    'secure:get': tokens.get,
    'secure:set': tokens.set,
    'secure:delete': tokens.delete,

    'win:minimize': () => window.current()?.minimize(),
    'win:toggle-maximize': window.toggleMaximize,
    'win:close': window.close,
    'win:is-maximized': () => window.current()?.isMaximized() ?? false,

    'app:version': () => shell.version,
    'app:restart'() {
      if (isRestarting) return;
      isRestarting = true;
      shell.relaunch();
      shell.quit();
    },
    'app:badge': window.showUnread,
    'app:tray-badge'(unread, picture) {
      if (picture) tray?.setImage(picture);
      tray?.setTooltip(unread > 0 ? `Quorvel — ${unread} unread` : 'Quorvel');
    },
    'notify:show': notifications(shell.notices, target => {
      window.show();
      window.send('notify:activate', target);
    }),

    'startup:get': startup.read,
    'startup:set': startup.write,
    'releases:history': () => releaseHistory(shell.downloadOrigin),
    'updates:status': updates.status,
    'updates:check': updates.check,
    'updates:install': updates.install,
    'updates:hold': updates.hold,

    'screen:pick': sources.pick,
    'app-audio:start': () => audio.start(sources.lastPicked()?.id),
    'app-audio:stop': audio.stop,

    'perf:get': () => ({
      hardwareAcceleration: acceleration.read(),
      hardwareAccelerationAtLaunch: isAccelerated,
    }),
    'perf:setHardwareAcceleration': acceleration.write,
    'perf:memory'() {
      const byType: Record<string, number> = {};
      for (const { type, kilobytes } of shell.processMemory()) byType[type] = (byType[type] ?? 0) + kilobytes;
      return { totalKb: Object.values(byType).reduce((sum, kilobytes) => sum + kilobytes, 0), byType };
    },
    'perf:clearCache': shell.clearCache,
    'perf:setBackgroundThrottling': isSlowed => window.current()?.setBackgroundThrottling(isSlowed),

    'activity:current': scanner.current,
    'activity:current-spotify': scanner.currentTrack,
    'activity:enable': scanner.enable,
    'activity:interval': scanner.setPeriod,
  });

  /** Sends a link to the page and shows the window. If the page hasn't loaded yet, the link is lost. */
  function openLink(url: string | undefined): void {
    if (url && isDeepLink(url)) window.send('deeplink', url);
    showWindow();
  }

  function showWindow(): void {
    if (isUp) window.show();
  }

  function quit(): void {
    isQuitting = true;
    shell.quit();
  }

  async function openWindowAndTray(): Promise<void> {
    await shell.whenReady();
    startup.apply();
    isUp = true;
    window.create();
    tray = shell.openTray({ open: window.show, quit });
    scanner.start();
    if (shell.isInstalled) updates.start();
  }

  if (!shell.isOnlyInstance()) {
    shell.quit();
    return () => undefined;
  }
  shell.registerDeepLinks();
  shell.subscribe({
    secondInstance: args => openLink(args.find(isDeepLink)),
    openUrl: openLink,
    activate: showWindow,
    beforeQuit() {
      isQuitting = true;
      audio.stop();
    },
    allWindowsClosed() {
      if (isQuitting && shell.platform !== 'darwin') shell.quit();
    },
  });
  void openWindowAndTray();
  return () => {
    scanner.stop();
    updates.stop();
  };
}
