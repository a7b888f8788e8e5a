import { rmSync } from 'node:fs';
import type { UpdateStatus } from '#contract/desktop.ts';
import { ignoreFailure } from '#core/async.ts';
import type { SendToPage } from '../../bridge/messages.ts';
import { readRecord, tryToWriteRecord } from '../ownFile.ts';
import type { WriteLog } from './updaterLog.ts';

/** An update that is downloaded within this time after the start installs itself, unless `hold` prevents it. */
const INSTALLS_ITSELF_MS = 180_000;
const BEFORE_INSTALL_MS = 1_500;
const CHECK_EVERY_MS = 1_800_000;

type UpdaterEvents = {
  checking(): void;
  /** An update was found, and its download has started. */
  found(version: string): void;
  notFound(): void;
  progress(percent: number): void;
  downloaded(version: string): void;
  failed(error: unknown): void;
};

/** The shell's own updater. It reads the feed, checks downloads and replaces the program. */
export type AutoUpdater = {
  /** Starts reporting events. */
  start(events: UpdaterEvents, log: WriteLog): void;
  /** Resolves when the check is complete. If there is an update, its download has started. */
  check(): Promise<void>;
  quitAndInstall(options: { readonly isSilent: boolean }): void;
};

type UpdaterSetup = {
  readonly auto: AutoUpdater;
  /** Version of the running program. */
  readonly version: string;
  /** File that records which update was being installed when the program quit. */
  readonly attemptFile: string;
  readonly log: WriteLog;
  readonly send: SendToPage;
};

const NOT_INSTALLED: UpdateStatus = {
  state: 'error',
  message: 'Updates are only available in the installed desktop app.',
};

/** Keeps an installed program up to date: automatically right after the start, later when the user asks for it. */
export function updater({ auto, version, attemptFile, log, send }: UpdaterSetup) {
  let status: UpdateStatus | null = null;
  let isRunning = false;
  let hasFailedBefore = false;
  let installsItself = false;
  /** True while the user is in a talk or would lose something if the page closed. */
  let isHeld = false;
  /** The version that is downloaded and ready to install. */
  let ready: string | null = null;
  /**
   * True while another download or an installation replaces the ready update. If that fails, the ready update is gone too,
   * because the shell's updater keeps only one.
   */
  let isReplacing = false;
  let timers: NodeJS.Timeout[] = [];

  function setStatus(now: UpdateStatus): UpdateStatus {
    // An update that is ready to install stays ready, even if a later check fails.
    if (ready !== null && status?.state === 'downloaded' && now.state !== 'downloaded') return status;
    status = now;
    send('updates:status-changed', now);
    return now;
  }

  /** If the last run quit to install an update and this is still the old version, the installation failed. */
  function findFailedInstall(): void {
    const { from, to } = readRecord(attemptFile);
    rmSync(attemptFile, { force: true });
    if (from !== version) return;
    hasFailedBefore = true;
    log('error', `install of ${to} did not apply; still on ${from}`);
  }

  function install(): void {
    if (!isRunning || ready === null) return;
    tryToWriteRecord(attemptFile, { from: version, to: ready });
    isReplacing = true;
    auto.quitAndInstall({ isSilent: !hasFailedBefore });
  }

  const quietCheck = () => void ignoreFailure(auto.check(), 'the updater has told of it');

  const events: UpdaterEvents = {
    checking: () => setStatus({ state: 'checking' }),
    found(found) {
      isReplacing = true;
      if (found !== ready) ready = null;
      setStatus({ state: 'downloading', version: found, percent: 0 });
      send('updates:available', found);
    },
    notFound() {
      installsItself = false;
      setStatus({ state: 'up-to-date', version });
    },
    progress: percent => setStatus({ state: 'downloading', percent: Math.round(percent) }),
    downloaded(found) {
      ready = found;
      isReplacing = false;
      setStatus({
        state: 'downloaded',
        version: found,
        ...(hasFailedBefore && {
          message: 'The last update did not install. Update now opens the installer.',
        }),
      });
      send('updates:downloaded', found);
      if (!installsItself) return;
      installsItself = false;
      const installUnlessHeld = () => {
        if (!isHeld) install();
      };
      timers.push(setTimeout(installUnlessHeld, BEFORE_INSTALL_MS));
    },
    failed(error) {
      log('error', error instanceof Error ? (error.stack ?? error) : error);
      installsItself = false;
      if (isReplacing) ready = null;
      setStatus({ state: 'error', message: 'Update failed. Try again later.' });
    },
  };

  return {
    status: () => status,
    install,
    hold(held: boolean): void {
      isHeld = held;
    },

    start(): void {
      isRunning = true;
      findFailedInstall();
      installsItself = !hasFailedBefore;
      auto.start(events, log);
      timers = [
        setTimeout(() => {
          installsItself = false;
        }, INSTALLS_ITSELF_MS),
        setInterval(quietCheck, CHECK_EVERY_MS),
      ];
      quietCheck();
    },
    stop(): void {
      for (const timer of timers) clearTimeout(timer);
    },

    /** Called when the user checks for updates. */
    async check(): Promise<UpdateStatus> {
      if (!isRunning) return NOT_INSTALLED;
      setStatus({ state: 'checking' });
      try {
        await auto.check();
      } catch {
        return setStatus({ state: 'error', message: 'Update check failed. Try again later.' });
      }
      return status ?? NOT_INSTALLED;
    },
  };
}
