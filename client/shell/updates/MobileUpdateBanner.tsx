/*
 * Offers a newer Android version, with one button that opens its download address and one that
 * postpones it. `useLoaded` gets the check and a timer that repeats it, and the postponed version
 * is compared with each result.
 */
import { Download } from 'lucide-react';
import { useState } from 'react';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { openExternal } from '#core/platform/openExternal.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import { checkAndroidUpdate } from './androidUpdate.ts';

/**
 * One hour: 60 × 60 × 1000 ms.
 */
const CHECK_EVERY_MS = 3_600_000;
/** The version that the user has postponed. */
const DISMISSED_KEY = 'quorvel.mobileUpdateDismissed';

export default function MobileUpdateBanner() {
  const { data: update } = useLoaded('update', {
    load: checkAndroidUpdate,
    follow(check) {
      const timer = setInterval(check, CHECK_EVERY_MS);
      return () => clearInterval(timer);
    },
  });
  const [dismissed, setDismissed] = useState(() => readStored(DISMISSED_KEY));

  // Only the exact version is hidden: after postponing 1.3.0, a later 1.3.1 is offered again.
  if (!update || update.version === dismissed) return null;
  return (
    <Banner
      icon={<Download aria-hidden="true" />}
      end={
        <>
          <Button size="small" kind="warm" onClick={() => openExternal(update.url)}>
            Update
          </Button>
          <Button
            size="small"
            kind="quiet"
            onClick={() => {
              // Storage remembers the choice for later mounts, while the state below hides the
              // banner now.
              writeStored(DISMISSED_KEY, update.version);
              setDismissed(update.version);
            }}
          >
            Later
          </Button>
        </>
      }
    >
      Quorvel {update.version} is available.
    </Banner>
  );
}
