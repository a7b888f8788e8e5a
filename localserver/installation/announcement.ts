import type { announcementEndpoints } from '#contract/installation/announcement.ts';
import type { Handlers } from '../web/handlers.ts';

export const announcementHandlers = {
  announcement: ({ house }) => house.announcement,
} satisfies Handlers<typeof announcementEndpoints>;
