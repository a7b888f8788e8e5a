import { showToast } from '../notifications/toastMessage.ts';
import { API_BASE } from '../platform/origins.ts';
import { api } from '../requests/api.ts';
import { Failure, getFailureText } from '../requests/failure.ts';
import { enterServer } from './goTo.ts';
import { openDialog } from './screens.ts';
import { trackLocation } from './trackLocation.ts';

export const eventLink = (eventId: string): string => `${API_BASE}/events/${eventId}`;

/** Returns the id of the event that a link leads to, or null for any other text. */
export function parseEventLink(text: string): string | null {
  const [, id] =
    /^\/events\/([^/?#]+)$/.exec(text.startsWith(API_BASE) ? text.slice(API_BASE.length) : '') ?? [];
  return id ?? null;
}

/** Shows an event in the list of its server, or a toast that explains why it can't be shown. Never rejects. */
export async function showEvent(eventId: string): Promise<void> {
  const isStillHere = trackLocation();
  try {
    const { serverId, status, name } = await api.getEvent(eventId);
    if (!isStillHere()) return;
    if (status === 'Scheduled' || status === 'Active') {
      await enterServer(serverId, () => openDialog('events', { eventId }));
    } else {
      showToast({ title: `${name} is over`, text: 'This link no longer works.' });
    }
  } catch (failure) {
    const isRefused = failure instanceof Failure && [403, 404].includes(failure.status);
    showToast({
      title: "This event can't be shown",
      text: isRefused ? "It was cancelled, or you're not a member of its server." : getFailureText(failure),
    });
  }
}
