import { useCallback, useEffect, useState } from 'react';
import { APP_VERSION } from '#core/appVersion.ts';
import { readStored, writeStored } from '#core/storage.ts';

/** The version whose release notes this device has seen. */
const SEEN_KEY = 'quorvel:whatsnew:seen';

/** Whether the release notes are open: by themselves on the first start after an update. The workspace's alone. */
export function useWhatsNew() {
  const [open, setOpen] = useState(() => ![null, APP_VERSION].includes(readStored(SEEN_KEY)));

  useEffect(() => {
    // Somebody new has no use for what has changed.
    if (readStored(SEEN_KEY) === null) writeStored(SEEN_KEY, APP_VERSION);
  }, []);

  const show = useCallback(() => setOpen(true), []);
  const close = useCallback(() => {
    setOpen(false);
    writeStored(SEEN_KEY, APP_VERSION);
  }, []);
  return { open, show, close };
}
