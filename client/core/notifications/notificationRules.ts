import type { NavTarget } from '#contract/navTarget.ts';
import type { SettingsRecord } from '../settings/settingsRecord.ts';

/** Something worth telling the user. */
export type AppNotification = {
  readonly title: string;
  readonly body: string;
  /** Also the name of its sound in `sounds/score.ts`. */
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
  readonly fromServerChannel?: boolean;
};

type RouteSettings = Pick<SettingsRecord, 'notifyMentionsOnly' | 'botNotifications' | 'groupNotifications'>;

/** `group` shows the first event at once and counts the rest; `digest` holds all of them back for a moment. */
export type Route = 'drop' | 'show' | 'group' | 'digest';

/** What the user's settings make of an event. */
export function routeOf(event: AppNotification, settings: RouteSettings): Route {
  const isMention = event.kind === 'mention';
  if (settings.notifyMentionsOnly && event.fromServerChannel && !isMention) return 'drop';
  if (event.isBot) {
    const botRoutes = { off: 'drop', all: 'show', digest: 'digest' } as const;
    return botRoutes[settings.botNotifications];
  }
  // A mention is never held back.
  return settings.groupNotifications && event.groupKey && !isMention ? 'group' : 'show';
}

/** Events told together. Label, noun, kind and mode are those of the event that opened the group. */
export type NotificationGroup = {
  readonly digest: boolean;
  /** The events not shown yet. */
  readonly count: number;
  readonly label: string;
  readonly noun: string;
  readonly kind: AppNotification['kind'];
  readonly lastTitle: string;
  readonly lastBody: string;
  readonly target?: NavTarget;
};

export function openGroup(event: AppNotification, digest: boolean): NotificationGroup {
  return {
    digest,
    count: digest ? 1 : 0,
    label: event.groupLabel ?? event.title,
    noun: event.groupNoun ?? 'messages',
    kind: event.kind,
    lastTitle: event.title,
    lastBody: event.body,
    target: event.target,
  };
}

export function addToGroup(group: NotificationGroup, event: AppNotification): NotificationGroup {
  return {
    ...group,
    count: group.count + 1,
    lastTitle: event.title,
    lastBody: event.body,
    target: event.target ?? group.target,
  };
}

/** What a group has left to say when it closes. */
export function groupSummary(group: NotificationGroup): AppNotification | null {
  const { digest, count, label, noun, kind, lastTitle, lastBody, target } = group;
  if (digest && count <= 1) return { title: lastTitle, body: lastBody, kind, target };
  if (count === 0) return null;
  return { title: label, body: `${count} ${digest ? 'new' : 'more'} ${noun}`, kind: 'notify', target };
}
