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

/** In the order of the board's columns. */
export const SUGGESTION_STATUSES: readonly StatusRow[] = [
  SUGGESTED,
  { id: 1, label: 'Planned', hint: 'We want to do this', icon: '🗓️' },
  { id: 2, label: 'In progress', hint: 'Being built right now', icon: '🛠️' },
  { id: 3, label: 'Done', hint: 'Shipped', icon: '✅' },
  { id: 4, label: 'Declined', hint: 'Not going ahead', icon: '🚫' },
];

/** A status that this client does not know shows as the first. */
export const statusOf = (status: number): StatusRow =>
  SUGGESTION_STATUSES.find(({ id }) => id === status) ?? SUGGESTED;

type SuggestionAlerts = SettingsRecord['suggestionAlerts'];

/** The choices of the setting `suggestionAlerts`. */
export const SUGGESTION_ALERT_MODES: readonly {
  readonly id: SuggestionAlerts;
  readonly label: string;
  readonly hint: string;
}[] = [
  { id: 'all', label: 'All suggestion alerts', hint: 'New ideas and updates' },
  { id: 'mine', label: 'Only my ideas and votes', hint: 'Updates to ideas you wrote or upvoted' },
  { id: 'off', label: 'Mute suggestion alerts', hint: 'No pop-up and no sound' },
];

/** An idea is changed when it is made, too: only a later change is news to its author. */
const FRESH_MS = 1_000;

/** How many ideas have news for the user, who last saw the board at `seen`. */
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

type Told<Event extends keyof SuggestionHubEvents> = SuggestionHubEvents[Event][0];

export const createAddedNotification = ({ authorName, title }: Told<'SuggestionAdded'>): AppNotification => ({
  title: '💡 New suggestion',
  body: `${authorName}: ${title}`,
  kind: 'notify',
});

export function createStatusNotification({
  status,
  title,
  note,
}: Told<'SuggestionStatusChanged'>): AppNotification {
  // A newer server may know more of them.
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

export const createDeletedNotification = ({ title }: Told<'SuggestionDeleted'>): AppNotification => ({
  title: '🗑️ Suggestion removed',
  body: `“${title}” was removed from the board.`,
  kind: 'notify',
});
