import { get } from '../endpoint.ts';

/** A message from the installation's owner to everyone. */
export type Announcement = {
  readonly id: string;
  readonly level: 'info' | 'warning';
  readonly text: string;
};

export const announcementEndpoints = {
  announcement: get('/api/announcement').answers<Announcement | null>(),
};

export type AnnouncementHubEvents = { AnnouncementChanged: [] };
