import type { NavTarget } from '#contract/navTarget.ts';
import type { SettingsRecord } from '../settings/settingsRecord.ts';

/** Something worth telling the user. */
export type AppNotification = {
  readonly title: string;
  readonly body: string;
  /**
   * Also the name of its sound in `sounds/score.ts`. A "mention" is whatever must not be held back: a reminder is one, too.
   */
  readonly kind: 'mention' | 'message' | 'notify';
  readonly target?: NavTarget;
  /** Events with the same key that come close together are told as one, then as a count. */
  readonly groupKey?: string;
  /** The title over the count; the event's own title when absent. */
  readonly groupLabel?: string;
  /** What is counted, in the plural; "messages" when absent. */
  readonly groupNoun?: string;
  /** It is about one message, and may be counted together with later ones. */
  readonly isMessage?: boolean;
  readonly isBot?: boolean;
  /** Its body as it is by now, for an event that has waited; null when there is nothing left to tell. */
  readonly getCurrentBody?: () => string | null;
  /** Something else sounds for it. */
  readonly isSilent?: boolean;
  readonly fromServerChannel?: boolean;
};

type RouteSettings = Pick<SettingsRecord, 'notifyMentionsOnly' | 'botNotifications' | 'groupNotifications'>;

/** `group` shows the first event at once and counts the rest; `digest` holds all of them back for a moment. */
export type Route = 'drop' | 'show' | 'group' | 'digest';

/** What the user's settings make of an event. */
export function getNotificationRoute(event: AppNotification, settings: RouteSettings): Route {
  const isMention = event.kind === 'mention';
  if (settings.notifyMentionsOnly && event.fromServerChannel && !isMention) return 'drop';
  if (event.isBot) {
    const botRoutes = { off: 'drop', all: 'show', digest: 'digest' } as const;
    return botRoutes[settings.botNotifications];
  }
  // A mention is never held back.
  return settings.groupNotifications && event.groupKey && !isMention ? 'group' : 'show';
}

/** Events told together. Label, noun and mode are those of the event that opened the group. */
export type NotificationGroup = {
  readonly digest: boolean;
  /** The events not shown yet. */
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

/** What a group has left to say when it closes. */
export function groupSummary({
  digest,
  count,
  label,
  noun,
  last,
}: NotificationGroup): AppNotification | null {
  if (count === 0) return null;
  // The desktop program counts a message together with the one before it, and this one is to keep its words.
  if (count === 1) {
    const body = last.getCurrentBody ? last.getCurrentBody() : last.body;
    return body === null ? null : { ...last, body, isMessage: false };
  }
  const body = `${count} ${digest ? 'new' : 'more'} ${noun}`;
  return { title: label, body, kind: 'notify', target: last.target };
}
