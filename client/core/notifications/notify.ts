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

/** A group closes after this long without a new event. */
const NOTIFY_GROUP_WINDOW_MS = 4_000;

const openGroups = new Map<string, NotificationGroup>();
const closing = createIdleTimers(NOTIFY_GROUP_WINDOW_MS);

export function notify(event: AppNotification): void {
  const route = getNotificationRoute(event, useSettings.getState());
  if (route === 'show') showNotification(event);
  if (route === 'group' || route === 'digest') group(event, route === 'digest');
}

/** Shows an event immediately and plays its sound. Someone who is looking at the app gets only the sound. */
function showNotification({ title, body, kind, target, isMessage, isSilent }: AppNotification): void {
  // Silent, because the app plays its own sound.
  if (!isUserActive() || isForceNotify()) showOnDesktop({ title, body, silent: true, target, isMessage });
  if (!isSilent) sounds[kind]();
}

/**
 * Shows a system notification without the app's own sound and without grouping. Does nothing while the user
 * is active in this window.
 */
export function notifyDesktop(notification: {
  readonly title: string;
  readonly body: string;
  readonly silent?: boolean;
  readonly target?: NavTarget;
}): void {
  if (isUserActive()) return;
  showOnDesktop({ ...notification, silent: notification.silent === true || !useSettings.getState().sounds });
}

/** Shows a system notification even while the user is active in this window. */
function showOnDesktop(request: NotificationRequest): void {
  if (useSettings.getState().desktopNotifications) getDesktopBridge().notifications?.show(request);
}

function group(event: AppNotification, digest: boolean): void {
  // Bot posts without their own key share one digest.
  const key = event.groupKey ?? 'bot';
  const open = openGroups.get(key);
  openGroups.set(key, open ? addToGroup(open, event) : openGroup(event, digest));
  closing.restart(key, () => closeGroup(key));
  if (!open && !digest) showNotification(event);
}

/** Drops the pending notification of a group whose events the user has already seen. */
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
