import type {
  Suggestion,
  SuggestionHubEvents,
  SuggestionStatus,
} from '#contract/installation/suggestions.ts';
import type { AppNotification } from '../notifications/notificationRules.ts';
import type { SettingsRecord } from '../settings/settingsRecord.ts';

export type StatusRow = {
  readonly id: SuggestionStatus;
  readonly label: string;
  readonly hint: string;
  readonly icon: string;
};

const SUGGESTED: StatusRow = {
  id: 0,
  label: 'Suggested',
  hint: 'New ideas waiting for a look',
  icon: '💡',
};

/** In the order of the columns on the board. */
export const SUGGESTION_STATUSES: readonly StatusRow[] = [
  SUGGESTED,
  { id: 1, label: 'Planned', hint: 'We want to do this', icon: '🗓️' },
  { id: 2, label: 'In progress', hint: 'Being built right now', icon: '🛠️' },
  { id: 3, label: 'Done', hint: 'Shipped', icon: '✅' },
  { id: 4, label: 'Declined', hint: 'Not going ahead', icon: '🚫' },
];

/** Returns the details of a status. A status that this client doesn't know is treated as the first one. */
export const statusOf = (status: number): StatusRow =>
  SUGGESTION_STATUSES.find(({ id }) => id === status) ?? SUGGESTED;

type SuggestionAlerts = SettingsRecord['suggestionAlerts'];

/** The options of the setting `suggestionAlerts`. */
export const SUGGESTION_ALERT_MODES: readonly {
  readonly id: SuggestionAlerts;
  readonly label: string;
  readonly hint: string;
}[] = [
  { id: 'all', label: 'All suggestion alerts', hint: 'New ideas and updates' },
  { id: 'mine', label: 'Only my ideas and votes', hint: 'Updates to ideas you wrote or upvoted' },
  { id: 'off', label: 'Mute suggestion alerts', hint: 'No pop-up and no sound' },
];

/** If `updatedAt` is this close to `createdAt`, it was set by creating the idea, not by a later change. */
const FRESH_MS = 1_000;

/** Returns how many ideas are new or changed for the user, who last saw the board at `seen`. */
export function unseenSuggestionCount(
  items: readonly Suggestion[],
  userId: string | undefined,
  seen: string | null,
  alerts: SuggestionAlerts,
): number {
  if (seen === null || alerts === 'off') return 0;
  const seenAt = Date.parse(seen);
  return items.filter(item => {
    const createdAt = Date.parse(item.createdAt);
    const updatedAt = Date.parse(item.updatedAt);
    if (item.authorId === userId) return updatedAt > seenAt && updatedAt - createdAt > FRESH_MS;
    return alerts === 'all' && createdAt > seenAt;
  }).length;
}

type EventData<Event extends keyof SuggestionHubEvents> = SuggestionHubEvents[Event][0];

export const createAddedNotification = ({
  authorName,
  title,
}: EventData<'SuggestionAdded'>): AppNotification => ({
  title: '💡 New suggestion',
  body: `${authorName}: ${title}`,
  kind: 'notify',
});

export function createStatusNotification({
  status,
  title,
  note,
}: EventData<'SuggestionStatusChanged'>): AppNotification {
  // A newer server may have more statuses.
  const { icon, label } = SUGGESTION_STATUSES.find(({ id }) => id === status) ?? {
    icon: '💡',
    label: 'Updated',
  };
  return {
    title: `${icon} ${label}: ${title}`,
    body: note || 'Your suggestion was updated.',
    kind: 'notify',
  };
}

export const createDeletedNotification = ({ title }: EventData<'SuggestionDeleted'>): AppNotification => ({
  title: '🗑️ Suggestion removed',
  body: `“${title}” was removed from the board.`,
  kind: 'notify',
});
