import type { NavTarget } from '#contract/navTarget.ts';
import type { SettingsRecord } from '../settings/settingsRecord.ts';

/** An event that the user may be notified about. */
export type AppNotification = {
  readonly title: string;
  readonly body: string;
  /**
   * Also the name of the event's sound in `sounds/score.ts`. "mention" is used for everything that must not be
   * delayed, such as reminders.
   */
  readonly kind: 'mention' | 'message' | 'notify';
  readonly target?: NavTarget;
  /**
   * Events with the same key that arrive close together form a group: the first one is shown, and
   * then the number of others.
   */
  readonly groupKey?: string;
  /** Title of the notification that shows the number of others. Defaults to the event's own title. */
  readonly groupLabel?: string;
  /** Plural noun for the counted events. Defaults to "messages". */
  readonly groupNoun?: string;
  /** True if the event is about one message. The desktop program counts several of these together. */
  readonly isMessage?: boolean;
  readonly isBot?: boolean;
  /** Returns the current text for an event that was delayed. Null if there is nothing left to show. */
  readonly getCurrentBody?: () => string | null;
  /** Something else already plays a sound for this event. */
  readonly isSilent?: boolean;
  readonly fromServerChannel?: boolean;
};

type RouteSettings = Pick<SettingsRecord, 'notifyMentionsOnly' | 'botNotifications' | 'groupNotifications'>;

/** `group` shows the first event immediately and counts the others. `digest` delays all of them for a moment. */
export type Route = 'drop' | 'show' | 'group' | 'digest';

export function getNotificationRoute(event: AppNotification, settings: RouteSettings): Route {
  const isMention = event.kind === 'mention';
  if (settings.notifyMentionsOnly && event.fromServerChannel && !isMention) return 'drop';
  if (event.isBot) {
    const botRoutes = { off: 'drop', all: 'show', digest: 'digest' } as const;
    return botRoutes[settings.botNotifications];
  }
  // Mentions are never delayed.
  return settings.groupNotifications && event.groupKey && !isMention ? 'group' : 'show';
}

/** Events that are shown together. `label`, `noun` and `digest` come from the first event. */
export type NotificationGroup = {
  readonly digest: boolean;
  /** Number of events that haven't been shown yet. */
  readonly count: number;
  readonly label: string;
  readonly noun: string;
  readonly last: AppNotification;
};

export function openGroup(event: AppNotification, digest: boolean): NotificationGroup {
  return {
    digest,
    count: digest ? 1 : 0,
    label: event.groupLabel ?? event.title,
    noun: event.groupNoun ?? 'messages',
    last: event,
  };
}

export function addToGroup(group: NotificationGroup, event: AppNotification): NotificationGroup {
  return { ...group, count: group.count + 1, last: { ...event, target: event.target ?? group.last.target } };
}

/**
 * Call this when a group closes. Returns a notification for the events that haven't been shown yet, or
 * null if there are none left.
 */
export function groupSummary({
  digest,
  count,
  label,
  noun,
  last,
}: NotificationGroup): AppNotification | null {
  if (count === 0) return null;
  // With `isMessage`, the desktop program would count this message together with the previous one
  // instead of showing its text.
  if (count === 1) {
    const body = last.getCurrentBody ? last.getCurrentBody() : last.body;
    return body === null ? null : { ...last, body, isMessage: false };
  }
  const body = `${count} ${digest ? 'new' : 'more'} ${noun}`;
  return { title: label, body, kind: 'notify', target: last.target };
}
