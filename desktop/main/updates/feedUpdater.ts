import type { AppUpdater } from 'electron-updater';
import { ignoreFailure } from '#core/async.ts';
import type { AutoUpdater } from './updater.ts';

/** Reads the feed that is named in the installed program's own settings, and checks the hash of what it loads. */
export const feedUpdater = (feed: AppUpdater): AutoUpdater => ({
  start(heard, log) {
    // Installed unasked at a quit, nobody would notice that it failed.
    feed.autoInstallOnAppQuit = false;
    feed.logger = {
      info: text => log('info', text),
      warn: text => log('warn', text),
      error: text => log('error', text),
    };
    feed.on('checking-for-update', heard.checking);
    feed.on('update-available', ({ version }) => heard.found(version));
    feed.on('update-not-available', heard.notFound);
    feed.on('download-progress', ({ percent }) => heard.progress(percent));
    feed.on('update-downloaded', ({ version }) => heard.downloaded(version));
    feed.on('error', heard.failed);
  },
  async check() {
    const found = await feed.checkForUpdates();
    // The download goes on by itself, and its failure is told as an error above.
    if (found?.downloadPromise) void ignoreFailure(found.downloadPromise, 'it has been told');
  },
  quitAndInstall: ({ isSilent }) => feed.quitAndInstall(isSilent, true),
});
