import { Info, TriangleAlert, X } from 'lucide-react';
import { useState } from 'react';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { api } from '#core/requests/api.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { AppBanner } from './AppBanner.tsx';

/** The storage key for the last announcement that was closed on this device. */
const DISMISSED_KEY = 'quorvel:announcement-dismissed';

/** Shows an announcement by the installation's owner until the user closes it. */
export function AnnouncementBanner() {
  const [dismissed, setDismissed] = useState(() => readStored(DISMISSED_KEY));
  const { data: announcement } = useLoaded('announcement', {
    // Without an announcement, the server may send an empty response.
    load: async () => (await api.announcement()) ?? null,
    follow: reload => subscribeWindowEvent('quorvel:announcement', reload),
  });

  if (!announcement || String(announcement.id) === dismissed) return null;
  const { id, level, text } = announcement;
  const close = () => {
    writeStored(DISMISSED_KEY, String(id));
    setDismissed(String(id));
  };
  const isWarning = level === 'warning';
  return (
    <AppBanner
      level={isWarning ? 'warn' : undefined}
      icon={isWarning ? <TriangleAlert aria-hidden="true" /> : <Info aria-hidden="true" />}
      end={
        <IconButton label="Close announcement" onClick={close}>
          <X />
        </IconButton>
      }
    >
      {text}
    </AppBanner>
  );
}
