import { API_BASE } from '#core/platform/origins.ts';

/** What people send each other to invite to an event. */
export const eventLink = (eventId: string): string => `${API_BASE}/events/${eventId}`;
