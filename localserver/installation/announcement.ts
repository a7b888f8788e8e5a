import type { announcementEndpoints } from '#contract/installation/announcement.ts';
import type { Handlers } from '../web/handlers.ts';

export const announcementHandlers = {
  announcement: ({ database }) => database.announcement,
} satisfies Handlers<typeof announcementEndpoints>;
