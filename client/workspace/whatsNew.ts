import { openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { APP_VERSION } from '#core/platform/appVersion.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';

/** The version whose release notes the user has last seen on this device. */
const SEEN_KEY = 'quorvel:whatsnew:seen';

/**
 * Opens the release notes after an update, on each start until the user has closed them. Returns a function that stops it.
 */
export function startWhatsNew(): () => void {
  const seen = readStored(SEEN_KEY);
  // New users don't need to know what has changed.
  if (seen === null) writeStored(SEEN_KEY, APP_VERSION);
  else if (seen !== APP_VERSION) openDialog('whatsNew');
  return useOpenDialogs.subscribe((now, before) => {
    if (before.whatsNew && !now.whatsNew) writeStored(SEEN_KEY, APP_VERSION);
  });
}
