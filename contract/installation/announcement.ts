import { get } from '../endpoint.ts';

/** What the installation's owner tells everybody. */
export type Announcement = {
  readonly id: string;
  readonly level: 'info' | 'warning';
  readonly text: string;
};

export const announcementEndpoints = {
  announcement: get('/api/announcement').answers<Announcement | null>(),
};

export type AnnouncementHubEvents = { AnnouncementChanged: [] };
