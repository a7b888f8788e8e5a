import { openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { APP_VERSION } from '#core/platform/appVersion.ts';
import { readStored, writeStored } from '#core/storage.ts';

/** The version whose release notes this device has seen. */
const SEEN_KEY = 'quorvel:whatsnew:seen';

/**
 * Opens the release notes on the first start after an update, and remembers when they have been read. Gives the
 * function that ends it.
 */
export function startWhatsNew(): () => void {
  const seen = readStored(SEEN_KEY);
  // Somebody new has no use for what has changed.
  if (seen === null) writeStored(SEEN_KEY, APP_VERSION);
  else if (seen !== APP_VERSION) openDialog('whatsNew');
  return useOpenDialogs.subscribe((now, before) => {
    if (before.whatsNew && !now.whatsNew) writeStored(SEEN_KEY, APP_VERSION);
  });
}
