import { Download } from 'lucide-react';
import { useEffect, useState } from 'react';
import { openExternal } from '#core/platform/openExternal.ts';
import { readStored, writeStored } from '#core/storage.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import { type AndroidUpdate, checkAndroidUpdate } from './androidUpdate.ts';

const CHECK_EVERY_MS = 3_600_000;
/** The version that the user has put off. */
const DISMISSED_KEY = 'quorvel.mobileUpdateDismissed';

/** Offers the Android app's newer version. */
export function MobileUpdateBanner() {
  const [update, setUpdate] = useState<AndroidUpdate | null>(null);
  const [dismissed, setDismissed] = useState(() => readStored(DISMISSED_KEY));

  useEffect(() => {
    let isShown = true;
    const check = async () => {
      const found = await checkAndroidUpdate();
      if (isShown) setUpdate(found);
    };
    void check();
    const timer = setInterval(check, CHECK_EVERY_MS);
    return () => {
      isShown = false;
      clearInterval(timer);
    };
  }, []);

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
