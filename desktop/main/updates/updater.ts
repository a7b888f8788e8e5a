import { rmSync } from 'node:fs';
import type { UpdateStatus } from '#contract/desktop.ts';
import { ignoreFailure } from '#core/async.ts';
import type { TellPage } from '../../bridge/messages.ts';
import { readRecord, triesToWrite } from '../ownFile.ts';
import type { WriteLog } from './updaterLog.ts';

/** Within this time after the start, an update installs itself, unless the user has begun to talk. */
const INSTALLS_ITSELF_MS = 180_000;
const BEFORE_INSTALL_MS = 1_500;
const CHECK_EVERY_MS = 1_800_000;

type Heard = {
  checking(): void;
  /** It is being downloaded. */
  found(version: string): void;
  notFound(): void;
  progress(percent: number): void;
  downloaded(version: string): void;
  failed(error: unknown): void;
};

/** The shell's own updater: it knows the feed, checks what it downloads, and replaces the program. */
export type AutoUpdater = {
  /** Loads it. From then on it tells what happens. */
  start(heard: Heard, log: WriteLog): void;
  /** What is found is being downloaded by then. */
  check(): Promise<void>;
  /** Ends the program, installs, and starts it again. */
  quitAndInstall(options: { readonly isSilent: boolean }): void;
};

type Given = {
  readonly auto: AutoUpdater;
  /** The running one. */
  readonly version: string;
  /** Notes which update was being installed when the program ended. */
  readonly attemptFile: string;
  readonly log: WriteLog;
  readonly tell: TellPage;
};

const NOT_INSTALLED: UpdateStatus = {
  state: 'error',
  message: 'Updates are only available in the installed desktop app.',
};

/** Keeps an installed program up to date: by itself right after the start, later when the user says so. */
export function updater({ auto, version, attemptFile, log, tell }: Given) {
  let status: UpdateStatus | null = null;
  let isRunning = false;
  let hasFailedBefore = false;
  let installsItself = false;
  /** The user talks, or has something that would be lost with the page. */
  let isHeld = false;
  /** Downloaded and waiting. */
  let ready: string | null = null;
  /** The shell's updater keeps no more than one: what it loads, or fails to install, takes the place of what was ready. */
  let isReplacing = false;
  let timers: NodeJS.Timeout[] = [];

  function setStatus(now: UpdateStatus): UpdateStatus {
    // Whatever a later check fails at, what waits to be installed goes on waiting.
    if (ready !== null && status?.state === 'downloaded' && now.state !== 'downloaded') return status;
    status = now;
    tell('updates:status-changed', now);
    return now;
  }

  /** The last run ended for an update, and yet this is the version that it ended. */
  function findFailedInstall(): void {
    const { from, to } = readRecord(attemptFile);
    rmSync(attemptFile, { force: true });
    if (from !== version) return;
    hasFailedBefore = true;
    log('error', `install of ${to} did not apply; still on ${from}`);
  }

  function install(): void {
    if (!isRunning || ready === null) return;
    triesToWrite(attemptFile, { from: version, to: ready });
    isReplacing = true;
    auto.quitAndInstall({ isSilent: !hasFailedBefore });
  }

  const quietCheck = () => void ignoreFailure(auto.check(), 'the updater has told of it');

  const heard: Heard = {
    checking: () => setStatus({ state: 'checking' }),
    found(found) {
      isReplacing = true;
      if (found !== ready) ready = null;
      setStatus({ state: 'downloading', version: found, percent: 0 });
      tell('updates:available', found);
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
      tell('updates:downloaded', found);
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
      auto.start(heard, log);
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

    /** The user asks. */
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
