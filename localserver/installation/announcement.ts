import { randomUUID } from 'node:crypto';
import type { announcementEndpoints } from '#contract/installation/announcement.ts';
import type { Database } from '../database.ts';
import type { Handlers } from '../web/handlers.ts';

type NewAnnouncement = Omit<NonNullable<Database['announcement']>, 'id'>;

/** Shows everyone an announcement, or removes it. */
export function announce(database: Database, given: NewAnnouncement | null) {
  database.announcement = given && { ...given, id: randomUUID() };
  database.hub.sendToEveryone('AnnouncementChanged');
}

/** Call this regularly to remove the announcement when its time is up, because clients don't know when it ends. */
export function endAnnouncement(database: Database, now: number) {
  const until = database.announcement?.until;
  if (until && Date.parse(until) <= now) announce(database, null);
}

export const announcementHandlers = {
  announcement({ database }) {
    if (!database.announcement) return null;
    const { id, level, text } = database.announcement;
    return { id, level, text };
  },
} satisfies Handlers<typeof announcementEndpoints>;
