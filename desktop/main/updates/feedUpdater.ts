import type { AppUpdater } from 'electron-updater';
import { ignoreFailure } from '#core/async.ts';
import type { AutoUpdater } from './updater.ts';

/** Reads the update feed named in the installed program's configuration, and checks the hash of each download. */
export const feedUpdater = (feed: AppUpdater): AutoUpdater => ({
  start(events, log) {
    // An update installed automatically on quit could fail without anyone noticing.
    feed.autoInstallOnAppQuit = false;
    feed.logger = {
      info: text => log('info', text),
      warn: text => log('warn', text),
      error: text => log('error', text),
    };
    feed.on('checking-for-update', events.checking);
    feed.on('update-available', ({ version }) => events.found(version));
    feed.on('update-not-available', events.notFound);
    feed.on('download-progress', ({ percent }) => events.progress(percent));
    feed.on('update-downloaded', ({ version }) => events.downloaded(version));
    feed.on('error', events.failed);
  },
  async check() {
    const found = await feed.checkForUpdates();
    // The download continues in the background. If it fails, the error event above reports it.
    if (found?.downloadPromise) void ignoreFailure(found.downloadPromise, 'it has been told');
  },
  quitAndInstall: ({ isSilent }) => feed.quitAndInstall(isSilent, true),
});
