import { Info, TriangleAlert, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { Announcement } from '#contract/installation/announcement.ts';
import { ignoreFailure, latestOnly } from '#core/async.ts';
import { subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { together } from '#core/listeners.ts';
import { personalKey } from '#core/personalKey.ts';
import { api } from '#core/requests/api.ts';
import { readStored, writeStored } from '#core/storage.ts';
import { hear } from '#core/windowEvents.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { AppBanner } from './AppBanner.tsx';

/** The last announcement that this user has closed on this device. */
const dismissedKey = () => personalKey('quorvel:announcement-dismissed');

/** What the installation's owner tells everybody, until it is closed. */
export function AnnouncementBanner() {
  const [announcement, setAnnouncement] = useState<Announcement | null>(null);
  const [dismissed, setDismissed] = useState(() => readStored(dismissedKey()));

  useEffect(() => {
    const begin = latestOnly();
    const ask = async () => {
      const isLatest = begin();
      const loaded = await api.announcement();
      // A withdrawn one may be answered by nothing at all.
      if (isLatest()) setAnnouncement(loaded ?? null);
    };
    const load = () => ignoreFailure(ask(), 'the last one stays');
    void load();
    // While the connection was gone, the word of a change was lost.
    return together([hear('quorvel:announcement', load), subscribeHubReconnected(load), begin]);
  }, []);

  if (!announcement || String(announcement.id) === dismissed) return null;
  const { id, level, text } = announcement;
  const close = () => {
    writeStored(dismissedKey(), String(id));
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
