import type { NotificationRequest } from '#contract/desktop.ts';
import type { NavTarget } from '#contract/navTarget.ts';
import { createIdleTimers } from '../async.ts';
import { getDesktopBridge } from '../platform/desktopBridge.ts';
import { useSettings } from '../settings/settings.ts';
import { sounds } from '../sounds/sounds.ts';
import { isForceNotify, isUserActive } from './focus.ts';
import {
  type AppNotification,
  addToGroup,
  getNotificationRoute,
  groupSummary,
  type NotificationGroup,
  openGroup,
} from './notificationRules.ts';
import { isSoundingWindow } from './soundingWindow.ts';

/** A group closes when it has been quiet for this long. */
const NOTIFY_GROUP_WINDOW_MS = 4_000;

const openGroups = new Map<string, NotificationGroup>();
const closing = createIdleTimers(NOTIFY_GROUP_WINDOW_MS);

/** Tells the user of an event in the way their settings ask for. */
export function notify(event: AppNotification): void {
  const route = getNotificationRoute(event, useSettings.getState());
  if (route === 'show') showNotification(event);
  if (route === 'group' || route === 'digest') group(event, route === 'digest');
}

/** Shows an event at once: in the operating system unless the user is looking, and with its sound. */
function showNotification({ title, body, kind, target, isMessage, isSilent }: AppNotification): void {
  // The operating system's own sound would come on top of ours.
  if (!isUserActive() || isForceNotify()) showOnDesktop({ title, body, silent: true, target, isMessage });
  if (!isSilent) playAlert(kind);
}

/** The sound of what others did. All windows are told of it, and one sounds. */
export function playAlert(name: AppNotification['kind'] | 'buzz'): void {
  if (isSoundingWindow()) sounds[name]();
}

/** A plain notification of the operating system, without sound of ours and without grouping. Nothing while the user is here. */
export function notifyDesktop(notification: {
  readonly title: string;
  readonly body: string;
  readonly silent?: boolean;
  readonly target?: NavTarget;
}): void {
  if (isUserActive()) return;
  showOnDesktop({ ...notification, silent: notification.silent === true || !useSettings.getState().sounds });
}

/** The same, wherever the user is. */
export function showOnDesktop(request: NotificationRequest): void {
  if (useSettings.getState().desktopNotifications) getDesktopBridge().notifications?.show(request);
}

function group(event: AppNotification, digest: boolean): void {
  // Bot posts without a key of their own share one digest.
  const key = event.groupKey ?? 'bot';
  const open = openGroups.get(key);
  openGroups.set(key, open ? addToGroup(open, event) : openGroup(event, digest));
  closing.restart(key, () => closeGroup(key));
  if (!open && !digest) showNotification(event);
}

/** Drops the pending notification of a group that the user has seen meanwhile. */
export function dropGroup(key: string): void {
  closing.cancel(key);
  openGroups.delete(key);
}

function closeGroup(key: string): void {
  const closed = openGroups.get(key);
  openGroups.delete(key);
  const summary = closed && groupSummary(closed);
  if (summary) showNotification(summary);
}
